#pragma once
// Lets the user write in the text of a contract or a press release.
//     const auto text = co_await editDocument(scope, screen, edited);
//     if (text) co_await tellProblem(screen, keepUntilStored(scope, edited.form, tour->change(...)));
#include "features/tours/providers/tour_outcome.h"

class QWidget;

struct EditedDocument {
    QString title;              // of the dialog
    QString name = {};          // of the document
    QString text = {};          // light markdown or HTML
    QStringList variables = {}; // offered for insertion
    QString placeholder = {};
    QString form; // under which UnsavedWork keeps what is written
};

Task<std::optional<QString>> editDocument(Scope &scope, QWidget *context, EditedDocument document); // none: unchanged

// The text is there again at the next try when the disk refuses it now.
Task<TourOutcome> keepUntilStored(Scope &scope, QString form, Task<TourOutcome> change);
