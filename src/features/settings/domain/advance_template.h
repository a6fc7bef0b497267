#pragma once
// The form that is sent to a venue before a show: sections of fields, which the venue fills in.
#include "core/values/records.h"

struct AdvanceField {
    QString id; // the answers are kept under it
    QString label;
    QString type = "text"; // or "multiline", "time", "date"
    JsonObject others;

    static AdvanceField create(const QString &label, const QString &type);
    static AdvanceField fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const AdvanceField &) const = default;
};

struct AdvanceSection {
    QString id;
    QString title;
    qint64 columns = 1;
    QList<Shared<AdvanceField>> fields;
    std::optional<QString> iconName;
    JsonObject others;

    static AdvanceSection create(const QString &title);
    static AdvanceSection fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const AdvanceSection &) const = default;
};

struct AdvanceTemplate {
    QString id;
    QString name;
    QList<Shared<AdvanceSection>> sections;
    JsonObject others;

    QList<Shared<AdvanceField>> allFields() const;

    static AdvanceTemplate create(const QString &name, const QList<Shared<AdvanceSection>> &sections);
    static AdvanceTemplate defaultTemplate();
    static AdvanceTemplate fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const AdvanceTemplate &) const = default;
};
