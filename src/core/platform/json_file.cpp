#include "core/platform/json_file.h"

#include "core/log/debug_print.h"
#include "core/values/json_parser.h"

#include <QDateTime>
#include <QFile>

JsonFile JsonFile::read(const QString &path, const Json &like) {
    QFile file(path);
    if (!file.exists()) return {};
    if (!file.open(QIODevice::ReadOnly)) return {Damaged, {}, file.errorString()};
    const QByteArray text = file.readAll();
    if (file.error() != QFile::NoError) return {Damaged, {}, file.errorString()};
    if (text.trimmed().isEmpty()) return {Blank, {}, {}};
    QString problem;
    auto content = parseJson(text, deepestInFile, &problem, like);
    if (!content) return {Damaged, {}, problem};
    return {Fine, *std::move(content), {}};
}

bool setAside(const QString &path) {
    if (!QFile::exists(path)) return true;
    const QString aside = path + ".damaged-" + QDateTime::currentDateTimeUtc().toString("yyyyMMdd-HHmmss-zzz");
    if (!QFile::rename(path, aside)) return false;
    debugPrint("[REPO] Damaged, kept as " + aside);
    return true;
}
