#pragma once
// What a list of venues offers for files. None of these fails; the user is told what went wrong.
//     connect(import, &Button::clicked, this, [this] { (void)importVenues(this, scope, tourId); });
//     connect(save, &Button::clicked, this, [=, this] {
//         (void)save->busyWhile(exportVenuesToCsv(this, scope, tourId, shownVenues()));
//     });
#include "features/venues/providers/venue_import.h"

#include <QSet>

class QWidget;

// Explains the file, asks for it and begins the import, which goes on by itself. Venues that are saved already are asked
// about as long as the screen is shown.
Task<> importVenues(QWidget *screen, Scope &scope, QString tourId);
QWidget *importProgress(Scope &scope, const QString &tourId); // shows how it goes; takes no room without an import

Task<std::optional<ImportDuplicateChoice>> showDuplicateVenueDialog(QWidget *context, Shared<Venue> venue);

// The venues as they are listed on the screen.
Task<> exportVenuesToCsv(QWidget *screen, Scope &scope, QString tourId, QList<Shared<Venue>> shown,
                         QSet<QString> failedCapacityFetchKeys = {});
Task<> exportTourToKml(QWidget *screen, Scope &scope, QString tourId);
