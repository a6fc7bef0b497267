#pragma once
#include "core/values/date_time.h"
#include "core/values/records.h"

#include <array>

struct Invoice;
struct MediaOutlet;
struct Reminder;
struct SavedDocument;
struct SavedPressRelease;
struct TourNote;
struct TourPlan;
struct Venue;

enum class DateSelectionMode { Range, Specific, Rule };
constexpr auto namesOf(DateSelectionMode) { return std::array{"range", "specific", "rule"}; }

// One tour of one artist, with all that belongs to it. The records in its lists are known by name alone: who looks into
// them includes their headers (venue.h, tour_note.h, itinerary.h ...).
struct Tour {
    QString id;
    QString name;
    QString artist;
    std::optional<QString> artistId;
    std::optional<QString> tourManager;
    std::optional<QString> bookingAgent;
    std::optional<DateTime> startDate;
    std::optional<DateTime> endDate;
    QList<DateTime> selectedDates; // the tour's dates, unless they are a range
    DateSelectionMode selectionMode = DateSelectionMode::Range;
    QList<qint64> ruleDays;   // weekdays, 1 is Monday
    qint64 ruleFrequency = 1; // every n-th week from the start
    QString color = "none";
    Records<Venue> savedVenues;
    Records<Venue> discoveredVenues;              // found by research, not saved
    std::optional<QStringList> removedCandidates; // none before the first one; see removed_candidates.h
    std::optional<QString> artistImageUrl;
    std::optional<QString> artistGenre;
    std::optional<QString> artistBio;
    Records<SavedPressRelease> savedPressReleases; // newest first
    Records<MediaOutlet> savedMedia;
    QStringList primaryArtistSlugs; // artists whose gig histories feed the venue research
    QStringList similarArtistSlugs;
    Records<TourNote> notes;
    Records<Reminder> reminders;
    std::optional<QString> mediaContactName;
    std::optional<QString> mediaContactAddress;
    std::optional<QString> mediaContactEmail;
    std::optional<QString> mediaContactPhone;
    std::optional<QString> mediaContactWebsite;
    std::optional<QString> startCity;
    std::optional<QString> endCity;
    Records<Invoice> invoices;
    Records<SavedDocument> documents;
    Records<TourPlan> tourPlans; // see currentPlan()
    bool isSummary = false;      // only the header was loaded; its empty lists mean nothing
    std::optional<QString> ownerId;
    std::optional<DateTime> createdAt;
    JsonObject others;

    // Reads local files of every age as well as answers of the web service.
    static Tour fromMap(const Json &map);
    JsonObject toMap() const;  // for the local file, and as the base of an edit
    JsonObject toJson() const; // for the web service

    bool operator==(const Tour &) const = default;
};

// A date may be a slip of the keyboard: no day is made for one that is more than ten years after the first.
inline QDate lastPlannedDay(QDate first, QDate last) { return std::min(last, first.addYears(10)); }

// The days of the tour, in order. A range without an end is its first day alone.
QList<QDate> tourDates(const Tour &tour);

// Orders of the tours list.
enum class TourSortOrder { Alphabetical, TourDate, DateCreated };
constexpr auto namesOf(TourSortOrder) { return std::array{"alphabetical", "tourDate", "dateCreated"}; }
TourSortOrder tourSortOrderNamed(const QString &name); // by date of creation when there is none of that name
