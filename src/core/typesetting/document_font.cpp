#include "core/typesetting/document_font.h"

#include <QDirIterator>
#include <QFontDatabase>

namespace {

// Not at the program's start: only documents need them.
void loadFonts() {
    static const bool loaded = [] {
        for (QDirIterator files(":/document_fonts"); files.hasNext();)
            if (QFontDatabase::addApplicationFont(files.next()) < 0)
                qWarning("cannot load %s", qUtf8Printable(files.filePath()));
        return true;
    }();
    Q_UNUSED(loaded);
}

} // namespace

QFont documentFont(double pixelSize, bool isBold, bool isItalic) {
    loadFonts();
    QFont font;
    font.setFamilies({"Liberation Sans", "Noto Sans Arabic"});
    font.setPixelSize(int(std::lround(pixelSize)));
    font.setBold(isBold);
    font.setItalic(isItalic);
    font.setHintingPreference(QFont::PreferNoHinting);
    return font;
}

QFont withSerifs(QFont font) {
    loadFonts();
    font.setFamilies({"Noto Serif"});
    return font;
}
