#pragma once
// The lists of a show as its sheets show and edit them: rows of texts, one for each column.
//
//     ShowLists::guests.write(show, row, typed); // only the cells that differ; what else the record holds stays
//
// A row is found by the id of its record. Riders and ticket outlets have none: their lines are found by their text.
#include "features/shows/domain/prepared_show.h"

struct SheetRow {
    QString id;
    QStringList cells;
    int twin = 0; // counts the equal lines above one without an id
    bool operator==(const SheetRow &) const = default;
};

class SheetList {
public:
    virtual ~SheetList() = default;
    virtual QList<SheetRow> rows(const ShowSchedule &show) const = 0;
    virtual bool areSame(const SheetRow &row, const SheetRow &other) const = 0;
    virtual void write(ShowSchedule &show, const SheetRow &row, const QStringList &cells) const = 0; // maybe a new one
    virtual void remove(ShowSchedule &show, const SheetRow &row) const = 0;
    virtual void move(ShowSchedule &show, const SheetRow &row, const SheetRow &target) const = 0; // to its place
    virtual ShowEdit restoring(const ShowSchedule &show, const SheetRow &row) const = 0;          // once it was removed
};

namespace ShowLists {
extern const SheetList &guests;           // name, companions, notes
extern const SheetList &crew;             // name, role, call time, notes
extern const SheetList &press;            // name, outlet, kind, notes
extern const SheetList &merchandise;      // name, price, stock, notes
extern const SheetList &technicalRider;   // a line
extern const SheetList &hospitalityRider; // a line
extern const SheetList &songs;            // title, duration, notes
extern const SheetList &channels;         // number, instrument, artist, microphone, notes
extern const SheetList &ticketOutlets;    // provider, address
} // namespace ShowLists
