#pragma once
// PDF files written by hand, so that they can be as odd as a stranger's.
#include <QByteArray>
#include <QList>

struct SamplePdf {
    int pages = 1;
    QList<QByteArray> contents{"60 60 400 400 re S"}; // of the first pages; the others look like the last of them
    QByteArray box = "0 0 595 842";                   // of each page
    QByteArray pageIs = "", documentIs = "";          // more about each page, and about the whole
};

inline QByteArray fileOf(const SamplePdf &sample) {
    QList<QByteArray> objects{"<</Type/Catalog/Pages 2 0 R>>", ""};
    const auto add = [&objects](const QByteArray &object) {
        objects << object;
        return QByteArray::number(objects.size()) + " 0 R ";
    };
    QList<QByteArray> contents;
    for (const QByteArray &each : sample.contents)
        contents << add("<</Length " + QByteArray::number(each.size()) + ">> stream\n" + each + "\nendstream");
    QByteArray pages;
    for (int page = 0; page < sample.pages; ++page)
        pages += add("<</Type/Page/Parent 2 0 R/MediaBox[" + sample.box + "]/Contents " +
                     contents.value(page, contents.last()) + sample.pageIs + ">>");
    objects[1] = "<</Type/Pages/Kids[" + pages + "]/Count " + QByteArray::number(sample.pages) + ">>";

    QByteArray file = "%PDF-1.4\n", places;
    for (qsizetype i = 0; i < objects.size(); ++i) {
        places += QByteArray::number(file.size()).rightJustified(10, '0') + " 00000 n \n";
        file += QByteArray::number(i + 1) + " 0 obj\n" + objects[i] + "\nendobj\n";
    }
    const QByteArray size = QByteArray::number(objects.size() + 1), table = QByteArray::number(file.size());
    return file + "xref\n0 " + size + "\n0000000000 65535 f \n" + places + "trailer <</Size " + size + "/Root 1 0 R" +
           sample.documentIs + ">>\nstartxref\n" + table + "\n%%EOF\n";
}

inline QByteArray lockedPdf() {
    return fileOf({.documentIs = "/ID[<00><00>]/Encrypt<</Filter/Standard/V 1/R 2/P -4/O<" + QByteArray(64, '1') +
                                 ">/U<" + QByteArray(64, '2') + ">>>"});
}

inline const QByteArray redPage = "1 0 0 rg 0 0 595 842 re f";
inline const QByteArray slowPage = QByteArray("0 0 595 842 re f ").repeated(200'000); // takes minutes
