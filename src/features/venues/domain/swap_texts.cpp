#include "features/venues/domain/swap_texts.h"

#include <QStringList>

QString friendlyStatus(const QString &status) {
    struct Label {
        QStringList words;
        const char *text;
    };
    static const Label labels[]{
        {{"availab"}, "Checking availability…"},
        {{"contact"}, "Finding contact details…"},
        {{"geocod", "coord"}, "Fetching location…"},
        {{"summary", "description", "generating"}, "Generating show summary…"},
        {{"saving", "updating", "updated", "success"}, "Saving changes…"},
    };
    for (const Label &label : labels)
        for (const QString &word : label.words)
            if (status.contains(word, Qt::CaseInsensitive)) return QString::fromUtf8(label.text);
    return "Swapping venue…";
}
