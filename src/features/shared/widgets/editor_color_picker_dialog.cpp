#include "features/shared/widgets/editor_color_picker_dialog.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/widgets/button.h"
#include "core/widgets/one_line.h"
#include "core/widgets/scroll_row.h"
#include "core/widgets/tool_tip.h"
#include "core/widgets/wrap_layout.h"
#include "features/shared/domain/color_entry.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/delta_edit.h"

#include <QAbstractButton>
#include <QLineEdit>
#include <QStackedWidget>
#include <QVBoxLayout>

// A field of colour that can be chosen; of a group, the one in force has a ring.
class EditorColorSquare : public QAbstractButton {
public:
    EditorColorSquare(const QColor &color, const QString &name, int side, bool isRound) : isRound(isRound) {
        setFixedSize(side, side);
        setCursor(Qt::PointingHandCursor);
        setCheckable(true);
        setColor(color, name);
    }
    const QColor &color() const { return shown; }
    void setColor(const QColor &color, const QString &name) {
        shown = color;
        nameControl(this, name);
        update();
    }

protected:
    void nextCheckState() override {} // it is chosen by its colour, not by the click
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        const double radius = isRound ? width() / 2.0 : Radius::medium;
        paintBox(painter, rect(), {.fill = shown, .border = withOpacity(Qt::gray, 0.3), .radius = radius});
        if (!isChecked()) return;
        const QColor ring = shown.lightnessF() > 0.8 ? Qt::black : Qt::white;
        paintBox(painter, rect().adjusted(3, 3, -3, -3), {.border = ring, .radius = radius - 3, .borderWidth = 2});
    }

private:
    QColor shown;
    bool isRound;
};

Task<> showEditorColorPicker(QWidget *context, DeltaEdit *edit, bool isBackground) {
    const EditorQuestion question(edit);
    co_await CustomAppDialog::show<bool>(
        context, {.badge = AppIcon::palette, .title = "Select Color", .maxWidth = 380, .showCloseButton = false},
        [=](const auto &close) { return new EditorColorPickerDialog(edit, isBackground, [close] { close(); }); });
}

EditorColorPickerDialog::EditorColorPickerDialog(DeltaEdit *edit, bool isBackground, std::function<void()> close)
    : edit(edit), isBackground(isBackground), close(std::move(close)) {
    auto *pages = new QStackedWidget;
    auto *column = new QVBoxLayout(this);
    column->setSpacing(Space::l);
    column->addWidget(makeTabs(pages));
    column->addWidget(pages);
    column->addWidget(makeEntry());
    pages->addWidget(buildMaterialPicker());
    pages->addWidget(buildCustomColorPicker());
    selectHue(0);
    onColorSelected(Qt::black);
}

QWidget *EditorColorPickerDialog::makeTabs(QStackedWidget *pages) {
    auto *tabs = new QWidget;
    auto *row = new QHBoxLayout(tabs);
    const auto lookOfTab = [](bool isSelected) {
        return ButtonLook{.kind = ButtonKind::text,
                          .foreground = isSelected ? ThemeColor(&AppTheme::textButton) : ThemeColor(&AppTheme::hint)};
    };
    auto *material = new Button("Material", lookOfTab(true)), *color = new Button("Color", lookOfTab(false));
    const auto show = [=](int page) {
        pages->setCurrentIndex(page);
        material->setLook(lookOfTab(page == 0));
        color->setLook(lookOfTab(page == 1));
    };
    auto *clear = new Button("Clear", {.kind = ButtonKind::text, .foreground = AppColors::errorText});
    connect(material, &QPushButton::clicked, this, [=] { show(0); });
    connect(color, &QPushButton::clicked, this, [=] { show(1); });
    connect(clear, &QPushButton::clicked, this, &EditorColorPickerDialog::clearColor);
    row->addWidget(material);
    row->addWidget(color);
    row->addStretch();
    row->addWidget(clear);
    return tabs;
}

