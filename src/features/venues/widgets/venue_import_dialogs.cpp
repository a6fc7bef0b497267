#include "features/venues/widgets/venue_import_dialogs.h"

#include "core/async/on_worker.h"
#include "core/platform/atomic_file.h"
#include "core/platform/file_dialogs.h"
#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/pill.h"
#include "core/widgets/text_label.h"
#include "core/widgets/wrap_layout.h"
#include "features/shared/widgets/app_control_tile.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/tell_failure.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/domain/venue.h"
#include "features/venues/providers/venue_export.h"
#include "features/work/widgets/work_strip.h"

#include <QBoxLayout>
#include <QCheckBox>

namespace {

struct ChosenFile {
    QString path;
    bool findsScores = false;
};

QWidget *headerTable() {
    auto *table = new Card({.radius = Radius::medium});
    auto *chips = new WrapLayout(table, {Space::s, Space::s}, Qt::AlignHCenter);
    chips->setContentsMargins(Space::m, Space::m, Space::m, Space::m);
    for (const QString &column : importedColumns)
        chips->addWidget(new Pill(column, {.color = &AppTheme::text, .border = ThemeColor(AppColors::divider)}));
    return table;
}

QLayout *note(const QString &text) {
    auto *row = new QHBoxLayout;
    row->setSpacing(Space::s);
    row->addWidget(new IconLabel(AppIcon::check, {.color = &AppTheme::primary, .size = 18}), 0, Qt::AlignTop);
    row->addWidget(new TextLabel(text, {.lineHeight = 1.4}), 1);
    return row;
}

class ImportInstructions : public QWidget {
public:
    using Close = CustomAppDialog::Closer<ChosenFile>;
    ImportInstructions(Scope &scope, Close close)
        : scope(scope),
          close(std::move(close)),
          findsScores(new AppControlTile("Map venues with App Database to fetch scores (Recommended)", true,
                                         "Venues that the database knows get their score and tier from it.")) {
        auto *column = new QVBoxLayout(this);
        column->setSpacing(Space::l);
        column->addWidget(
            new TextLabel("To import your venues, please ensure your CSV file has the following column headers exactly "
                          "as shown:",
                          {.color = AppColors::subtleText, .lineHeight = 1.4}));
        column->addWidget(headerTable());
        auto *notes = new QVBoxLayout;
        notes->setSpacing(Space::s);
        for (const char *text :
             {"Required columns: \"Venue\" and \"Location\" (City, State, Country).",
              "Recommended headers: Capacity, Address, Contact Email, Contact Phone, First Name, Last Name.",
              "Optional \"Event Date\": If provided, the venue will be automatically assigned and confirmed in your "
              "itinerary for that date.",
              "No Date: Venues without a date column will have all tour dates marked as available for selection.",
              "These venues will be added directly to your \"Saved Venues\" list and synced with your cloud account."})
            notes->addLayout(note(text));
        column->addLayout(notes);
        column->addWidget(findsScores);
        auto *sample =
            new Button("Download Sample CSV",
                       {.kind = ButtonKind::outlined, .icon = AppIcon::download, .minimumHeight = ButtonHeight::main});
        auto *choose =
            new Button("Select CSV File for Import",
                       {.kind = ButtonKind::filled, .icon = AppIcon::spreadsheet, .minimumHeight = ButtonHeight::main});
        choose->setDefault(true);
        column->addWidget(sample);
        column->addWidget(choose);
        connect(sample, &Button::clicked, this, [this, sample] { (void)sample->busyWhile(downloadSampleCsv()); });
        connect(choose, &Button::clicked, this, [this, choose] { (void)choose->busyWhile(chooseFile()); });
    }

private:
    Task<> chooseFile() {
        const auto path = co_await scope.read(fileDialogsProvider)
                              ->openOne({.title = "Select CSV File for Import", .extensions = {"csv", "tsv", "txt"}});
        if (path) close(ChosenFile{*path, findsScores->value()});
    }

    Task<> downloadSampleCsv() {
        const auto path =
            co_await scope.read(fileDialogsProvider)
                ->save({.title = "Save Sample CSV As...", .name = "venues_sample.csv", .extension = "csv"});
        if (!path) co_return;
        const auto write = [path = *path] { writeFileAtomically(path, sampleVenueCsv()); };
        if (co_await tellFailure(this, onWorker(write), "Error downloading sample CSV: "))
            showSnackBar({.text = "Sample CSV downloaded successfully.", .context = this});
    }

