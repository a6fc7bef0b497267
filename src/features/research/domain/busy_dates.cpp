#include "features/research/domain/busy_dates.h"

#include "core/values/date_time.h"
#include "core/values/html_document.h"
#include "core/values/json.h"
#include "features/research/domain/page_text.h"

namespace {

void add(QList<QDate> &dates, const QString &text) {
    const QDate date = writtenDay(text);
    if (date.isValid() && !dates.contains(date)) dates << date;
}

QList<Json> structuredData(const HtmlDocument &page) {
    QList<Json> found;
    for (const HtmlElement &script : page.select("script[type=\"application/ld+json\"]"))
        if (const auto data = Json::parse(script.text())) found << *data;
    return found;
}

bool isEvent(const Json &object) {
    const Json &type = object[u"@type"];
    const auto namesOne = [](const Json &name) { return name.toString().contains("Event"); };
    return type.isList() ? std::ranges::any_of(type.list(), namesOne) : namesOne(type);
}

void addEventsAnywhere(QList<QDate> &dates, QList<Json> data) {
    while (!data.isEmpty()) {
        const Json next = data.takeLast();
        if (next.isList()) data << next.list();
        if (!next.isMap()) continue;
        if (isEvent(next)) add(dates, next[u"startDate"].toString());
        for (const auto &member : next.map())
            if (member.value.isList() || member.value.isMap()) data << member.value;
    }
}

void addListItems(QList<QDate> &dates, const HtmlDocument &page) {
    for (const HtmlElement &item : page.select("li.event-listings-element")) {
        HtmlElement heading = item.previous();
        while (heading && !heading.attribute("class").split(' ').contains("date-element")) heading = heading.previous();
        QList<QDate> own;
        add(own, item.first("time[datetime]").attribute("datetime"));
        add(dates, own.isEmpty() ? heading.first("time").attribute("datetime") : own.first().toString(Qt::ISODate));
    }
}

// The page's own data stands in a script.
Json embeddedData(const QString &html) {
    static const QRegularExpression data =
        pagePattern("window\\.__data\\s*=\\s*(\\{.*?\\});", QRegularExpression::DotMatchesEverythingOption);
    const auto match = data.match(html);
    return match.hasMatch() ? Json::parse(match.captured(1)).value_or(Json()) : Json();
}

} // namespace

QDate writtenDay(const QString &text) {
    static const QRegularExpression day("^(\\d{4})-?(\\d{2})-?(\\d{2})");
    const auto match = day.match(text);
    if (!match.hasMatch() || !DateTime::parse(text)) return {};
    return {match.captured(1).toInt(), match.captured(2).toInt(), match.captured(3).toInt()};
}

QList<QDate> busyDatesOnSongkick(const QString &html) {
    const HtmlDocument page(html);
    QList<QDate> dates;
    addEventsAnywhere(dates, structuredData(page));
    if (dates.isEmpty()) addListItems(dates, page);
    if (dates.isEmpty())
        for (const HtmlElement &time : page.first(".event-listings").select("time[datetime]"))
            add(dates, time.attribute("datetime"));
    std::ranges::sort(dates);
    return dates;
}

QList<QDate> busyDatesOnBandsintown(const QString &html) {
    QList<QDate> dates;
    for (const Json &data : structuredData(HtmlDocument(html)))
        for (const Json &entry : data.isList() ? data.list() : Json::List{data})
            if (entry[u"@type"].toString() == "MusicEvent") add(dates, entry[u"startDate"].toString());
    if (!dates.isEmpty()) return dates;
    const Json data = embeddedData(html);
    const Json &events = data[u"events"].isNull() ? data[u"upcomingEvents"] : data[u"events"];
    for (const Json &event : events.list())
        add(dates, (event[u"startsAt"].isNull() ? event[u"datetime"] : event[u"startsAt"]).toString());
    return dates;
}

QList<QDate> candidateDates(QDate first, QDate last, QList<QDate> chosen) {
    if (chosen.isEmpty())
        for (QDate day = first; day.isValid() && day <= last; day = day.addDays(1)) chosen << day;
    std::ranges::sort(chosen);
    return chosen;
}

QList<QDate> freeDates(const QList<QDate> &candidates, const QList<QDate> &busy) {
    QList<QDate> free;
    for (const QDate day : candidates)
        if (!busy.contains(day)) free << day;
    return free;
}
