#pragma once
// The artists whose shows lead to venues, and the research that reads them.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/venues/domain/research_artists.h"

#include <QWidget>

class AppStatsCard;
class Button;
class FinderCard;
class KeyedFlow;
class LimitField;

class ArtistFinder : public QWidget {
public:
    ArtistFinder(Scope &scope, const QString &tourId, QWidget *parent = nullptr);

private:
    QWidget *makeArtists();
    FinderCard *makeSearch(const QString &title, const QString &hint);
    QWidget *makeOptions();
    QWidget *makeFigures();
    QWidget *makeOwnChip(const QString &slug);
    QWidget *makeSimilarChip(const SimilarArtist &artist);

    void showOwn(const QStringList &slugs);
    void showSimilar();
    void showFigures();
    void find();
    Task<> deleteArtist(QString name, QString slug, QString consequence);
    Task<> clearAll();

    Scope &scope;
    const QString tourId;
    ResearchedArtists researched;
    int similarShown = 0;
    bool oldestFirst = false;

    KeyedFlow *own, *similar;
    QWidget *similarPart, *figures;
    Button *moreSimilar;
    FinderCard *firstSearch, *nextSearch; // the latter once the tour has artists
    LimitField *similarLimit, *venueLimit;
    AppStatsCard *venueCount, *artistCount;
    QList<QWidget *> withArtists; // shown only then
};
