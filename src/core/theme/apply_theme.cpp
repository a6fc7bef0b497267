#include "core/theme/apply_theme.h"

#include "core/theme/app_style.h"
#include "core/theme/motion.h"

#include <QtWidgets>

namespace {

QPalette paletteOf(const AppTheme &theme) {
    QPalette palette;
    const auto set = [&](QPalette::ColorRole role, QColor color, QColor disabled) {
        palette.setColor(QPalette::All, role, color);
        palette.setColor(QPalette::Disabled, role, disabled);
    };
    const QColor faded = withOpacity(theme.onSurface, 0.38);
    for (const auto role :
         {QPalette::WindowText, QPalette::Text, QPalette::ButtonText, QPalette::HighlightedText, QPalette::BrightText})
        set(role, theme.text, faded);
    set(QPalette::PlaceholderText, theme.hint, faded);
    set(QPalette::Window, theme.scaffoldBackground, theme.scaffoldBackground);
    set(QPalette::Base, theme.inputFill, theme.inputFill);
    set(QPalette::AlternateBase, theme.card, theme.card);
    set(QPalette::Button, theme.card, theme.card);
    set(QPalette::Highlight, withOpacity(theme.primary, 0.35), withOpacity(theme.hint, 0.2));
    set(QPalette::Link, theme.selectedTab, faded);
    set(QPalette::LinkVisited, theme.selectedTab, faded);
    set(QPalette::ToolTipBase, theme.snackBar, theme.snackBar);
    set(QPalette::ToolTipText, Qt::white, Qt::white);
    for (const auto role : {QPalette::Light, QPalette::Midlight, QPalette::Mid, QPalette::Dark, QPalette::Shadow})
        set(role, theme.divider, theme.divider);
    return palette;
}

// Qt fills lists and tables with the colour of fields; here they lie on cards.
QPalette listPaletteOf(const AppTheme &theme) {
    QPalette palette = paletteOf(theme);
    palette.setColor(QPalette::Base, theme.card);
    return palette;
}

// Lies over a window until the picture of its old look is gone.
class OldLook : public QWidget {
public:
    explicit OldLook(QWidget *window) : QWidget(window), picture(window->grab()) {
        setAttribute(Qt::WA_TransparentForMouseEvents);
        setGeometry(window->rect());
        fade.setDuration(motion(200));
        fade.setStartValue(1.0);
        fade.setEndValue(0.0);
        connect(&fade, &QVariantAnimation::valueChanged, this, QOverload<>::of(&QWidget::update));
        connect(&fade, &QVariantAnimation::finished, this, &QObject::deleteLater);
        show();
        raise();
        fade.start();
    }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        painter.setOpacity(fade.currentValue().toDouble());
        painter.drawPixmap(0, 0, picture);
    }

private:
    QPixmap picture;
    QVariantAnimation fade;
};

} // namespace

void applyTheme(const AppTheme &theme) {
    AppTheme::setCurrent(theme);
    if (!dynamic_cast<AppStyle *>(QApplication::style())) QApplication::setStyle(new AppStyle);
    if (const QFont font = textStyle(TextRole::bodyMedium).font(); font != QApplication::font()) {
        QApplication::setFont(font);
        QApplication::setFont(TextStyle{.size = 12, .weight = 500}.font(), "QTipLabel");
    }
    QApplication::setPalette(paletteOf(theme));
    QApplication::setPalette(listPaletteOf(theme), "QAbstractItemView");
    QToolTip::setPalette(paletteOf(theme));
    for (QWidget *window : QApplication::topLevelWidgets()) window->update();
}

void fadeToTheme(const AppTheme &theme) {
    if (theme == AppTheme::current()) return;
    if (movesAllowed())
        for (QWidget *window : QApplication::topLevelWidgets())
            if (window->isVisible() && window->windowType() != Qt::Popup && window->windowType() != Qt::ToolTip)
                new OldLook(window);
    applyTheme(theme);
}
