#include "core/platform/pdf_pages.h"

#include "core/async/on_worker.h"
#include "core/log/debug_print.h"
#include "core/platform/boxed_program.h"

#include <QRegularExpression>

namespace {

using Problem = PdfPages::Problem;

constexpr qsizetype longestList = 4'000'000; // of pages, 50,000 or so
constexpr QSizeF usualPage(595, 842);

bool isLength(double length) { return std::isfinite(length) && length > 0; }

// "Page    1 size:  595 x 842 pts (A4)" and "Page    1 rot:   90"
QList<QSizeF> readSizes(const QString &list) {
    static const QRegularExpression line("^Page +(\\d+) (?:size: +(\\S+) x (\\S+) pts|rot: +(\\d+))",
                                         QRegularExpression::MultilineOption);
    QList<QSizeF> sizes;
    for (auto each = line.globalMatch(list); each.hasNext();) {
        const auto match = each.next();
        const qsizetype number = match.captured(1).toLongLong();
        if (match.hasCaptured(4)) {
            if (number == sizes.size() && match.captured(4).toInt() % 180 != 0) sizes.last().transpose();
        } else if (number == sizes.size() + 1) {
            const QSizeF size(match.captured(2).toDouble(), match.captured(3).toDouble());
            sizes << (isLength(size.width()) && isLength(size.height()) ? size : usualPage);
        }
    }
    return sizes;
}

QImage readImage(const QByteArray &file, QSize size) {
    const QByteArray head = QString("P6\n%1 %2\n255\n").arg(size.width()).arg(size.height()).toLatin1();
    const bool isWhole =
        file.startsWith(head) && file.size() == head.size() + 3 * qsizetype(size.width()) * size.height();
    return isWhole ? QImage::fromData(file, "PPM") : QImage();
}

} // namespace

Task<PdfPages> findPages(QByteArray pdf) {
    PdfPages pages{.file = pdf, .problem = Problem::Unreadable};
    try {
        const QByteArray list = co_await runInBox(
            {.command = {"pdfinfo", "-f", "1", "-l", "-1", boxedFile}, .file = pdf, .mostOutput = longestList});
        pages.sizes = readSizes(QString::fromUtf8(list));
        if (!pages.sizes.isEmpty()) pages.problem = Problem::None;
    } catch (const NoBox &failure) {
        debugPrint("There is no box for PDFs: " + QString::fromUtf8(failure.what()));
        pages.problem = Problem::NoBox;
    } catch (const PlatformError &failure) {
        const QString why = QString::fromUtf8(failure.what());
        debugPrint("A PDF can't be read: " + why.section('\n', 0, 0));
        if (why.contains("Incorrect password")) pages.problem = Problem::Locked;
    }
    co_return pages;
}

Task<QImage> drawPage(PdfPages pdf, int page, QSize pixels, std::stop_token stop) {
    const QString number = QString::number(page + 1);
    const QStringList command{"pdftoppm",    "-q",
                              "-cropbox",    "-scale-dimension-before-rotation",
                              "-f",          number,
                              "-l",          number,
                              "-scale-to-x", QString::number(pixels.width()),
                              "-scale-to-y", QString::number(pixels.height()),
                              boxedFile};
    try {
        const QByteArray drawn = co_await runInBox(
            {.command = command, .file = pdf.file, .mostOutput = 100 + 3 * qsizetype(pixels.width()) * pixels.height()},
            stop);
        co_return co_await onWorker([drawn, pixels] { return readImage(drawn, pixels); });
    } catch (const PlatformError &failure) {
        if (!stop.stop_requested())
            debugPrint("Page " + number + " of a PDF can't be drawn: " + QString::fromUtf8(failure.what()));
        co_return QImage();
    }
}
