#pragma once
// The template of one kind of a tour's e-mails, edited on a page. What is typed is stored like all texts of a tour; who
// may change the tour can reset it.
//
//     layout->addWidget(new TourTemplateSection(scope, tourId, {.kind = EmailKind::Contract,
//                                                               .title = "Contract Email Template",
//                                                               .description = "Configure the email template ...",
//                                                               .variables = {"Contact Name", "Document Name"}}));
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/settings/domain/email_templates.h"

#include <QWidget>

class TextController;
class TourTextKeeper;

class TourTemplateEditing : public QObject { // for screens that show it in their own way
public:
    TourTemplateEditing(Scope &scope, const QString &tourId, EmailKind kind, QObject *parent);
    TextController &text() const { return *body; }
    void store(); // now, as when the focus leaves
    void reset(); // to the user's own default, else to the built-in text

private:
    Scope &scope;
    const EmailKind kind;
    TextController *const body;
    TourTextKeeper *const keeper;
};

struct TemplateReset {
    QString title = "Reset Template?";
    QString text =
        "Are you sure you want to reset the email template to the default? This will overwrite your current changes.";
    QString confirm = "Reset";
    QString done = {}; // told afterwards
};

struct TourTemplateSpec {
    EmailKind kind;
    QString title, description;
    QStringList variables;
    TemplateReset reset = {};
    std::function<QWidget *()> makeHeader = {}, makeFooter = {}; // above and below the editor
};

class TourTemplateSection : public QWidget {
public:
    TourTemplateSection(Scope &scope, const QString &tourId, TourTemplateSpec spec, QWidget *parent = nullptr);

private:
    void make(bool isReadOnly);
    Task<> reset();

    Scope &scope;
    const TourTemplateSpec spec;
    TourTemplateEditing *const editing;
    std::optional<bool> isReadOnly;
    QWidget *section = nullptr;
};
