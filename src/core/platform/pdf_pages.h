#pragma once
// The pages of a PDF that came from a stranger. Other programs read it, each in a box (boxed_program.h).
#include "core/async/task.h"

#include <QImage>

#include <stop_token>

struct PdfPages {
    enum class Problem { None, NoBox, Locked, Unreadable };

    QByteArray file;
    QList<QSizeF> sizes; // in points, as the pages are to be seen; none when there is a problem
    Problem problem = Problem::None;
};

Task<PdfPages> findPages(QByteArray pdf);

// Null when it can't be drawn.
Task<QImage> drawPage(PdfPages pdf, int page, QSize pixels, std::stop_token stop);
