#include "core/platform/run_program.h"

#include "core/platform/platform_error.h"

#include <QProcess>
#include <QTimer>

Task<QByteArray> runProgram(Program program) {
    const Answer<QByteArray> answer;
    auto *process = new QProcess;
    const auto fail = [answer, process, later = program.failedLater](const QString &why) {
        process->deleteLater();
        if (answer.task().ready() && later) later();
        answer.fail(std::make_exception_ptr(PlatformError(why)));
    };
    QObject::connect(process, &QProcess::errorOccurred, process,
                     [fail, name = program.name](QProcess::ProcessError error) {
                         if (error == QProcess::FailedToStart) fail(name + " isn't installed");
                     });
    QObject::connect(process, &QProcess::finished, process,
                     [answer, process, fail, name = program.name](int code, QProcess::ExitStatus status) {
                         const QString complaint = QString::fromLocal8Bit(process->readAllStandardError()).trimmed();
                         if (code != 0 || status != QProcess::NormalExit)
                             return fail(name + ": " + (complaint.isEmpty() ? "it failed" : complaint));
                         process->deleteLater();
                         answer.give(process->readAllStandardOutput());
                     });
    if (program.settled)
        QTimer::singleShot(*program.settled, process, [answer, process] {
            process->closeReadChannel(QProcess::StandardOutput); // it may write on for days
            process->closeReadChannel(QProcess::StandardError);
            answer.give({});
        });
    process->start(program.name, program.arguments);
    process->write(program.input);
    process->closeWriteChannel();
    return answer.task();
}
