#include "support/random_edits.h"

#include "features/itinerary/domain/itinerary_changes.h"
#include "features/tours/domain/invoice.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/media_outlet.h"
#include "features/tours/domain/plan_dates.h"
#include "features/tours/domain/press_release.h"
#include "features/tours/domain/reminder.h"
#include "features/tours/domain/saved_document.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/show_sheets.h"
#include "features/tours/domain/tour_note.h"
#include "features/tours/domain/venue.h"

namespace {

class Editor {
public:
    Editor(Tour &tour, QRandomGenerator &random, int number)
        : tour(tour), random(random), number(number), text("x" + QString::number(number)) {}

    void edit() {
        static const QList<void (Editor::*)()> edits{
            &Editor::editField,    &Editor::editField,     &Editor::moveDates,     &Editor::changeArtist,
            &Editor::addVenue,     &Editor::addVenue,      &Editor::editVenue,     &Editor::editVenue,
            &Editor::editVenue,    &Editor::removeVenue,   &Editor::confirmShow,   &Editor::confirmShow,
            &Editor::editShow,     &Editor::editShow,      &Editor::decideAdvance, &Editor::takeBackShow,
            &Editor::editSheet,    &Editor::editSheet,     &Editor::editAddresses, &Editor::writeOn,
            &Editor::editNote,     &Editor::writeOn,       &Editor::editSetting,   &Editor::editReminder,
            &Editor::editDocument, &Editor::editRelease,   &Editor::editOutlet,    &Editor::addInvoice,
            &Editor::editInvoice,  &Editor::editInvoice,   &Editor::removeInvoice, &Editor::addPlan,
            &Editor::editDay,      &Editor::editDay,       &Editor::moveDay,       &Editor::takeUpPlan,
            &Editor::findVenue,    &Editor::saveCandidate, &Editor::putBack,       &Editor::moveRecord,
            &Editor::attachFile,   &Editor::markDate,      &Editor::markDate,      &Editor::lookUpDates};
        (this->*edits[below(edits.size())])();
    }

private:
    qsizetype below(qsizetype count) { return random.bounded(int(count)); }
    bool often() { return below(3) > 0; }

    template<class T> void editOne(Records<T> &records, void (*change)(T &record, const QString &text)) {
        if (records.isEmpty()) return;
        auto &chosen = records[below(records.size())];
        T record = *chosen;
        change(record, text);
        chosen = shared(std::move(record));
    }
    template<class T> void removeOne(Records<T> &records) {
        if (!records.isEmpty()) records.removeAt(below(records.size()));
    }
    // Adds, changes or removes a line.
    QString worked(const QString &lines) {
        QStringList all = lines.split('\n', Qt::SkipEmptyParts);
        const auto place = below(all.size() + 1);
        if (place < all.size() && often()) all.removeAt(place);
        if (often()) all.insert(std::min(place, all.size()), text);
        return all.join('\n');
    }
    // Adds, changes or removes one.
    template<class T> void work(Records<T> &records, T made, void (*change)(T &record, const QString &text)) {
        switch (below(5)) {
        case 0:
        case 1:
            records << shared(std::move(made));
            break;
        case 2:
            removeOne(records);
            break;
        default:
            editOne(records, change);
        }
    }

    void editField() {
        static const QList<std::optional<QString> Tour::*> fields{&Tour::tourManager, &Tour::bookingAgent,
                                                                  &Tour::startCity, &Tour::mediaContactEmail};
        const auto field = below(fields.size() + 2);
        if (field == 0)
            tour.name = text;
        else if (field == 1)
            tour.primaryArtistSlugs << text;
        else
            tour.*fields[field - 2] = text;
    }
    void putBack() {
        static const QList<std::optional<QString> Tour::*> fields{&Tour::startCity, &Tour::endCity};
        static const QStringList texts{"", "Rome", "Oslo"};
        tour.*fields[below(fields.size())] = texts[below(texts.size())];
    }
    template<class T> void moveOne(Records<T> &records) {
        if (records.size() > 1) records.move(below(records.size()), below(records.size()));
    }
    void moveRecord() {
        switch (below(3)) {
        case 0:
            return moveOne(tour.notes);
        case 1:
            return moveOne(tour.documents);
        default:
            moveOne(tour.savedVenues);
        }
    }
    void moveDates() {
        const QDate first = QDate(2026, 1, 1).addDays(number);
        tour.startDate = DateTime(first);
        tour.endDate = DateTime(first.addDays(below(3)));
        if (below(3) == 0) tour = withPlanFittedToDates(tour);
    }
    void changeArtist() {
        tour.artist = text;
        if (often()) tour.artistGenre = text;
    }

