#include "core/platform/printing.h"

#include "core/async/on_worker.h"
#include "core/platform/atomic_file.h"
#include "core/platform/run_program.h"

#include <QApplication>
#include <QPrintDialog>
#include <QPrinter>

namespace {

// The print service takes PDF as it is. So nothing is drawn again, and text stays text.
QStringList arguments(const QPrinter &printer, const QString &jobName) {
    QStringList arguments{"-t", jobName, "-n", QString::number(printer.copyCount()), "-o", "fit-to-page"};
    if (!printer.printerName().isEmpty()) arguments << "-d" << printer.printerName();
    arguments << "-o" << (printer.collateCopies() ? "collate=true" : "collate=false");
    if (!printer.pageRanges().isEmpty()) arguments << "-o" << "page-ranges=" + printer.pageRanges().toString();
    switch (printer.duplex()) {
    case QPrinter::DuplexNone:
        arguments << "-o" << "sides=one-sided";
        break;
    case QPrinter::DuplexLongSide:
        arguments << "-o" << "sides=two-sided-long-edge";
        break;
    case QPrinter::DuplexShortSide:
        arguments << "-o" << "sides=two-sided-short-edge";
        break;
    case QPrinter::DuplexAuto:
        break;
    }
    if (printer.colorMode() == QPrinter::GrayScale) arguments << "-o" << "print-color-mode=monochrome";
    return arguments;
}

Task<bool> confirmed(QPrintDialog *dialog) {
    const Answer<bool> answer;
    QObject::connect(dialog, &QDialog::finished, dialog,
                     [answer](int result) { answer.give(result == QDialog::Accepted); });
    QObject::connect(dialog, &QObject::destroyed, [answer] { answer.give(false); });
    dialog->open();
    return answer.task();
}

Task<bool> printThroughDialog(QString jobName, QByteArray pdf) {
    const auto printer = std::make_shared<QPrinter>(QPrinter::HighResolution);
    printer->setDocName(jobName);
    const QPointer dialog = new QPrintDialog(printer.get(), QApplication::activeWindow());
    QObject::connect(dialog, &QObject::destroyed, [printer] {}); // which refers to it until its end
    const bool accepted = co_await confirmed(dialog);
    if (dialog) dialog->deleteLater();
    if (!accepted) co_return false;
    const QString file = printer->outputFileName();
    if (file.isEmpty())
        co_await runProgram({.name = "lp", .arguments = arguments(*printer, jobName), .input = pdf});
    else
        co_await onWorker([file, pdf] { writeFileAtomically(file, pdf); });
    co_return true;
}

class SystemPrinting final : public Printing {
public:
    Task<bool> print(QString jobName, QByteArray pdf) override { return printThroughDialog(jobName, pdf); }
};

} // namespace

std::shared_ptr<Printing> systemPrinting(Ref &) { return std::make_shared<SystemPrinting>(); }
