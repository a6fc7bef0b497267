#pragma once
// A document that is set on its pages, measured in points (72 to the inch). It is a plain value: copies share their
// pages, and any thread may paint them, so that a PDF file and the screen show the same.
//
//     painter.scale(width / document.pageSize.width(), width / document.pageSize.width());
//     document.paint(painter, page);
#include <QList>
#include <QSizeF>
#include <QString>

#include <memory>

class QPainter;
struct TypesetPage;

struct TypesetDocument {
    QString title;
    QSizeF pageSize;
    QList<std::shared_ptr<const TypesetPage>> pages; // at least one

    void paint(QPainter &painter, qsizetype page) const; // from 0; the paper itself, white, is the caller's
};

QByteArray pdfOf(const TypesetDocument &document); // its text can be searched and copied