    // A copy without declined dates leaves others theirs. An empty list takes them back.
    Venue newVenue(const QString &name, const QString &city) {
        return {.venueName = name, .location = city, .venueId = text, .declinedDates = QList<DateTime>()};
    }
    void addVenue() {
        Venue venue = newVenue("Club " + text, "Leeds");
        if (often()) venue.confirmedSchedule = newShow();
        tour.savedVenues << shared(std::move(venue));
    }
    Shared<ShowSchedule> newShow() {
        return shared(ShowSchedule{.date = DateTime(QDate(2026, 5, 1).addDays(number)),
                                   .notes = text,
                                   .status = "pending_venue " + text,
                                   .advanceToken = "token " + text});
    }
    void editVenue() {
        switch (below(5)) {
        case 0:
            return editOne<Venue>(tour.savedVenues, [](Venue &v, const QString &t) { v.about = t; });
        case 1:
            return editOne<Venue>(tour.savedVenues, [](Venue &v, const QString &t) { v.contactEmail = t; });
        case 2:
            return editOne<Venue>(tour.savedVenues, [](Venue &v, const QString &t) { v.latitude = v.longitude = t; });
        case 3:
            return editOne<Venue>(tour.savedVenues, [](Venue &v, const QString &t) { v.alternativeEmails << t; });
        default:
            editOne<Venue>(tour.savedVenues, [](Venue &v, const QString &t) { v.capacity = t; });
        }
    }
    void removeVenue() { removeOne(tour.savedVenues); }
    void markDate() { // takes one out of the venue's free dates, or offers one
        if (tour.savedVenues.isEmpty()) return;
        const auto venue = tour.savedVenues[below(tour.savedVenues.size())];
        QList<QDate> free;
        for (const DateTime &date : venue->availableDates) free << date.date();
        QList<QDate> marked = free;
        if (!free.isEmpty() && often())
            marked.removeAt(below(free.size()));
        else
            marked << someNight();
        tour = withDatesMarked(std::move(tour), venue->key(), free, marked);
    }
    void lookUpDates() {
        if (tour.savedVenues.isEmpty()) return;
        const QString key = tour.savedVenues[below(tour.savedVenues.size())]->key();
        tour = withFreeDates(std::move(tour), key, {someNight(), someNight()});
    }
    QDate someNight() { return QDate(2026, 7, 1).addDays(below(4)); }

    void changeShow(const std::function<void(ShowSchedule &)> &change) {
        QList<qsizetype> places;
        for (qsizetype i = 0; i < tour.savedVenues.size(); ++i)
            if (tour.savedVenues[i]->confirmedSchedule) places << i;
        if (places.isEmpty()) return;
        auto &chosen = tour.savedVenues[places[below(places.size())]];
        Venue venue = *chosen;
        ShowSchedule show = *venue.confirmedSchedule;
        change(show);
        venue.confirmedSchedule = shared(std::move(show));
        chosen = shared(std::move(venue));
    }
    void confirmShow() {
        for (auto &each : tour.savedVenues) {
            if (each->confirmedSchedule) continue;
            Venue venue = *each;
            venue.confirmedSchedule = newShow();
            each = shared(std::move(venue));
            return;
        }
    }
    void takeBackShow() {
        editOne<Venue>(tour.savedVenues, [](Venue &venue, const QString &) { venue.confirmedSchedule = nullptr; });
    }
    void editShow() {
        const auto field = below(3);
        changeShow([&](ShowSchedule &show) {
            if (field == 0) show.notes = text;
            if (field == 1) show.doorsTime = text;
            if (field == 2) show.riderTechnical << text;
        });
    }
    void editSheet() {
        changeShow([&](ShowSchedule &show) {
            if (below(4) == 0) {
                show.technicalNotes = worked(show.technicalNotes.value_or(QString()));
                return;
            }
            Records<GuestEntry> guests{show.guestList};
            work<GuestEntry>(guests, {.id = text, .name = text}, [](GuestEntry &guest, const QString &t) {
                (t.endsWith('1') ? guest.name : guest.notes.emplace()) = t;
            });
            show.guestList = guests;
        });
    }
    void editAddresses() {
        if (tour.savedVenues.isEmpty()) return;
        auto &chosen = tour.savedVenues[below(tour.savedVenues.size())];
        Venue venue = *chosen;
        if (!venue.alternativeEmails.isEmpty() && !often())
            venue.alternativeEmails.removeAt(below(venue.alternativeEmails.size()));
        else
            venue.alternativeEmails << text;
        chosen = shared(std::move(venue));
    }
    template<class T> void writeOnOne(Records<T> &records) {
        if (records.isEmpty()) return;
        auto &chosen = records[below(records.size())];
        T record = *chosen;
        record.content = worked(record.content);
        chosen = shared(std::move(record));
    }
    void writeOn() {
        switch (below(4)) {
        case 0:
            return writeOnOne(tour.documents);
        case 1:
            return writeOnOne(tour.savedPressReleases);
        default:
            writeOnOne(tour.notes);
        }
    }
    void decideAdvance() { // accepts or unlocks what the venue answered
        changeShow([&](ShowSchedule &show) {
            show.status = "confirmed " + text;
            show.venueSubmission.reset();
        });
    }

