#include "support/prompt.h"

#include <QFile>

QString promptFile(const QString &name) {
    QFile file(SOURCE_DIR "/tests/core/services/prompts/" + name + ".txt");
    return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : "no file " + name;
}

Json aiAnswerWith(const QString &text) {
    const Json part = JsonObject{{"text", text}};
    return JsonObject{{"candidates", Json::List{JsonObject{{"content", JsonObject{{"parts", Json::List{part}}}}}}}};
}
