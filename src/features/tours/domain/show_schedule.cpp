#include "features/tours/domain/show_schedule.h"

#include "core/values/fields.h"
#include "features/settings/domain/advance_template.h"
#include "features/tours/domain/show_sheets.h"

namespace {

JsonObject textsAmong(const Json &answers) {
    JsonObject texts = as::map(answers);
    for (const auto &answer : as::map(answers))
        if (!answer.value.isText()) texts.remove(answer.key);
    return texts;
}

JsonObject texts(const Json &values) {
    for (const auto &member : as::map(values)) as::strictText(member.value);
    return values.map();
}

const Fields<ShowSchedule> fields{
    {"date", &ShowSchedule::date, as::strictDate},
    {"doorsTime", &ShowSchedule::doorsTime, as::strictText},
    {"supportTime", &ShowSchedule::supportTime, as::strictText},
    {"headlinerTime", &ShowSchedule::headlinerTime, as::strictText},
    {"loadInTime", &ShowSchedule::loadInTime, as::strictText},
    {"soundcheckTime", &ShowSchedule::soundcheckTime, as::strictText},
    {"curfewTime", &ShowSchedule::curfewTime, as::strictText},
    {"venueContactName", &ShowSchedule::venueContactName, as::strictText},
    {"venueContactPhone", &ShowSchedule::venueContactPhone, as::strictText},
    {"productionContactName", &ShowSchedule::productionContactName, as::strictText},
    {"productionContactPhone", &ShowSchedule::productionContactPhone, as::strictText},
    {"parkingInfo", &ShowSchedule::parkingInfo, as::strictText},
    {"notes", &ShowSchedule::notes, as::strictText},
    {"technicalNotes", &ShowSchedule::technicalNotes, as::strictText},
    {"status", &ShowSchedule::status, as::strictText},
    {"isReopened", &ShowSchedule::isReopened, as::flag, WhenAbsent::LeftOut},
    {"advanceToken", &ShowSchedule::advanceToken, as::strictText},
    {"venueSubmission", &ShowSchedule::venueSubmission, textsAmong},
    {"guestList", &ShowSchedule::guestList, as::strictRecords<GuestEntry>},
    {"setlist", &ShowSchedule::setlist, as::strictRecords<SetlistSong>},
    {"riderTechnical", &ShowSchedule::riderTechnical, as::listOf<as::text>},
    {"riderHospitality", &ShowSchedule::riderHospitality, as::listOf<as::text>},
    {"inputList", &ShowSchedule::inputList, as::strictRecords<InputListChannel>},
    {"stagePlotItems", &ShowSchedule::stagePlotItems, as::strictRecords<StagePlotItem>},
    {"crewSheet", &ShowSchedule::crewSheet, as::strictRecords<CrewMember>},
    {"pressCredentials", &ShowSchedule::pressCredentials, as::strictRecords<PressCredential>},
    {"merchItems", &ShowSchedule::merchItems, as::strictRecords<MerchItem>},
    {"activeAdvanceTemplate", &ShowSchedule::activeAdvanceTemplate, as::record<AdvanceTemplate>, WhenAbsent::LeftOut},
    {"advanceData", &ShowSchedule::advanceData, texts, WhenAbsent::LeftOut},
    {"ticketLinks", &ShowSchedule::ticketLinks, as::strictRecords<TicketLink>},
};

} // namespace

ShowSchedule ShowSchedule::fromMap(const Json &map) { return fields.read(map); }
JsonObject ShowSchedule::toMap() const { return fields.write(*this); }
