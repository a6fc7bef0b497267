#pragma once
// The tile of one note: its title, which opens and closes the text below. What is typed is handed over after each
// pause and when the focus leaves.
#include "core/async/typing_pause.h"
#include "features/tours/domain/note_changes.h"

#include <QWidget>

class IconButton;
class QLineEdit;
class TextField;
class TextLabel;

class NoteItem : public QWidget {
public:
    struct Actions {
        std::function<void(NoteEdit)> update;
        std::function<void(NoteEdit)> keep; // the user goes on writing
        std::function<void(TourNote)> remove;
    };
    NoteItem(Scope &scope, const QString &tourId, Actions actions);

    void setRecord(const Shared<TourNote> &note); // what is being written stays
    NoteEdit edit() const;
    void editTitle();

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    QWidget *makeHeader(Scope &scope, const QString &tourId);
    QWidget *makeTexts();
    void toggle();
    void saveTitle();
    bool writeNext();
    void keep();
    void store();
    void takeContent(const QString &stored);
    void react();

    const Actions actions;
    const std::shared_ptr<Clock> clock;
    TypingPause typing;
    Shared<TourNote> note;
    QString shownTitle, shownContent; // as the fields had them before the user wrote
    QString sentContent;              // the latest that was handed over
    QLineEdit *const titleField;
    TextField *const content;
    TextLabel *const title, *const firstLine, *const readMore;
    QWidget *const preview;
    IconButton *const arrow, *const titleButton;
    QWidget *texts;
    bool isExpanded = false, isEditingTitle = false;
    std::optional<Instant> titleSavedAt;
};
