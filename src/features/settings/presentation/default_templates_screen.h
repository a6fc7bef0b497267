#pragma once
// The texts with which the user's e-mails begin on all tours, in the words of his role. Saving asks whether the tours
// that he has take them, too.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/settings/domain/email_templates.h"

#include <QWidget>

class Button;
class CategoryButton;
class Pill;
class QStackedWidget;
class TextController;

class DefaultTemplatesScreen : public QWidget {
public:
    explicit DefaultTemplatesScreen(Scope &scope);

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    QWidget *makeBody();
    QWidget *makeEditor(EmailKind kind);
    QLayout *makeActions();
    void fill(const AppSettings &settings);
    void select(EmailKind kind);
    EmailTemplates typed() const;
    EmailTemplates changed() const; // those of them that were
    void showTexts(const EmailTemplates &texts);
    void keepUnsaved();
    Task<> reset();
    Task<> save();

    Scope &scope;
    const QString draft; // what is not saved of them
    bool isFilled = false, isArtist = true;
    EmailTemplates stored; // as the editors began, or as they were saved last
    QMap<EmailKind, TextController *> texts;
    QList<CategoryButton *> categories;
    QWidget *list, *chips;
    QStackedWidget *editors;
    Pill *mode;
};
