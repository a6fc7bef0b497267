// The local web service as a process of its own: local_service [--port 18650] [--folder PATH]
// It prints the settings that an installation needs to work with it, one NAME=value a line, then an empty line.
#include "local_service/installation_settings.h"
#include "local_service/local_service.h"
#include "local_service/sample_accounts.h"

#include <QCommandLineParser>
#include <QGuiApplication>

#include <cstdio>

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication application(argc, argv);
    QCommandLineParser options;
    options.addOption({"port", "Where to listen, unless that is taken.", "number", "18650"});
    options.addOption(
        {"folder", "Where to keep accounts and tours; without it they last as long as the process.", "path"});
    options.addHelpOption();
    options.process(application);

    const QString folder = options.value("folder");
    const auto service = folder.isEmpty() ? std::make_unique<local_service::LocalService>()
                                          : std::make_unique<local_service::LocalService>(folder);
    service->state.venuesAnswer = true;
    try {
        service->start(options.value("port").toUShort());
    } catch (const std::runtime_error &failure) {
        std::fprintf(stderr, "%s\n", failure.what());
        return 1;
    }
    const auto settings = local_service::installationSettings(service->address());
    for (auto i = settings.begin(); i != settings.end(); ++i)
        std::printf("%s=%s\n", qUtf8Printable(i.key()), qUtf8Printable(i.value()));
    std::printf("\n");
    std::fflush(stdout);
    std::fprintf(stderr, "The local web service listens at %s. Sign in with the password %s as\n",
                 qUtf8Printable(service->address()), qUtf8Printable(local_service::samplePassword));
    for (const auto &[email, what] : local_service::sampleAccounts)
        std::fprintf(stderr, "    %-32s %s\n", qUtf8Printable(email), qUtf8Printable(what));
    return QGuiApplication::exec();
}
