#pragma once
// Chooses a colour for the selected text of the template editor, from two palettes or typed as a hexadecimal number.
#include "core/async/task.h"

#include <QPointer>
#include <QWidget>

class Button;
class EditorColorSquare;
class DeltaEdit;
class QLineEdit;
class QStackedWidget;

Task<> showEditorColorPicker(QWidget *context, DeltaEdit *edit, bool isBackground); // done when it closes

class EditorColorPickerDialog : public QWidget {
public:
    EditorColorPickerDialog(DeltaEdit *edit, bool isBackground, std::function<void()> close);

private:
    const QPointer<DeltaEdit> edit;
    const bool isBackground;
    const std::function<void()> close;
    QColor currentColor = Qt::black;
    QLineEdit *hex;
    EditorColorSquare *current;
    QList<EditorColorSquare *> squares;
    QList<EditorColorSquare *> hues;
    QList<EditorColorSquare *> shades; // of the chosen hue

    QWidget *makeTabs(QStackedWidget *pages);
    QWidget *makeEntry();
    QWidget *buildMaterialPicker();
    QWidget *buildCustomColorPicker();
    EditorColorSquare *makeSquare(const QColor &color, const QString &name);
    void selectHue(qsizetype index);
    void onColorSelected(const QColor &color);
    void submit();
    void applyColor();
    void clearColor();
    void setColor(const QString &color);
};
