#include "features/research/domain/page_text.h"

QRegularExpression pagePattern(const char *pattern, QRegularExpression::PatternOptions options) {
    QString text;
    bool inClass = false;
    for (const char *c = pattern; *c; ++c) {
        if (*c == '\\' && c[1] == 's') {
            text += inClass ? "\\s\\h\\v" : "[\\s\\h\\v]";
            ++c;
            continue;
        }
        if (*c == '[') inClass = true;
        if (*c == ']') inClass = false;
        text += *c;
        if (*c == '\\' && c[1]) text += *++c;
    }
    return QRegularExpression(text, options);
}

bool mayBeBotCheck(const QString &html) { return html.contains("Robot Check") || html.contains("CAPTCHA"); }
