#pragma once
// Edits a delta with the keys of a word processor. Variables are drawn highlighted, but are plain text of the document.
#include "core/async/task.h"
#include "core/widgets/text_area.h"
#include "features/shared/domain/template_variables.h"
#include "features/shared/widgets/delta_document.h"

#include <QPointer>

inline constexpr int deepestIndent = 8;

class DeltaEdit : public TextArea {
public:
    explicit DeltaEdit(TemplateVariables variables, QWidget *parent = nullptr);

    Delta delta() const { return deltaOf(*document()); }
    void setDelta(const Delta &delta);     // a new document, with nothing to undo
    void replaceDelta(const Delta &delta); // an edit of the present one

    TextAttributes selectedText() const; // how the selection begins, or how the next typed text looks
    LineAttributes selectedLine() const;
    void formatText(const std::function<void(TextAttributes &)> &change);
    void formatLines(const std::function<void(LineAttributes &)> &change);
    void selectLink();                        // the whole of the one that the cursor stands in
    void setLink(const QString &address);     // of the selection, or of the address itself as new text
    void insertVariable(const QString &name); // where the selection began, replacing nothing
    bool isAsking() const { return asking; }  // a dialog of its own has the focus, and gives it back

protected:
    bool event(QEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void inputMethodEvent(QInputMethodEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void changeEvent(QEvent *event) override;
    QVariant loadResource(int type, const QUrl &name) override;
    QMimeData *createMimeDataFromSelection() const override;
    void insertFromMimeData(const QMimeData *source) override;

private:
    friend class EditorQuestion;
    const TemplateVariables variables;
    bool asking = false;

    Task<> showPicture(QUrl name);
    void highlightAllTags();
    QString linkBefore(int position) const; // of the character before it in the same line
    bool isInLink(const QTextCursor &cursor) const;
    void writeInPlace(const std::function<void()> &write);
    ExtraSelection colored(int start, int length, const QColor &color) const;
    void paintMarks(QPainter &painter, const QTextBlock &line, const QRectF &box) const;
    bool eraseAll(bool isCut = false);
    bool stepOutOfLine();
    bool splitLine();
    bool breakLine();
    bool indentItem(int step);
    bool pasteText(); // without its formats
    Delta linesOf(const QString &text) const;
    bool isTooLong(const QString &pasted);
};

// Lives while a dialog asks what to do with the selected text.
class EditorQuestion {
public:
    explicit EditorQuestion(DeltaEdit *edit) : edit(edit) { edit->asking = true; }
    ~EditorQuestion() {
        if (edit) edit->asking = false;
    }
    Q_DISABLE_COPY_MOVE(EditorQuestion)

private:
    const QPointer<DeltaEdit> edit;
};
