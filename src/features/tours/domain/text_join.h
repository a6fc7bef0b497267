#pragma once
#include <QString>

// What two people made of one text at the same time, line by line. Lines that either of them took out are gone, those that
// they wrote are there; where both changed the same line both stand there. Whoever joins gets the same, and joining the
// result once more with what it was made of changes nothing:
//
//     common  Van: Rome        mine  Van: Rome, 9 am      theirs  Van: Rome
//             Bring the keys         Bring the keys               Bring both keys
//                                                                 Call Ann
//     joined  Van: Rome, 9 am
//             Bring both keys
//             Call Ann
QString joinedText(const QString &common, const QString &mine, const QString &theirs);

// What somebody typed into a text that he found, where others have stored another one meanwhile.
QString joinedTyping(const QString &found, const QString &typed, const QString &stored);

// The same of a contract or press release, which may be light markdown on one side and HTML of the editor on the other.
QString joinedDocument(const QString &common, const QString &mine, const QString &theirs);
