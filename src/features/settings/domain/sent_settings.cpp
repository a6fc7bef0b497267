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

void SentSettings::add(const SettingsChanges &sent, const JsonObject &replaced, const DateTime &now) {
    eachChange(sent, [&](const QStringList &place, const Json &value) {
        const Change known = changes.take(place);
        if (!known.isRepeated || known.sent != value) changes.insert(place, {value, valueIn(replaced, place)});
    });
    latest = now;
}

void SentSettings::forget(const SettingsChanges &changedAgain) {
    eachChange(changedAgain, [this](const QStringList &place, const Json &) { changes.remove(place); });
}

SettingsChanges SentSettings::lostIn(const JsonObject &document, const DateTime &now) {
    SettingsChanges lost;
    const bool isSettled = now - latest >= untilSettled;
    for (auto change = changes.begin(); change != changes.end();) {
        const Json value = valueIn(document, change.key());
        change->isRepeated = value != change->sent && value == change->before;
        if (change->isRepeated) lost.add(change.key(), change->sent);
        change = change->isRepeated || !isSettled ? std::next(change) : changes.erase(change);
    }
    return lost;
}
