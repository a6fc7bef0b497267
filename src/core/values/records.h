#pragma once
// A list of records as a stored file holds it. An element that cannot be read is kept as it came and written back at
// its place, out of the way of everyone who works with the list: positions count the records alone, and assigning,
// filtering or clearing them leaves the rest untouched. Only assigning other Records replaces both.
#include "core/log/debug_print.h"
#include "core/values/content_ids.h"

#include <memory>
#include <mutex>
#include <typeinfo>

// A published record: to change it, copy it, change the copy and publish that with shared(copy).
template<class T> using Shared = std::shared_ptr<const T>;

// It is written once, and whoever reads what was written gets the same record again. So what a tour of thousands of
// venues goes through costs as much as its few changes. The map lies beside the record, in its pointer's deleter.
template<class T> class WrittenRecord {
public:
    WrittenRecord() = default;
    WrittenRecord(const WrittenRecord &) {} // is made before anything is written
    void operator()(const T *record) {
        map = {}; // it knows the pointer
        delete record;
    }

private:
    template<class R> friend JsonObject mapOf(const Shared<R> &record);
    std::once_flag once;
    JsonObject map;
};

template<class T> Shared<T> shared(T record) { return Shared<T>(new const T(std::move(record)), WrittenRecord<T>()); }

template<class T> JsonObject mapOf(const Shared<T> &record) {
    auto *written = std::get_deleter<WrittenRecord<T>>(record);
    if (!written) return record->toMap();
    std::call_once(written->once, [&] {
        written->map = record->toMap();
        written->map.setSource({record, &typeid(T)});
    });
    return written->map;
}

template<class T> Shared<T> recordOf(const Json &map) {
    const JsonObject::Source *source = map.map().source();
    const auto written = source && *source->type == typeid(T) ? source->record.lock() : nullptr;
    return written ? std::static_pointer_cast<const T>(written) : shared(T::fromMap(map));
}

// As records of that type are read from them: in each that is new with an id, it may not be missing.
template<class T> Json::List elementsFor(const Json::List &elements) {
    if constexpr (requires(T record) { record.id = QString(); }) {
        static const bool isNewWithId = !QString(T().id).isEmpty();
        if (isNewWithId) return withIds(elements);
    }
    return elements;
}

struct UnreadElement {
    qsizetype place; // in the stored list
    Json raw;
    bool operator==(const UnreadElement &) const = default;
};

template<class T> class Records : public QList<Shared<T>> {
    using List = QList<Shared<T>>;

public:
    QList<UnreadElement> unread;

    Records() = default;
    Records(List records) : List(std::move(records)) {}
    Records(std::initializer_list<Shared<T>> records) : List(records) {}
    using List::operator=;
    bool operator==(const Records &) const = default; // the same records, not equal ones

    // what: how the log calls an element, as in "saved venue".
    static Records read(const Json::List &stored, const char *what) {
        const Json::List elements = elementsFor<T>(stored);
        Records records;
        records.reserve(elements.size());
        for (qsizetype place = 0; place < elements.size(); ++place) {
            try {
                records.append(recordOf<T>(elements[place]));
            } catch (const ReadError &error) {
                debugPrint(
                    QStringLiteral("Error parsing %1: %2").arg(QLatin1String(what), QString::fromUtf8(error.what())));
                records.unread.append({place, elements[place]});
            }
        }
        return records;
    }

    Json::List write() const {
        Json::List elements;
        elements.reserve(this->size() + unread.size());
        auto kept = unread.begin();
        for (const auto &record : *this) {
            for (; kept != unread.end() && kept->place <= elements.size(); ++kept) elements.append(kept->raw);
            elements.append(mapOf(record));
        }
        for (; kept != unread.end(); ++kept) elements.append(kept->raw);
        return elements;
    }
};