    Scope &scope;
    const Close close;
    AppControlTile *const findsScores;
};

QWidget *duplicateQuestion(const Venue &venue, const CustomAppDialog::Closer<ImportDuplicateChoice> &close) {
    auto *content = new QWidget;
    auto *column = new QVBoxLayout(content);
    column->setSpacing(Space::l);
    auto *card = new Card({.radius = Radius::medium});
    auto *lines = new QVBoxLayout(card);
    lines->setContentsMargins(Space::l, Space::m, Space::l, Space::m);
    lines->setSpacing(Space::xs);
    lines->addWidget(new TextLabel(venue.venueName, {.role = TextRole::titleMedium, .maxLines = 2}));
    lines->addWidget(new TextLabel(venue.location, {.color = AppColors::subtleText, .maxLines = 2}));
    column->addWidget(card);
    column->addWidget(new TextLabel("This venue is already in your Saved Venues. Skip it to keep the existing entry, "
                                    "or Replace it with the data from your CSV.",
                                    {.lineHeight = 1.4}));
    auto *all = new QCheckBox("Apply to all remaining duplicates");
    column->addWidget(all);

    auto *buttons = new QHBoxLayout;
    buttons->setSpacing(Space::m);
    const auto addButton = [&](const QString &label, ButtonKind kind, bool replace) {
        auto *button = new Button(label, {.kind = kind, .padding = QSize(Space::m, 13)});
        button->setDefault(!replace);
        QObject::connect(button, &Button::clicked, content,
                         [=] { close(ImportDuplicateChoice{.replace = replace, .applyToAll = all->isChecked()}); });
        buttons->addWidget(button, 1);
    };
    addButton("Skip", ButtonKind::outlined, false);
    addButton("Replace", ButtonKind::filled, true);
    column->addLayout(buttons);
    return content;
}

Task<std::optional<ImportDuplicateChoice>> askWhileShown(QPointer<QWidget> screen, Shared<Venue> venue) {
    if (!screen || !screen->isVisible()) co_return {};
    co_return co_await showDuplicateVenueDialog(screen, venue);
}

} // namespace

Task<> importVenues(QWidget *context, Scope &scope, QString tourId) {
    const QPointer<QWidget> screen = context;
    const auto file = co_await CustomAppDialog::show<ChosenFile>(
        screen, {.badge = AppIcon::upload, .title = "Import Venues from CSV", .maxWidth = 600},
        [&scope](const auto &close) { return new ImportInstructions(scope, close); });
    if (!file) co_return;
    // The file may write its town otherwise: the user sees which one would be replaced.
    const auto ask = [screen](const auto &, const Shared<Venue> &saved) { return askWhileShown(screen, saved); };
    (void)scope.read(venueImporterProvider)->importVenuesFromCsv(tourId, file->path, file->findsScores, ask);
}

QWidget *importProgress(Scope &scope, const QString &tourId) {
    auto *strips = new QWidget;
    auto *column = new QVBoxLayout(strips);
    column->addWidget(new WorkStrip(scope, venueImportWorkProvider(tourId)));
    column->addWidget(new WorkStrip(scope, venueScoreWorkProvider(tourId)));
    return strips;
}

Task<std::optional<ImportDuplicateChoice>> showDuplicateVenueDialog(QWidget *context, Shared<Venue> venue) {
    const AppDialogOptions options{.badge = AppIcon::duplicate,
                                   .title = "Duplicate venue found",
                                   .maxWidth = 480,
                                   .showCloseButton = false,
                                   .barrierDismissible = false};
    return CustomAppDialog::show<ImportDuplicateChoice>(
        context, options, [&venue](const auto &close) { return duplicateQuestion(*venue, close); });
}

// Whoever waits for the exporter doesn't hold it: it ends with the application.
Task<> exportVenuesToCsv(QWidget *screen, Scope &scope, QString tourId, QList<Shared<Venue>> shown,
                         QSet<QString> failedCapacityFetchKeys) {
    const Task<> work = scope.read(venueExporterProvider)->exportVenuesToCsv(tourId, shown, failedCapacityFetchKeys);
    co_await tellFailure(screen, work, "Export failed: ");
}

Task<> exportTourToKml(QWidget *screen, Scope &scope, QString tourId) {
    const Task<> work = scope.read(venueExporterProvider)->exportTourToKml(tourId);
    co_await tellFailure(screen, work, "Export failed: ");
}
