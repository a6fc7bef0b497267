#pragma once
// The press releases of a tour, the newest first, and the place where new ones are ordered.
#include "core/state/scope.h"
#include "features/papers/domain/tour_papers.h"

#include <QWidget>

class EmptyState;
class LazyRows;

class ReleasesView : public QWidget {
public:
    ReleasesView(Scope &scope, const QString &tourId, std::function<void(bool isOpen)> onCreator);
    void openCreator();

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    void showReleases(const Tour &tour);
    void showCreator(bool isOpen);
    void arrange();

    Scope &scope;
    const QString tourId;
    const std::function<void(bool)> onCreator;
    QList<Shared<SavedPressRelease>> releases;
    QHash<PaperKey, qint64> numbers; // of the rows
    bool isCreatorOpen = false;

    QWidget *creator = nullptr; // once it was opened
    EmptyState *const absence;
    LazyRows *const rows;
};
