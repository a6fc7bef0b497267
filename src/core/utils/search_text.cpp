#include "core/utils/search_text.h"

QString searchText(const QString &text) {
    QString letters = text.normalized(QString::NormalizationForm_D).toLower();
    letters.removeIf([](QChar letter) { return letter.category() == QChar::Mark_NonSpacing; });
    return letters.replace(u'ł', u'l').replace(u'ø', u'o'); // Unicode sees no accent there
}

bool holdsText(const QString &text, const QString &sought) { return searchText(text).contains(searchText(sought)); }
