#pragma once
// Which uploads a copy of a tour includes. The web service keeps one copy without versions, so each upload says it itself,
// in a member of its own. That way two machines find the latest state that both know, whatever their clocks say.
//
// Each run of the program is a writer, and another one once a guest has restored a backup. Its uploads have ascending
// numbers, and each includes all earlier ones. A hash of the content goes along, for the web service changes tours by
// itself, and other clients give their uploads no names.
//
// The tour here has a lineage, too: it lies in tour.json, so that files which were put in its place say what they include.
#include "core/values/json.h"

#include <QMap>

struct TourState {
    QString writer; // empty when its program gave it no name
    qint64 upload = 0;
    QString content; // the hash; empty while the state has only been here

    bool isNamed() const { return !writer.isEmpty(); }
    bool isFormOf(const TourState &other) const {
        return isNamed() && writer == other.writer && upload == other.upload;
    }
    bool comesAfter(const TourState &state) const { // or is it
        return isNamed() && writer == state.writer && upload >= state.upload;
    }
    QString text() const; // "3f0c72aa.12.9d81c0b7e2", which may be part of a file's name
    static std::optional<TourState> fromText(const QString &text);
    bool operator==(const TourState &) const = default;
};

JsonObject ownContent(JsonObject tour);      // without what the web service sets by itself
QString contentHash(const JsonObject &tour); // of that: the same for all tours that say the same

struct TourLineage {
    static inline const QString key = "includedUploads"; // the member of a copy, and of tour.json
    static TourLineage in(const JsonObject &copy);       // empty when it doesn't say
    Json stored() const;

    bool includes(const TourState &state) const { return placeOf(state) >= 0; }
    qsizetype placeOf(const TourState &state) const;   // of the newest one that includes it or says the same, else -1
    bool includesUpload(const TourState &state) const; // only by its name: who puts something back repeats a content
    bool includesForm(const TourState &state) const;   // the same, and nothing speaks for another form of it
    bool isFull() const;                               // then older ones may be missing
    TourLineage with(const TourLineage &other) const;
    TourLineage under(const TourState &name) const; // which comes first

    // Some copies include less of a list: the web service didn't tell it to everybody, or an upload left it out.
    TourLineage of(const QString &list) const { return {lists.value(list, states)}; }
    void limit(const QString &list, const TourLineage &included);

    QList<TourState> states;               // newest first; that of a copy begins with its own
    QMap<QString, QList<TourState>> lists; // by key, where one includes less; nothing when it was left out
    QStringList filled = {};               // lists of an upload that hold something, whatever a guest is told of them
};

// The newest of the known states, oldest first, that a copy includes; where the web service has given that upload another
// form since, the first one that is known.
struct CommonState {
    qsizetype place = -1;    // none
    QList<TourState> beyond; // what else the copy includes
};
CommonState commonState(const QList<TourState> &known, const TourLineage &theirs);
