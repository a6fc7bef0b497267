#pragma once
// The pages of a PDF, one below the other, as wide as the view. It finds out by itself whether there is one.
#include <QWidget>

class PdfView : public QWidget {
public:
    explicit PdfView(const QByteArray &pdf, QWidget *parent = nullptr);
    QSize sizeHint() const override { return {1000, 1000}; }
};
