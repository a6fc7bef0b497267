#pragma once
// Finds mail addresses and phone numbers in the text of pages, and judges which of them is a venue's booking contact.
#include <QStringList>

#include <optional>

inline constexpr qsizetype mostAddresses = 300; // of a page; one made to keep its reader busy has half a million
QStringList emailsIn(const QString &text);      // each once, as it is written there; names of files are none

// 100 for those who book, 50 for a general contact, 20 for anybody, 10 for sales and press, 0 for nobody to write to.
int scoreEmail(const QString &address);
inline constexpr int bookingScore = 100;
std::optional<QString> selectBestEmail(const QStringList &addresses); // the first of the highest score

struct ScoredEmails {
    QStringList all; // in lower case
    std::optional<QString> best;
    int score = -1; // of the best one
    bool operator==(const ScoredEmails &) const = default;
};
ScoredEmails findBestEmailWithScore(const QString &text); // placeholders and useless addresses are left out
bool isPlaceholderEmail(const QString &address);

std::optional<QString> phoneIn(const QString &text); // the first number that looks like one
bool isValidPhone(const QString &phone);
