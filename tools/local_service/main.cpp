#include "local_service/local_service.h"
#include "local_service/sample_accounts.h"

#include <QCoreApplication>

#include <cstdio>

int main(int argc, char **argv) {
    QCoreApplication application(argc, argv);
    local_service::LocalService service;
    service.start();
    std::printf("%s\nSign in with %s, password %s\n", qUtf8Printable(service.address()),
                qUtf8Printable(local_service::ownerEmail), qUtf8Printable(local_service::samplePassword));
    std::fflush(stdout);
    return QCoreApplication::exec();
}
