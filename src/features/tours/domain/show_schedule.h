#pragma once
#include "core/values/date_time.h"
#include "core/values/records.h"

struct AdvanceTemplate;
struct CrewMember;
struct GuestEntry;
struct InputListChannel;
struct MerchItem;
struct PressCredential;
struct SetlistSong;
struct StagePlotItem;
struct TicketLink;

// The confirmed show of a venue: the day's times, contacts and notes, the state of the advance (what is agreed with the
// venue beforehand) and every sheet of the show. Times are free text.
struct ShowSchedule {
    DateTime date = DateTime::now();
    QString doorsTime;
    QString supportTime;
    QString headlinerTime;
    QString loadInTime;
    QString soundcheckTime;
    QString curfewTime;
    std::optional<QString> venueContactName;
    std::optional<QString> venueContactPhone;
    std::optional<QString> productionContactName;
    std::optional<QString> productionContactPhone;
    std::optional<QString> parkingInfo;
    std::optional<QString> notes;
    std::optional<QString> technicalNotes;
    QString status = "draft";                  // "pending_venue", "venue_submitted", "confirmed"
    std::optional<QString> advanceToken;       // of the advance form that the venue fills in on the web
    std::optional<bool> isReopened;            // its details changed while they were agreed on, see agreed_details.h
    std::optional<JsonObject> venueSubmission; // its answers: texts by field
    QList<Shared<GuestEntry>> guestList;
    QList<Shared<SetlistSong>> setlist;
    QStringList riderTechnical;
    QStringList riderHospitality;
    QList<Shared<InputListChannel>> inputList;
    QList<Shared<StagePlotItem>> stagePlotItems;
    QList<Shared<CrewMember>> crewSheet;
    QList<Shared<PressCredential>> pressCredentials;
    QList<Shared<MerchItem>> merchItems;
    Shared<AdvanceTemplate> activeAdvanceTemplate; // none: the advance asks for the fields above
    std::optional<JsonObject> advanceData;         // with a template: texts by the ids of its fields
    QList<Shared<TicketLink>> ticketLinks;
    JsonObject others;

    static ShowSchedule fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const ShowSchedule &) const = default;
};
