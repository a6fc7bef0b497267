#pragma once
// The form for one artist's name, genre, photo and biography. What becomes of them is up to whoever shows it.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/artists/domain/artist.h"
#include "features/shared/widgets/dialog_head.h"

#include <QWidget>

class Button;
class KeptInput;
class PhotoBox;
class TextField;
template<class T> class CustomDropdown;

struct ArtistFormSpec {
    DialogHead head; // of the dialog that it is shown in
    QString submitLabel;
    Artist artist = {};                                         // to be edited; else a new one
    std::function<Task<>(Artist artist, Artist before)> onSave; // the form stays when it fails
    std::function<void()> onCancel = [] {};                     // also after saving
};

class ArtistFormContent : public QWidget {
public:
    ArtistFormContent(Scope &scope, ArtistFormSpec spec, QWidget *parent = nullptr);
    bool holdsInput() const; // that is not saved
    void leave(bool isDone); // it is saved or given up; else it is there again another time

private:
    QWidget *makeNoteOnTours();
    QLayout *makeGenreChoice();
    QLayout *makeButtons();
    void setGenre(const std::optional<QString> &genre);
    Artist edited() const;
    bool isUploading() const;
    Task<> save();
    Task<> choosePhoto();

    Scope &scope;
    const ArtistFormSpec spec;
    JsonObject before; // anything was typed, or was saved last
    PhotoBox *const photo;
    TextField *const name, *const bio;
    CustomDropdown<QString> *genre;
    KeptInput *kept;
    Button *removeGenre;
    std::optional<Task<std::optional<QString>>> upload; // of the latest photo
};

// The same in a dialog of its own.
struct ArtistFormDialog {
    static Task<> show(Scope &scope, QWidget *context, ArtistFormSpec spec); // its onCancel closes the dialog
};
