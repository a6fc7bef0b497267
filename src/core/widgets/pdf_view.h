#pragma once
// Shows a stranger's PDF. Its pages are drawn when they come into sight, one after the other, by a program in a box.
#include "core/platform/pdf_pages.h"
#include "core/widgets/pages_view.h"

#include <QTimer>

class PdfView : public PagesView {
    Q_OBJECT
public:
    explicit PdfView(PdfPages pdf, QWidget *parent = nullptr); // which has pages
    ~PdfView() override;
    bool isDrawn() const { return !nextPage(); } // what is in sight

protected:
    void paintEvent(QPaintEvent *event) override;
    void paintPage(QPainter &painter, int page, const QRect &box) override;

private:
    struct Drawn {
        QSize pixels;
        QImage picture; // null when it can't be drawn
    };
    Task<> drawPages();
    std::optional<int> nextPage() const;
    bool isNear(int page) const;
    QSize pixelsOf(int page) const;

    const PdfPages pdf;
    QHash<int, Drawn> drawn;
    std::optional<int> inWork;
    std::stop_source work; // on that page
    QTimer patience;       // most pages come before a spinner were understood
};
