#include "local_service/ai_answers.h"
#include "local_service/places.h"

#include "core/values/json.h"

#include <QDate>
#include <QMap>
#include <QRegularExpression>
#include <QSet>

namespace local_service {

namespace {

struct Stop {
    QString venue, location;
    double score = 0;
    QDate confirmed;
};

class Planner {
public:
    explicit Planner(const QString &prompt) : prompt(prompt) {
        for (const auto &venue : Json::parse(valueAfter(prompt, "Venues to Visit: ")).value_or(Json()).list())
            stops << Stop{venue[u"name"].toString(), venue[u"location"].toString(), venue[u"score"].toReal(),
                          QDate::fromString(venue[u"confirmedDate"].toString().left(10), Qt::ISODate)};
        const QString given = QRegularExpression("specific dates: ([0-9, -]+)\\.").match(prompt).captured(1);
        for (const auto &date : given.split(", ", Qt::SkipEmptyParts))
            showDates.insert(QDate::fromString(date, Qt::ISODate));
        here = QRegularExpression("previous segment ended in \"(.+?)\"").match(prompt).captured(1);
        showsInARow = numberIn("ended with (\\d+) consecutive 'Show Day'", 0);
    }

    Json plan() {
        const QDate first = dateAfter("Segment Start Date: "), last = dateAfter("Segment End Date: ");
        const int offset = numberIn("Day numbers start at (\\d+)", 1);
        for (QDate date = first; date <= last; date = date.addDays(1)) addDay(date, offset + int(first.daysTo(date)));
        return JsonObject{{"rationale", "Short drives first, the strongest rooms at the weekends."},
                          {"itinerary", days}};
    }

private:
    QDate dateAfter(const QString &label) const { return QDate::fromString(valueAfter(prompt, label), Qt::ISODate); }
    int numberIn(const QString &pattern, int fallback) const {
        const auto match = QRegularExpression(pattern).match(prompt);
        return match.hasMatch() ? match.captured(1).toInt() : fallback;
    }

    void addDay(QDate date, int number) {
        if (const int booked = confirmedOn(date); booked >= 0) return addShow(date, number, booked);
        const int next = nextStop();
        if (next < 0) return addRest(date, number);
        const bool asked = !showDates.isEmpty();
        if (asked ? !showDates.contains(date) : mustRest()) return addRest(date, number);
        const bool elsewhere = !here.isEmpty() && stops[next].location != here;
        if (!asked && elsewhere && !travelled) return addTravel(date, number, stops[next].location);
        addShow(date, number, next);
    }

    bool mustRest() {
        const int most = std::max(1, numberIn("Max Consecutive Show Nights: (\\d+)", 4)),
                  rest = numberIn("Rest Days After Show: (\\d+)", 1);
        if (restLeft == 0 && showsInARow >= most) restLeft = std::max(1, rest);
        return restLeft > 0;
    }

    int confirmedOn(QDate date) const {
        for (int i = 0; i < stops.size(); ++i)
            if (stops[i].confirmed == date) return i;
        return -1;
    }

    // The nearest place that isn't promised to another day; of equally near ones the best room.
    int nextStop() const {
        const auto *from = placeIn(here);
        int best = -1;
        double least = 0;
        for (int i = 0; i < stops.size(); ++i) {
            if (stops[i].confirmed.isValid()) continue;
            const auto *place = placeIn(stops[i].location);
            const double effort = (from && place ? kilometresBetween(from->centre, place->centre) : 0) - stops[i].score;
            if (best >= 0 && effort >= least) continue;
            best = i;
            least = effort;
        }
        return best;
    }

    void add(QDate date, int number, const char *activity, const QString &venue, const QString &summary,
             bool confirmed = false) {
        days << JsonObject{{"day", number},         {"date", date.toString(Qt::ISODate)},
                           {"activity", activity},  {"venueName", venue},
                           {"locationName", here},  {"summary", summary},
                           {"confirmed", confirmed}};
    }
    void addShow(QDate date, int number, int stop) {
        const Stop show = stops.takeAt(stop);
        here = show.location;
        add(date, number, "Show Day", show.venue, "Show at " + show.venue, show.confirmed.isValid());
        ++showsInARow;
        restLeft = 0;
        travelled = false;
    }
    void addTravel(QDate date, int number, const QString &to) {
        here = to;
        add(date, number, "Travel Day", {}, "Travel to " + to.section(',', 0, 0) + tip());
        travelled = true;
        showsInARow = 0;
    }
    void addRest(QDate date, int number) {
        add(date, number, "Day Off", {}, "Rest day" + tip());
        restLeft = std::max(0, restLeft - 1);
        showsInARow = 0;
    }
    QString tip() const {
        return prompt.contains("useful local tip") && !here.isEmpty()
                   ? ". Try the covered market in " + here.section(',', 0, 0)
                   : QString();
    }

    QString prompt, here;
    QList<Stop> stops;
    QSet<QDate> showDates;
    Json::List days;
    int showsInARow = 0, restLeft = 0;
    bool travelled = false;
};

} // namespace

QString itineraryAnswer(const QString &prompt) { return fenced(Planner(prompt).plan()); }

} // namespace local_service
