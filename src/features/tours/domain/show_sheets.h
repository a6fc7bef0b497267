#pragma once
// The lines of a confirmed show's sheets: guest list, setlist, stage plot and the others. A line keeps its id when it
// is edited.
#include "core/values/ids.h"
#include "core/values/json.h"

#include <array>

struct TicketLink {
    QString provider;
    QString url;
    JsonObject others;

    static TicketLink fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const TicketLink &) const = default;
};

struct MerchItem {
    QString id = randomUuid();
    QString name;
    QString price; // as entered
    qint64 stock = 0;
    std::optional<QString> notes;
    JsonObject others;

    static MerchItem fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const MerchItem &) const = default;
};

enum class PressCredentialType { Photo, Press, Both };
constexpr auto namesOf(PressCredentialType) { return std::array{"photo", "press", "both"}; }

struct PressCredential {
    QString id = randomUuid();
    QString name;
    QString outlet;
    PressCredentialType type = PressCredentialType::Both;
    std::optional<QString> notes;
    JsonObject others;

    static PressCredential fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const PressCredential &) const = default;
};

struct CrewMember {
    QString id = randomUuid();
    QString name;
    QString role;
    std::optional<QString> callTime; // as entered
    std::optional<QString> notes;
    JsonObject others;

    static CrewMember fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const CrewMember &) const = default;
};

enum class EquipmentType { Drum, GuitarAmp, BassAmp, VocalMic, InstrumentMic, Keyboard, Monitor, DiBox, Other };
constexpr auto namesOf(EquipmentType) {
    return std::array{"drum",     "guitarAmp", "bassAmp", "vocalMic", "instrumentMic",
                      "keyboard", "monitor",   "diBox",   "other"};
}

struct StagePlotItem {
    QString id = randomUuid();
    EquipmentType type = EquipmentType::Other;
    double x = 0, y = 0; // fractions of the stage's width and depth
    double rotation = 0; // degrees
    std::optional<QString> label;
    std::optional<qint64> channelNumber; // of the input list
    std::optional<QString> channelId;    // of that channel, while its number doesn't tell which it is
    JsonObject others;

    static StagePlotItem fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const StagePlotItem &) const = default;
};

struct InputListChannel {
    QString id = randomUuid();
    qint64 channelNumber = 1;
    QString instrument;
    QString artist;
    QString micOrDI;
    std::optional<QString> notes;
    JsonObject others;

    static InputListChannel fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const InputListChannel &) const = default;
};

struct SetlistSong {
    QString id = randomUuid();
    QString title;
    std::optional<QString> duration; // as entered
    std::optional<QString> notes;
    JsonObject others;

    static SetlistSong fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const SetlistSong &) const = default;
};

struct GuestEntry {
    QString id = randomUuid();
    QString name;
    qint64 plusOnes = 0;
    std::optional<QString> notes;
    JsonObject others;

    static GuestEntry fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const GuestEntry &) const = default;
};
