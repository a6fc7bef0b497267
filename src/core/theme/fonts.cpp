#include "core/theme/fonts.h"

#include <QDirIterator>
#include <QFontDatabase>

void loadFonts() {
    static const bool loaded = [] {
        for (QDirIterator files(":/fonts"); files.hasNext();)
            if (QFontDatabase::addApplicationFont(files.next()) < 0)
                qWarning("cannot load %s", qUtf8Printable(files.filePath()));
        return true;
    }();
    Q_UNUSED(loaded);
}
