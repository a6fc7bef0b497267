#pragma once
// What was sent of an account's settings lately. Two machines that send in the same moment don't see each other, and the
// later document takes the place of the other. So each looks once more whether its changes are there, and sends those
// that are gone a second time, but not a third: somebody may mean it.
#include "core/values/instant.h"
#include "features/settings/domain/settings_changes.h"

#include <QMap>

class SentSettings {
public:
    // Before it is sent, for it may arrive without an answer.
    void send(const SettingsChanges &sent, const JsonObject &replaced, Instant now);
    void arrived(const SettingsChanges &sent, Instant now);
    void willSend(const SettingsChanges &waiting); // what was sent of these before no longer counts
    // What is in the document as it was before it was sent. Once nobody can overwrite it unseen any more, the rest is
    // forgotten.
    SettingsChanges lostIn(const JsonObject &document, Instant now);

    static constexpr std::chrono::seconds untilSettled{10};

private:
    struct Change {
        Json sent;
        QList<std::optional<Json>> before; // everything that another machine may have read, and put back
        bool hasArrived = false, isRepeated = false;
    };
    QMap<SettingsChanges::Place, Change> changes;
    Instant latest;
};
