#include "features/settings/domain/sent_settings.h"

namespace {

using Place = SettingsChanges::Place;

// None for a field of a record that isn't there.
std::optional<Json> valueIn(const JsonObject &document, const Place &place) {
    const Json &value = document[place[0]];
    if (place.size() == 1) return value;
    for (const Json &record : value.list())
        if (record[u"id"].text() == place[1]) return place.size() == 2 ? record : record[place[2]];
    return place.size() == 2 ? std::optional(Json()) : std::nullopt;
}

// One is the other, or a field of it.
bool overlap(const Place &one, const Place &other) {
    const qsizetype common = std::min(one.size(), other.size());
    return one.first(common) == other.first(common);
}

} // namespace

void SentSettings::send(const SettingsChanges &sent, const JsonObject &replaced, Instant now) {
    for (const auto &[place, value] : sent.each()) {
        changes.removeIf([&place](const auto &other) { return other.key() != place && overlap(other.key(), place); });
        Change &change = changes[place];
        change.isRepeated = change.isRepeated && change.sent == value;
        change.sent = value;
        change.before.append(valueIn(replaced, place));
        change.hasArrived = false;
    }
    latest = now;
}

void SentSettings::arrived(const SettingsChanges &sent, Instant now) {
    for (const auto &[place, value] : sent.each()) {
        const auto change = changes.find(place);
        if (change == changes.end()) continue;
        if (change->isRepeated)
            changes.erase(change);
        else
            change->hasArrived = true;
    }
    latest = now;
}

void SentSettings::willSend(const SettingsChanges &waiting) {
    for (const auto &[place, value] : waiting.each())
        for (auto change = changes.begin(); change != changes.end(); ++change)
            if (overlap(change.key(), place)) change->hasArrived = false;
}

SettingsChanges SentSettings::lostIn(const JsonObject &document, Instant now) {
    SettingsChanges lost;
    const bool isSettled = std::chrono::abs(now - latest) >= untilSettled; // the clock may have been wrong
    for (auto change = changes.begin(); change != changes.end();) {
        const auto value = valueIn(document, change.key());
        if (change->hasArrived && value != change->sent && change->before.contains(value)) {
            lost.add(change.key(), change->sent);
            change->isRepeated = true;
            change->hasArrived = false;
        }
        change = change->isRepeated || !isSettled ? std::next(change) : changes.erase(change);
    }
    return lost;
}
