#include "core/platform/boxed_program.h"

#include <QCoreApplication>
#include <QProcess>
#include <QTimer>

#include <csignal>
#include <sys/resource.h>
#include <unistd.h>

namespace {

constexpr rlim_t mostMemory = 1'000'000'000;
constexpr qsizetype longestComplaint = 1000;

const QStringList box = QString("--unshare-all --die-with-parent --clearenv --cap-drop ALL "
                                "--ro-bind /usr /usr --symlink usr/bin /bin --symlink usr/lib /lib "
                                "--symlink usr/lib64 /lib64 --ro-bind-try /etc/ld.so.cache /etc/ld.so.cache "
                                "--ro-bind-try /etc/fonts /etc/fonts "
                                "--ro-bind-try /var/cache/fontconfig /var/cache/fontconfig "
                                "--ro-bind-data 0 %1 --remount-ro / --chdir /")
                            .arg(boxedFile)
                            .split(' ');

class BoxedProcess final : public QProcess {
public:
    BoxedProcess(BoxedProgram program, const std::stop_token &stop)
        : QProcess(QCoreApplication::instance()), program(std::move(program)) {
        connect(this, &QProcess::readyReadStandardOutput, this, &BoxedProcess::readOutput);
        connect(this, &QProcess::readyReadStandardError, this, &BoxedProcess::readComplaint);
        connect(this, &QProcess::finished, this, &BoxedProcess::finish);
        connect(this, &QProcess::errorOccurred, this, [this](ProcessError error) {
            if (error == FailedToStart) fail<NoBox>("bwrap isn't installed");
        });
        setChildProcessModifier([] {
            setsid(); // its processes become one group
            const rlimit memory{mostMemory, mostMemory};
            setrlimit(RLIMIT_AS, &memory);
        });
        start("bwrap", box + this->program.command);
        write(this->program.file);
        closeWriteChannel();
        QTimer::singleShot(this->program.longest, this, [this] { end("it took too long"); });
        stopped.emplace(stop, [this] { end("it was stopped"); });
    }
    ~BoxedProcess() override {
        disconnect();
        killAll();
        waitForFinished();
    }
    Task<QByteArray> result() const { return answer.task(); }

private:
    void end(const char *why) {
        if (whyEnded.isEmpty()) whyEnded = why;
        killAll();
    }
    // The box doesn't end with its maker while that is still at work on it.
    void killAll() {
        const auto group = pid_t(processId());
        if (group > 0 && ::kill(-group, SIGKILL) != 0) kill(); // it has just begun and is no group yet
    }
    void readOutput() {
        output += readAllStandardOutput();
        if (output.size() > program.mostOutput) end("it wrote too much");
    }
    void readComplaint() { complaint = (complaint + readAllStandardError()).left(longestComplaint); }

    void finish(int code, ExitStatus status) {
        readOutput();
        readComplaint();
        if (!whyEnded.isEmpty()) return fail<PlatformError>(whyEnded);
        const QString text = QString::fromUtf8(complaint).trimmed();
        if (code != 0 && text.startsWith("bwrap: ")) return fail<NoBox>(text);
        if (code != 0 || status != NormalExit) return fail<PlatformError>(text.isEmpty() ? "it failed" : text);
        deleteLater();
        answer.give(output);
    }
    template<class Failure> void fail(const QString &why) {
        deleteLater();
        answer.fail(std::make_exception_ptr(Failure(program.command.first() + ": " + why)));
    }

    const BoxedProgram program;
    const Answer<QByteArray> answer;
    QByteArray output, complaint;
    QString whyEnded;
    std::optional<std::stop_callback<std::function<void()>>> stopped;
};

} // namespace

Task<QByteArray> runInBox(BoxedProgram program, std::stop_token stop) {
    return (new BoxedProcess(std::move(program), stop))->result();
}
