#include "local_service/state.h"

#include <QDateTime>

namespace local_service {

namespace {

template<class List, class Test> auto *first(List &list, Test test) {
    const auto found = std::find_if(list.begin(), list.end(), test);
    return found == list.end() ? nullptr : &*found;
}

} // namespace

QString now() { return QDateTime::currentDateTimeUtc().toString(Qt::ISODateWithMs); }

Account *State::account(qint64 id) {
    return first(accounts, [id](const Account &account) { return account.id == id; });
}

Account *State::accountNamed(const QString &email) {
    return first(accounts, [&](const Account &a) { return a.email.compare(email, Qt::CaseInsensitive) == 0; });
}

Account &State::addAccount(Account account) {
    if (account.id == 0) {
        account.id = 1;
        for (const auto &other : accounts) account.id = std::max(account.id, other.id + 1);
    }
    return accounts.emplaceBack(std::move(account));
}

void State::removeAccount(qint64 id) {
    accounts.removeIf([id](const Account &account) { return account.id == id; });
    guests.removeIf([id](const GuestAccess &access) { return access.owner == id || access.guest == id; });
    tours.removeIf([id](const StoredTour &tour) { return tour.owner == id; });
}

StoredTour *State::tour(const QString &id) {
    return first(tours, [&](const StoredTour &tour) { return tour.id == id; });
}

StoredTour &State::addTour(qint64 owner, JsonObject document) {
    document.set("ownerId", QString::number(owner));
    const QString id = document[u"id"].toString();
    return tours.emplaceBack(StoredTour{id, owner, std::move(document)});
}

GuestAccess *State::access(qint64 owner, qint64 guest) {
    return first(guests, [=](const GuestAccess &access) { return access.owner == owner && access.guest == guest; });
}

QList<GuestAccess> State::accessOf(qint64 guest) const {
    QList<GuestAccess> all = guests;
    all.removeIf([guest](const GuestAccess &access) { return access.guest != guest; });
    return all;
}

bool State::mayRead(qint64 account, const StoredTour &tour) {
    if (tour.owner == account) return true;
    const auto *given = access(tour.owner, account);
    return given && given->tours.contains(tour.id);
}

bool State::mayChange(qint64 account, const StoredTour &tour) {
    if (tour.owner == account) return true;
    const auto *given = access(tour.owner, account);
    if (!given || !given->tours.contains(tour.id)) return false;
    return !given->rights[u"is_read_only"].toBool() && !given->tourRights[tour.id][u"is_read_only"].toBool();
}

bool State::mayCreateTours(qint64 account, qint64 owner) {
    if (owner == account) return true;
    const auto *given = access(owner, account);
    return given && given->rights[u"allow_tour_creation"].toBool();
}

bool State::submitAdvance(const QString &tourId, const QString &advanceToken, const JsonObject &answers) {
    auto *stored = tour(tourId);
    if (!stored || advanceToken.isEmpty()) return false;
    const QString key = stored->document.contains(u"saved_venues") ? "saved_venues" : "savedVenues";
    auto venues = stored->document[key].list();
    for (auto &venue : venues) {
        JsonObject schedule = venue[u"confirmedSchedule"].map();
        if (schedule[u"advanceToken"].toString() != advanceToken) continue;
        schedule.set("status", "venue_submitted");
        schedule.set("venueSubmission", answers);
        JsonObject changed = venue.map();
        changed.set("confirmedSchedule", schedule);
        venue = changed;
        stored->document.set(key, venues);
        return true;
    }
    return false;
}

} // namespace local_service
