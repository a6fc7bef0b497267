#pragma once
// Finds artists of the gig-listing site by name. Enter searches, Down leads to the artists, a click or Enter picks one.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/theme/app_theme.h"
#include "features/artists/domain/artist.h"

#include <QWidget>

#include <stop_token>

class QVBoxLayout;
class Spinner;
class TextField;
class TextLabel;

class ArtistSearch : public QWidget {
public:
    ArtistSearch(Scope &scope, const QString &tourId, const QString &hint,
                 std::function<void(const ArtistSearchResult &)> pick, QWidget *parent = nullptr);
    ~ArtistSearch() override;

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    Task<> search();
    void forget(); // the search for an older text, and what it found
    void show(const QList<ArtistSearchResult> &found);
    QWidget *makeRow(const ArtistSearchResult &artist);
    void tell(const QString &text, ThemeColor color);

    Scope &scope;
    const std::function<void(const ArtistSearchResult &)> pick;
    TextField *const field;
    Spinner *const progress;
    TextLabel *const message;
    QWidget *const list;
    QVBoxLayout *rows;
    std::stop_source latest{std::nostopstate};
};
