#pragma once
// The rich-text editor of e-mail templates and documents. It shows the text of a controller, whichever of its stored
// forms that has, and writes the edited document back as HTML.
//     new EmailTemplateInput(scope, body, {.variables = {"Contact Name"}, .onFocusLost = [this] { save(); }})
#include "core/async/clock.h"
#include "core/widgets/card.h"
#include "features/shared/domain/template_variables.h"

#include <QPointer>

class DeltaEdit;
class ScrollRow;
class TextController;

struct EmailTemplateOptions {
    QStringList variables = {};             // offered for insertion and highlighted
    int maxLines = 20;                      // of 24 pixels, when it does not expand
    std::function<void()> onFocusLost = {}; // the text is up to date by then
    bool readOnly = false;
    bool expand = false; // fills the height of its place
    QString placeholder = "Compose your email template...";
};

class EmailTemplateInput : public Card {
public:
    EmailTemplateInput(Scope &scope, TextController &controller, EmailTemplateOptions options = {},
                       QWidget *parent = nullptr);
    ~EmailTemplateInput() override;
    void setReadOnly(bool readOnly);
    DeltaEdit &edit() const { return *editor; }

protected:
    bool eventFilter(QObject *object, QEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    const std::shared_ptr<Clock> clock;
    const QPointer<TextController> controller;
    const EmailTemplateOptions options;
    const TemplateVariables variables;
    DeltaEdit *editor;
    QWidget *tools;
    int edits = 0;  // counts them: the last one is written back
    QString loaded; // as it was stored
    bool hasUnwrittenEdit = false;
    bool syncing = false; // a change comes from this side or from the other

    QWidget *makeTools();
    void load(void (DeltaEdit::*show)(const Delta &));
    void showFrame();
    void fitHeight();
    Task<> onEditorChanged();
    void writeBack();
    QString getHtml() const;
    void onParentControllerChanged();
    void syncFromParent();
    void onFocusChange();
};
