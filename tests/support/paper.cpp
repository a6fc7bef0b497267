#include "support/paper.h"

#include <QDir>
#include <QProcess>
#include <QTemporaryDir>

#include <stdexcept>

namespace {

QByteArray outputOf(const QString &program, const QStringList &arguments, const QByteArray &input) {
    QProcess process;
    process.start(program, arguments);
    process.write(input);
    process.closeWriteChannel();
    if (!process.waitForFinished() || process.exitCode() != 0)
        throw std::runtime_error(
            (program + ": " + process.errorString() + process.readAllStandardError()).toStdString());
    return process.readAllStandardOutput();
}

} // namespace

QString textOf(const QByteArray &pdf) {
    return QString::fromUtf8(outputOf("pdftotext", {"-layout", "-", "-"}, pdf))
        .normalized(QString::NormalizationForm_KC);
}

int pageCountOf(const QByteArray &pdf) { return int(outputOf("pdftotext", {"-", "-"}, pdf).count('\f')); }

QImage pageOf(const QByteArray &pdf, int page, int dotsPerInch) {
    const QString number = QString::number(page);
    return QImage::fromData(
        outputOf("pdftoppm", {"-r", QString::number(dotsPerInch), "-f", number, "-l", number, "-png", "-"}, pdf));
}

void showPages(const QString &name, const QByteArray &pdf) {
    const QDir folder(qEnvironmentVariable("SCREENSHOTS"));
    if (!qEnvironmentVariableIsSet("SCREENSHOTS") || !folder.mkpath(".")) return;
    for (int page = 1; page <= std::min(pageCountOf(pdf), 5); ++page)
        pageOf(pdf, page, 110).save(folder.filePath(QString("%1-%2.png").arg(name).arg(page)));
}
