#include "features/settings/domain/sent_settings.h"

namespace {

template<class F> void eachChange(const SettingsChanges &changes, F f) { // f(place, value)
    for (const auto &[key, change] : changes.stored()) {
        if (!change.isMap()) f(QStringList{key}, change);
        for (const auto &[id, element] : change.map()) f(QStringList{key, id}, element);
    }
}

Json valueIn(const JsonObject &document, const QStringList &place) {
    const Json &value = document[place[0]];
    if (place.size() == 1) return value;
    for (const Json &element : value.list())
        if (element[u"id"].text() == place[1]) return element;
    return {};
}

} // namespace

void SentSettings::send(const SettingsChanges &sent, const JsonObject &replaced, Instant now) {
    eachChange(sent, [&](const QStringList &place, const Json &value) {
        Change &change = changes[place];
        change.isRepeated = change.isRepeated && change.sent == value;
        change.sent = value;
        change.before.append(valueIn(replaced, place));
        change.hasArrived = false;
    });
    latest = now;
}

void SentSettings::arrived(const SettingsChanges &sent, Instant now) {
    eachChange(sent, [this](const QStringList &place, const Json &) {
        const auto change = changes.find(place);
        if (change == changes.end()) return;
        if (change->isRepeated)
            changes.erase(change);
        else
            change->hasArrived = true;
    });
    latest = now;
}

void SentSettings::willSend(const SettingsChanges &waiting) {
    eachChange(waiting, [this](const QStringList &place, const Json &) {
        if (const auto change = changes.find(place); change != changes.end()) change->hasArrived = false;
    });
}

SettingsChanges SentSettings::lostIn(const JsonObject &document, Instant now) {
    SettingsChanges lost;
    const bool isSettled = std::chrono::abs(now - latest) >= untilSettled; // the clock may have been wrong
    for (auto change = changes.begin(); change != changes.end();) {
        const Json value = valueIn(document, change.key());
        if (change->hasArrived && value != change->sent && change->before.contains(value)) {
            lost.add(change.key(), change->sent);
            change->isRepeated = true;
            change->hasArrived = false;
        }
        change = change->isRepeated || !isSettled ? std::next(change) : changes.erase(change);
    }
    return lost;
}
