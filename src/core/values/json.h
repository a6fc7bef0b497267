#pragma once
// A JSON value that keeps what a stored file says: the order of members, 3 apart from 3.0, whole 64-bit numbers.
// Copies share their content until one of them is changed.
#include <QByteArrayView>
#include <QList>
#include <QSharedDataPointer>
#include <QString>

#include <concepts>
#include <memory>
#include <optional>
#include <stdexcept>
#include <variant>

class Json;

class JsonObject {
public:
    struct Member;
    JsonObject();
    JsonObject(std::initializer_list<Member> members);
    static JsonObject ofDistinct(QList<Member> members); // no key occurs twice
    JsonObject(const JsonObject &);
    JsonObject(JsonObject &&) noexcept;
    JsonObject &operator=(const JsonObject &);
    JsonObject &operator=(JsonObject &&) noexcept;
    ~JsonObject();

    qsizetype size() const;
    bool isEmpty() const { return size() == 0; }
    bool contains(QStringView key) const { return find(key) != nullptr; }
    const Json *find(QStringView key) const;         // nullptr when absent, also tells absent from null
    const Json &operator[](QStringView key) const &; // null when absent
    Json operator[](QStringView key) &&;             // what is taken out of a temporary outlives it
    void set(const QString &key, Json value);        // a known key keeps its place
    bool remove(QStringView key);
    const Member *begin() const;
    const Member *end() const;
    bool operator==(const JsonObject &other) const; // whatever the order of members

    // The record that was written as this map, until the map changes: see records.h.
    struct Source {
        std::weak_ptr<const void> record;
        const std::type_info *type = nullptr;
    };
    void setSource(Source source);
    const Source *source() const; // nullptr when there is none

private:
    struct Data;
    QSharedDataPointer<Data> d;
};

class Json {
public:
    enum class Kind { Null, Bool, Integer, Real, Text, List, Map };
    using List = QList<Json>;

    Json() = default;
    Json(std::nullptr_t) {}
    template<std::same_as<bool> T> Json(T value) : value(value) {}
    template<std::integral T>
        requires(!std::same_as<T, bool>)
    Json(T value) : value(qint64(value)) {}
    template<std::floating_point T> Json(T value) : value(double(value)) {}
    Json(QString text) : value(std::move(text)) {}
    Json(const char *text) : value(QString::fromUtf8(text)) {}
    Json(List list) : value(std::move(list)) {}
    Json(const QStringList &texts) : Json(List(texts.begin(), texts.end())) {}
    Json(JsonObject map) : value(std::move(map)) {}
    template<class T> Json(const std::optional<T> &optional) {
        if (optional) *this = Json(*optional);
    }
    Json(const void *) = delete;

    Kind kind() const { return Kind(value.index()); }
    bool isNull() const { return kind() == Kind::Null; }
    bool isBool() const { return kind() == Kind::Bool; }
    bool isInteger() const { return kind() == Kind::Integer; }
    bool isNumber() const { return kind() == Kind::Integer || kind() == Kind::Real; }
    bool isText() const { return kind() == Kind::Text; }
    bool isList() const { return kind() == Kind::List; }
    bool isMap() const { return kind() == Kind::Map; }

    // The value when it is of that kind, else the fallback. A real number is no integer, an integer is a real number.
    bool toBool(bool fallback = false) const;
    qint64 toInteger(qint64 fallback = 0) const;
    double toReal(double fallback = 0) const;
    QString toString(const QString &fallback = {}) const;
    QStringView letters() const &;   // of a text, without a copy; empty when this is none
    const List &list() const &;      // empty when this is no list
    const JsonObject &map() const &; // empty when this is no map
    const Json &operator[](QStringView key) const & { return map()[key]; }
    QStringView letters() && = delete;
    List list() && { return std::as_const(*this).list(); }
    JsonObject map() && { return std::as_const(*this).map(); }
    Json operator[](QStringView key) && { return std::as_const(*this)[key]; }

    // Any value as people read it: 12, 3.0, true, null, [a, b], {key: value}. A text is itself.
    QString text() const;

    static std::optional<Json> parse(QByteArrayView utf8, QString *error = nullptr);
    static std::optional<Json> parse(const QByteArray &utf8, QString *error = nullptr) {
        return parse(QByteArrayView(utf8), error);
    }
    static std::optional<Json> parse(const char *utf8, QString *error = nullptr) {
        return parse(QByteArrayView(utf8), error);
    }
    static std::optional<Json> parse(const QString &text, QString *error = nullptr) {
        return parse(QByteArrayView(text.toUtf8()), error);
    }
    QByteArray toUtf8() const; // compact

    bool operator==(const Json &other) const = default;

private:
    std::variant<std::monostate, bool, qint64, double, QString, List, JsonObject> value;
};

struct JsonObject::Member {
    QString key;
    Json value;
    bool operator==(const Member &) const = default;
};

// The texts of a map lie all over the memory: asked for together, they are there by the time they are read.
void fetchTexts(const JsonObject &map);

// What a strict reader throws when a stored value is not what it has to be.
struct ReadError : std::runtime_error {
    explicit ReadError(const QString &what) : std::runtime_error(what.toStdString()) {}
};

// 3.0, 0.000001, 1e-7, 1e+21: the shortest text that reads back as the same number, never looking like a whole one.
QString realText(double number);
