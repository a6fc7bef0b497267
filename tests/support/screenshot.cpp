#include "support/screenshot.h"

#include "core/theme/apply_theme.h"
#include "core/widgets/settled_layouts.h"

#include <QtWidgets>

void screenshot(const QString &name, QWidget &screen, const QList<QSize> &sizes) {
    const QDir folder(qEnvironmentVariable("SCREENSHOTS"));
    if (!qEnvironmentVariableIsSet("SCREENSHOTS") || !folder.mkpath(".")) return;
    const AppTheme before = AppTheme::current();
    const QSize size = screen.size();
    const auto resize = [&screen](const QSize &wanted) {
        screen.resize(wanted);
        for (int turn = 0; turn < 2; ++turn) { // parts may follow their new width
            QApplication::processEvents();
            settleLayouts();
        }
    };
    screen.show();
    for (AppTheme theme : {AppTheme::light(), AppTheme::dark()}) {
        theme.textScale = before.textScale;
        applyTheme(theme);
        for (const QSize &each : sizes) {
            resize(each);
            screen.grab().save(folder.filePath(
                QString("%1-%2-%3.png").arg(name, theme.isDark() ? "dark" : "light").arg(each.width())));
        }
    }
    applyTheme(before);
    resize(size);
}