    void editNote() {
        work<TourNote>(tour.notes, {.id = text, .title = "Note", .content = text, .createdAt = made()},
                       [](TourNote &note, const QString &t) { note.content = t; });
    }
    void editSetting() {
        const QString title = "Wizard " + QString::number(below(3));
        for (auto &each : tour.notes) {
            if (each->title != title) continue;
            TourNote note = *each;
            note.content = text;
            each = shared(std::move(note));
            return;
        }
        tour.notes << shared(TourNote{.id = text, .title = title, .content = text, .createdAt = made()});
    }
    void editReminder() {
        work<Reminder>(tour.reminders, {.id = text, .text = text}, [](Reminder &r, const QString &t) { r.text = t; });
    }
    void editDocument() {
        work<SavedDocument>(tour.documents, {.id = number, .documentName = text, .createdAt = made(), .formData = {}},
                            [](SavedDocument &document, const QString &t) { document.content = t; });
    }
    void attachFile() {
        editOne<SavedDocument>(tour.documents, [](SavedDocument &document, const QString &t) {
            document.uploadedFilePath = "/attached/" + t + ".pdf";
        });
    }
    void editRelease() {
        work<SavedPressRelease>(tour.savedPressReleases, {.id = number, .title = text, .createdAt = made()},
                                [](SavedPressRelease &release, const QString &t) { release.content = t; });
    }
    void editOutlet() {
        work<MediaOutlet>(tour.savedMedia, {.name = text, .type = "Radio"},
                          [](MediaOutlet &outlet, const QString &t) { outlet.description = t; });
    }

    void addInvoice() { // two machines may well take the same number
        const QString next = QString::number(tour.invoices.size() + 1);
        tour.invoices << shared(
            Invoice{.invoiceNumber = next, .invoiceDate = made(), .toName = text, .notes = text, .timestamp = made()});
    }
    void editInvoice() {
        if (often()) return editOne<Invoice>(tour.invoices, [](Invoice &i, const QString &t) { i.notes = t; });
        editOne<Invoice>(tour.invoices, [](Invoice &invoice, const QString &t) {
            invoice.items << shared(InvoiceItem{.description = t, .quantity = 1});
        });
    }
    void removeInvoice() { removeOne(tour.invoices); }

    void addPlan() {
        TourPlan plan{.rationale = text, .itinerary = {}, .createdAt = made()};
        for (int day = 1; day <= 2; ++day)
            plan.itinerary << shared(ItineraryItem{.day = day,
                                                   .date = DateTime(QDate(2026, 1, 1).addDays(number + day)),
                                                   .activity = "Show Day",
                                                   .notes = text});
        if (tour.tourPlans.size() < 3) tour.tourPlans << shared(std::move(plan));
    }
    void changeDay(void (*change)(ItineraryItem &day, const QString &text)) {
        if (tour.tourPlans.isEmpty() || tour.tourPlans.last()->itinerary.isEmpty()) return;
        TourPlan plan = *tour.tourPlans.last();
        auto &chosen = plan.itinerary[below(plan.itinerary.size())];
        ItineraryItem day = *chosen;
        change(day, text);
        chosen = shared(std::move(day));
        tour.tourPlans.last() = shared(std::move(plan));
    }
    void editDay() {
        changeDay([](ItineraryItem &day, const QString &t) { day.notes = t; });
    }
    void moveDay() {
        changeDay([](ItineraryItem &day, const QString &t) { day.venueName = t; });
    }
    void takeUpPlan() { // of the archive
        if (!tour.tourPlans.isEmpty()) tour.tourPlans << tour.tourPlans.takeAt(below(tour.tourPlans.size()));
    }

    void findVenue() { tour.discoveredVenues << shared(newVenue(text, "Hull")); }
    void saveCandidate() {
        if (tour.discoveredVenues.isEmpty()) return;
        tour.savedVenues << tour.discoveredVenues.takeAt(below(tour.discoveredVenues.size()));
    }

    DateTime made() const { return DateTime(QDate(2026, 2, 1)) + std::chrono::seconds(number); }

    Tour &tour;
    QRandomGenerator &random;
    const int number;
    const QString text;
};

} // namespace

Tour editedAtRandom(Tour tour, QRandomGenerator random, int number) {
    Editor(tour, random, number).edit();
    return tour;
}
