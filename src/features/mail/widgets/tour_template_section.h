#pragma once
// The template of one kind of a tour's e-mails, edited on a page. What is typed is stored like all texts of a tour; who
// may change the tour can reset it.
//
//     layout->addWidget(new TourTemplateSection(scope, tourId, {.kind = EmailKind::Contract,
//                                                               .title = "Contract Email Template",
//                                                               .description = "Configure the email template ...",
//                                                               .variables = {"Contact Name", "Document Name"}}));
#include "core/async/task.h"
#include "features/mail/widgets/tour_template_editing.h"

#include <QWidget>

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