QWidget *EditorColorPickerDialog::makeEntry() {
    auto *entry = new QWidget;
    auto *row = new QHBoxLayout(entry);
    row->setSpacing(Space::m);
    hex = new QLineEdit;
    keepInOneLine(hex);
    hex->setMaxLength(9);
    hex->setFixedWidth(130);
    hex->setAccessibleName("Hexadecimal color");
    current = new EditorColorSquare(currentColor, {}, 36, false);
    current->setFocusPolicy(Qt::NoFocus);
    current->setAttribute(Qt::WA_TransparentForMouseEvents);
    auto *ok = new Button("Ok");
    connect(hex, &QLineEdit::returnPressed, this, &EditorColorPickerDialog::submit);
    connect(ok, &QPushButton::clicked, this, &EditorColorPickerDialog::applyColor);
    row->addWidget(new QLabel("#"));
    row->addWidget(hex);
    row->addWidget(current);
    row->addStretch();
    row->addWidget(ok);
    return entry;
}

QWidget *EditorColorPickerDialog::buildMaterialPicker() {
    auto *page = new QWidget;
    auto *column = new QVBoxLayout(page);
    column->setSpacing(Space::l);
    auto *strip = new ScrollRow(&AppTheme::surface);
    strip->setSpacing(Space::s);
    for (const Hue &hue : materialHues()) {
        auto *circle = new EditorColorSquare(hue.primary(), hue.name, 28, true);
        connect(circle, &QAbstractButton::clicked, this, [this, index = hues.size()] { selectHue(index); });
        hues.append(circle);
        strip->add(circle);
    }
    column->addWidget(strip);
    auto *box = new QWidget;
    auto *squaresOfHue = new WrapLayout(box);
    for (const QColor &shade : materialHues().first().shades) {
        shades.append(makeSquare(shade, {}));
        squaresOfHue->addWidget(shades.last());
    }
    squaresOfHue->addWidget(makeSquare(Qt::black, "Black"));
    squaresOfHue->addWidget(makeSquare(Qt::white, "White"));
    column->addWidget(box);
    column->addStretch();
    return page;
}

QWidget *EditorColorPickerDialog::buildCustomColorPicker() {
    auto *page = new QWidget;
    auto *wrap = new WrapLayout(page);
    for (const QColor &color : accentColors()) wrap->addWidget(makeSquare(color, '#' + hexOf(color)));
    return page;
}

EditorColorSquare *EditorColorPickerDialog::makeSquare(const QColor &color, const QString &name) {
    auto *square = new EditorColorSquare(color, name, 38, false);
    connect(square, &QAbstractButton::clicked, this, [=, this] { onColorSelected(square->color()); });
    squares.append(square);
    return square;
}

void EditorColorPickerDialog::selectHue(qsizetype index) {
    const Hue &hue = materialHues()[index];
    for (qsizetype i = 0; i < hues.size(); ++i) hues[i]->setChecked(i == index);
    for (qsizetype i = 0; i < shades.size(); ++i)
        shades[i]->setColor(hue.shades[i], hue.name + ' ' + QString::number(i == 0 ? 50 : i * 100));
    onColorSelected(hue.primary());
}

void EditorColorPickerDialog::onColorSelected(const QColor &color) {
    currentColor = color;
    hex->setText(hexOf(color));
    current->setColor(color, {});
    for (EditorColorSquare *square : squares) square->setChecked(square->color().rgba() == color.rgba());
}

void EditorColorPickerDialog::submit() {
    if (const auto color = submittedColor(hex->text())) onColorSelected(*color);
}

void EditorColorPickerDialog::applyColor() { setColor(appliedColor(hex->text(), currentColor)); }

void EditorColorPickerDialog::clearColor() { setColor({}); }

void EditorColorPickerDialog::setColor(const QString &color) {
    if (edit) edit->formatText([&](TextAttributes &text) { (isBackground ? text.background : text.color) = color; });
    close();
}
