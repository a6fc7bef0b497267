#include "features/tours/domain/show_sheets.h"

#include "core/values/fields.h"

namespace {

const Fields<TicketLink> ticketLink{
    {"provider", &TicketLink::provider, as::strictText},
    {"url", &TicketLink::url, as::strictText},
};

const Fields<MerchItem> merchItem{
    {"id", &MerchItem::id, as::text},       {"name", &MerchItem::name, as::text},
    {"price", &MerchItem::price, as::text}, {"stock", &MerchItem::stock, as::truncatedNumber},
    {"notes", &MerchItem::notes, as::text},
};

const Fields<PressCredential> pressCredential{
    {"id", &PressCredential::id, as::text},         {"name", &PressCredential::name, as::text},
    {"outlet", &PressCredential::outlet, as::text}, {"type", &PressCredential::type, as::name<PressCredentialType>},
    {"notes", &PressCredential::notes, as::text},
};

const Fields<CrewMember> crewMember{
    {"id", &CrewMember::id, as::text},       {"name", &CrewMember::name, as::text},
    {"role", &CrewMember::role, as::text},   {"callTime", &CrewMember::callTime, as::text},
    {"notes", &CrewMember::notes, as::text},
};

const Fields<StagePlotItem> stagePlotItem{
    {"id", &StagePlotItem::id, as::strictText},
    {"type", &StagePlotItem::type, as::name<EquipmentType>},
    {"x", &StagePlotItem::x, [](const JsonObject &map) { return as::number(map[u"x"]); }}, // has to be there
    {"y", &StagePlotItem::y, [](const JsonObject &map) { return as::number(map[u"y"]); }},
    {"rotation", &StagePlotItem::rotation, as::number},
    {"label", &StagePlotItem::label, as::strictText},
    {"channelNumber", &StagePlotItem::channelNumber, as::truncatedNumber},
    {"channelId", &StagePlotItem::channelId, as::filledText, WhenAbsent::LeftOut},
};

const Fields<InputListChannel> inputListChannel{
    {"id", &InputListChannel::id, as::text},
    {"channelNumber", &InputListChannel::channelNumber, as::truncatedNumber},
    {"instrument", &InputListChannel::instrument, as::text},
    {"artist", &InputListChannel::artist, as::text},
    {"micOrDI", &InputListChannel::micOrDI, as::text},
    {"notes", &InputListChannel::notes, as::text},
};

const Fields<SetlistSong> setlistSong{
    {"id", &SetlistSong::id, as::text},
    {"title", &SetlistSong::title, as::text},
    {"duration", &SetlistSong::duration, as::text},
    {"notes", &SetlistSong::notes, as::text},
};

const Fields<GuestEntry> guestEntry{
    {"id", &GuestEntry::id, as::text},
    {"name", &GuestEntry::name, as::text},
    {"plusOnes", &GuestEntry::plusOnes, as::truncatedNumber},
    {"notes", &GuestEntry::notes, as::text},
};

} // namespace

TicketLink TicketLink::fromMap(const Json &map) { return ticketLink.read(map); }
JsonObject TicketLink::toMap() const { return ticketLink.write(*this); }

MerchItem MerchItem::fromMap(const Json &map) { return merchItem.read(map); }
JsonObject MerchItem::toMap() const { return merchItem.write(*this); }

PressCredential PressCredential::fromMap(const Json &map) { return pressCredential.read(map); }
JsonObject PressCredential::toMap() const { return pressCredential.write(*this); }

CrewMember CrewMember::fromMap(const Json &map) { return crewMember.read(map); }
JsonObject CrewMember::toMap() const { return crewMember.write(*this); }

StagePlotItem StagePlotItem::fromMap(const Json &map) { return stagePlotItem.read(map); }
JsonObject StagePlotItem::toMap() const { return stagePlotItem.write(*this); }

InputListChannel InputListChannel::fromMap(const Json &map) { return inputListChannel.read(map); }
JsonObject InputListChannel::toMap() const { return inputListChannel.write(*this); }

SetlistSong SetlistSong::fromMap(const Json &map) { return setlistSong.read(map); }
JsonObject SetlistSong::toMap() const { return setlistSong.write(*this); }

GuestEntry GuestEntry::fromMap(const Json &map) { return guestEntry.read(map); }
JsonObject GuestEntry::toMap() const { return guestEntry.write(*this); }
