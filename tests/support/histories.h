#pragma once
// For tests that play random histories: which ones is chosen in the environment, HISTORY=417 STEPS=60.
#include <QtGlobal>

inline int chosenNumber(const char *name, int otherwise) {
    bool isNumber = false;
    const int number = qEnvironmentVariableIntValue(name, &isNumber);
    return isNumber ? number : otherwise;
}

inline void beQuiet(bool isQuiet) { // thousands of lines of the application's log would hide what matters
    static const QtMessageHandler loud = qInstallMessageHandler(nullptr);
    qInstallMessageHandler(isQuiet ? [](QtMsgType, const QMessageLogContext &, const QString &) {} : loud);
}
