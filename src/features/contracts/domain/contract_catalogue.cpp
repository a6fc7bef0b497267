#include "features/contracts/domain/contract_catalogue.h"

#include "core/values/fields.h"

#include <QFile>

namespace {

template<class Record> QList<Record> recordsIn(const Json &value) {
    QList<Record> records;
    for (const Json &each : as::strictList(value)) records << Record::fromMap(each);
    return records;
}

QByteArray asset(const QString &name) {
    QFile file(":/contracts/" + name);
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

bool isEmpty(const ContractSubCategory &sub) { return sub.documents.isEmpty(); }

void leaveOutManual(ContractCategories &categories) {
    for (ContractCategory &category : categories) {
        for (ContractSubCategory &sub : category.subCategories)
            sub.documents.removeIf([](const ContractTemplate &each) { return each.manualOnly; });
        category.subCategories.removeIf(&isEmpty);
    }
    categories.removeIf([](const ContractCategory &category) { return category.subCategories.isEmpty(); });
}

QList<ContractSubCategory> joined(QList<ContractSubCategory> all, const QList<ContractSubCategory> &others) {
    for (const ContractSubCategory &other : others) {
        const auto same = std::ranges::find(all, other.name, &ContractSubCategory::name);
        if (same == all.end())
            all << other;
        else
            same->documents << other.documents;
    }
    return all;
}

} // namespace

ContractField ContractField::fromMap(const Json &map) {
    return {.key = map[u"key"].toString(),
            .label = map[u"label"].toString(),
            .type = as::name<FieldType>(map[u"type"]).value_or(FieldType::Text),
            .required = map[u"required"].toBool()};
}

JsonObject ContractField::toMap() const {
    return {{"key", key}, {"label", label}, {"type", nameOf(type)}, {"required", required}};
}

ContractTemplate ContractTemplate::fromMap(const Json &map) {
    return {.name = map[u"name"].toString(),
            .description = map[u"description"].toString(),
            .file = map[u"file"].toString(),
            .content = map[u"content"].toString(),
            .manualOnly = map[u"manualOnly"].toBool(),
            .fields = recordsIn<ContractField>(map[u"fields"])};
}

JsonObject ContractTemplate::toMap() const {
    Json::List list;
    for (const ContractField &field : fields) list << field.toMap();
    return {{"name", name},       {"description", description}, {"file", file},
            {"content", content}, {"manualOnly", manualOnly},   {"fields", list}};
}

ContractSubCategory ContractSubCategory::fromMap(const Json &map) {
    return {map[u"name"].toString(), recordsIn<ContractTemplate>(map[u"documents"])};
}

ContractCategory ContractCategory::fromMap(const Json &map) {
    return {map[u"name"].toString(), recordsIn<ContractSubCategory>(map[u"subCategories"])};
}

const ContractCategories &builtInContracts() {
    static const ContractCategories categories =
        recordsIn<ContractCategory>(Json::parse(asset("catalogue.json")).value_or(Json()));
    return categories;
}

ContractCategories offeredContracts(const ContractCategories &own, bool toManualEntry) {
    ContractCategories offered = builtInContracts();
    if (!toManualEntry) leaveOutManual(offered);
    for (ContractCategory category : own) {
        if (!toManualEntry) category.subCategories.removeIf(&isEmpty);
        const auto same = std::ranges::find(offered, category.name, &ContractCategory::name);
        if (same == offered.end())
            offered << category;
        else
            same->subCategories = joined(same->subCategories, category.subCategories);
    }
    return offered;
}

QString templateText(const QString &file) { return QString::fromUtf8(asset(file)); }
