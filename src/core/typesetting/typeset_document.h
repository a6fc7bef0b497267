#pragma once
// A document that is set on its pages, measured in points (72 to the inch). It is a plain value: copies share their
// pages, and any thread may paint them, so that a PDF file and the screen show the same.
//
//     painter.scale(width / document.pageSize.width(), width / document.pageSize.width());
//     document.paint(painter, page);
#include "core/typesetting/block.h"

struct TypesetDocument {
    QString title;
    QSizeF pageSize;
    QList<QList<Drawing>> pages; // at least one

    void paint(QPainter &painter, qsizetype page) const; // from 0; the paper itself, white, is the caller's
    QString text() const;                                // for who can't see the pages
};

inline constexpr QSizeF a4(595.28, 841.89);

struct PageFormat {
    QSizeF size = a4;
    double margin = 72; // on every side
    constexpr double width() const { return size.width() - 2 * margin; }
    constexpr double height() const { return size.height() - 2 * margin; }
};

TypesetDocument setOnPages(const QString &title, const PageFormat &format, const Block &content);

QByteArray pdfOf(const TypesetDocument &document); // its text can be searched and copied
