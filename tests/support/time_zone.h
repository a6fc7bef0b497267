#pragma once
// The computer is in this zone for as long as the object lives, and may fly to others:
//     TimeZone zone("Europe/Berlin");
//     zone.change("America/New_York");
#include <QByteArray>

#include <ctime>

class TimeZone {
public:
    explicit TimeZone(const char *name) { change(name); }
    ~TimeZone() {
        before.isNull() ? qunsetenv("TZ") : qputenv("TZ", before);
        tzset();
    }
    TimeZone(const TimeZone &) = delete;
    TimeZone &operator=(const TimeZone &) = delete;
    void change(const char *name) const {
        qputenv("TZ", name);
        tzset();
    }

private:
    const QByteArray before = qgetenv("TZ");
};
