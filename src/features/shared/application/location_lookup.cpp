#include "features/shared/application/location_lookup.h"

LocationLookup::LocationLookup(Search search, std::shared_ptr<Clock> clock, LookupPace pace, QObject *parent)
    : QObject(parent), search(std::move(search)), clock(std::move(clock)), pace(pace) {}

Task<> LocationLookup::textChanged(QString text) {
    const int change = ++changes;
    if (text != chosen) chosen.clear();
    co_await clock->delay(pace.pause);
    if (change != changes) co_return;
    if (isTooShort(text) || text == chosen)
        show({});
    else
        co_await lookUp(text);
}

Task<QStringList> LocationLookup::lookUp(QString text) {
    const int change = ++changes;
    show({.loading = true});
    Result found;
    try {
        found.places = co_await search(text);
    } catch (const std::exception &) {
        found.error = "Could not fetch locations.";
    }
    if (change == changes) show(found, text);
    co_return found.places;
}

void LocationLookup::choose(const QString &place) {
    chosen = place;
    close();
}

void LocationLookup::close() {
    ++changes;
    show({});
}

void LocationLookup::show(Result result, const QString &text) {
    answered = text;
    if (result == shown) return;
    shown = std::move(result);
    Q_EMIT resultChanged();
}

#include "moc_location_lookup.cpp"
