#include "core/platform/printing.h"

#include "core/platform/platform_error.h"
#include "core/platform/run_program.h"

#include <QApplication>
#include <QPrintDialog>
#include <QPrintEngine>
#include <QPrinter>
#include <QPrinterInfo>

namespace {

// What the dialog offers beside QPrinter's own options, as names and values: odd pages, several on a sheet ...
QStringList serviceOptions(const QPrinter &printer) {
    constexpr auto cupsOptions = QPrintEngine::PrintEnginePropertyKey(0xfe00); // where Qt's dialog puts them
    return printer.printEngine()->property(cupsOptions).toStringList();
}

// For a range that begins with an even page the dialog exchanges odd and even ones: it takes it that only the range is
// handed over, and counts anew.
QString pageSet(const QString &chosen, const QPrinter &printer) {
    if (printer.printRange() != QPrinter::PageRange || printer.fromPage() % 2 != 0) return chosen;
    return chosen == "odd" ? "even" : chosen == "even" ? "odd" : chosen;
}

QString quoted(QString value) { return '\'' + value.replace('\\', "\\\\").replace('\'', "\\'") + '\''; }

// The print service takes PDF as it is. So nothing is drawn again, and text stays text.
QStringList arguments(const QPrinter &printer, const QString &jobName) {
    QStringList options{"fit-to-page", printer.collateCopies() ? "collate=true" : "collate=false"};
    if (!printer.pageRanges().isEmpty()) options << "page-ranges=" + printer.pageRanges().toString();
    if (printer.pageOrder() == QPrinter::LastPageFirst) options << "outputorder=reverse";
    if (printer.duplex() == QPrinter::DuplexNone) options << "sides=one-sided";
    if (printer.duplex() == QPrinter::DuplexLongSide) options << "sides=two-sided-long-edge";
    if (printer.duplex() == QPrinter::DuplexShortSide) options << "sides=two-sided-short-edge";
    if (printer.colorMode() == QPrinter::GrayScale) options << "print-color-mode=monochrome";
    const QStringList others = serviceOptions(printer);
    for (qsizetype i = 0; i + 1 < others.size(); i += 2) {
        const QString value = others[i] == "page-set" ? pageSet(others[i + 1], printer) : others[i + 1];
        if (!value.isEmpty()) options << others[i] + '=' + quoted(value);
    }
    QStringList arguments{"-t", jobName, "-n", QString::number(printer.copyCount())};
    if (!printer.printerName().isEmpty()) arguments << "-d" << printer.printerName();
    for (const QString &option : std::as_const(options)) arguments << "-o" << option;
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

class SystemPrinting final : public Printing {
public:
    Task<bool> print(QString jobName, QByteArray pdf) override {
        if (QPrinterInfo::availablePrinterNames().isEmpty())
            throw PlatformError("No printer is set up on this computer. You can download the PDF instead.");
        co_return co_await printThroughDialog(jobName, pdf);
    }
};

} // namespace

Task<bool> printThroughDialog(QString jobName, QByteArray pdf) {
    const auto printer = std::make_shared<QPrinter>(QPrinter::HighResolution);
    printer->setDocName(jobName);
    const QPointer dialog = new QPrintDialog(printer.get(), QApplication::activeWindow());
    dialog->setOption(QPrintDialog::PrintToFile, false);         // all that is printed can be saved, too
    QObject::connect(dialog, &QObject::destroyed, [printer] {}); // which refers to it until its end
    const bool accepted = co_await confirmed(dialog);
    if (dialog) dialog->deleteLater();
    if (!accepted) co_return false;
    co_await runProgram({.name = "lp", .arguments = arguments(*printer, jobName), .input = pdf});
    co_return true;
}

std::shared_ptr<Printing> systemPrinting(Ref &) { return std::make_shared<SystemPrinting>(); }
