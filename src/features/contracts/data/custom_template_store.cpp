#include "features/contracts/data/custom_template_store.h"

#include "core/async/on_worker.h"
#include "core/platform/atomic_file.h"
#include "core/platform/json_file.h"

namespace {

const QString contractList = "custom_contracts_", categoryList = "custom_categories_", nobody = "default";

struct Backup {
    Json::List elements;
    bool isThere = false;
};

Backup readBackup(const QString &path) {
    const JsonFile file = JsonFile::read(path);
    if (file.state == JsonFile::Damaged || (file.state == JsonFile::Fine && !file.content.isList())) setAside(path);
    return {file.content.list(), file.state != JsonFile::Missing};
}

void keepAside(const QString &path, const QString &text) {
    try {
        writeFileAtomically(path, text.toUtf8());
        setAside(path);
    } catch (const FileError &error) {
        debugPrint("[Contracts] Error keeping a damaged list: " + QString::fromUtf8(error.what()));
    }
}

// Older versions stored contracts before they were finished. Nobody ever saw those.
Json::List withoutDrafts(const Json::List &contracts) {
    Json::List finished;
    for (const Json &each : contracts) {
        if (each[u"isDraft"].toString() == "true") continue;
        JsonObject contract = each.map();
        finished << (contract.remove(u"isDraft") ? Json(contract) : each);
    }
    return finished;
}

} // namespace

QString CustomTemplateStore::fileOf(const QString &list, const QString &userId) const {
    return folder + '/' + list + userId + ".json";
}

Task<CustomTemplates> CustomTemplateStore::load(QString userId) {
    const auto self = shared_from_this();
    const Stored contracts = co_await readOrInherit(contractList, userId),
                 categories = co_await readOrInherit(categoryList, userId);
    CustomTemplates templates{
        .contracts = Records<CustomContract>::read(withoutDrafts(contracts.elements), "custom contract"),
        .categories = Records<CustomContractCategory>::read(categories.elements, "category of contracts")};
    if (!categories.isKnown && templates.categories.isEmpty()) templates.categories = folderOfOlderVersions(userId);
    templates = withAllCategories(std::move(templates));
    if (!isStored(contractList + userId, templates.contracts.write()) ||
        !isStored(categoryList + userId, templates.categories.write()))
        (void)save(userId, templates);
    co_return templates;
}

bool CustomTemplateStore::isStored(const QString &key, const Json &elements) const {
    const QString text = preferences->value(key).toString();
    return text.isEmpty() ? elements.list().isEmpty() : text.toUtf8() == elements.toUtf8();
}

Task<CustomTemplateStore::Stored> CustomTemplateStore::readOrInherit(QString list, QString userId) {
    const Stored own = co_await read(list, userId);
    if (own.isKnown || userId == nobody) co_return own;
    co_return {.elements = (co_await read(list, nobody)).elements};
}

Task<CustomTemplateStore::Stored> CustomTemplateStore::read(QString list, QString userId) {
    const QString key = list + userId, path = fileOf(list, userId), text = preferences->value(key).toString();
    const auto found = text.isEmpty() ? std::nullopt : Json::parse(text);
    if (found && !found->list().isEmpty()) co_return {found->list(), true};
    const bool isDamaged = !text.isEmpty() && !(found && found->isList());
    const Backup backup = co_await onWorker([=] {
        const Backup backup = readBackup(path);
        if (isDamaged) keepAside(path + ".preference", text);
        return backup;
    });
    co_return {backup.elements, backup.isThere || preferences->contains(key)};
}

// The category of those templates that older versions stored: they had one folder for all.
Records<CustomContractCategory> CustomTemplateStore::folderOfOlderVersions(const QString &userId) const {
    const QString name = preferences->value("custom_contracts_folder_" + userId).toString().trimmed();
    const QStringList subCategories = preferences->texts("custom_subcategories_" + userId);
    if (name.isEmpty() && subCategories.isEmpty()) return {};
    return {shared(
        CustomContractCategory{.name = name.isEmpty() ? "Custom Contracts" : name, .subCategories = subCategories})};
}

Task<> CustomTemplateStore::save(QString userId, CustomTemplates templates) {
    const auto self = shared_from_this();
    const auto contracts = write(contractList, userId, templates.contracts.write());
    co_await write(categoryList, userId, templates.categories.write());
    co_await contracts;
}

Task<> CustomTemplateStore::write(QString list, QString userId, Json elements) {
    const auto self = shared_from_this();
    const QByteArray text = elements.toUtf8();
    const QString path = fileOf(list, userId);
    const auto kept = preferences->set(list + userId, QString::fromUtf8(text));
    try {
        co_await files.run(path, [=] { return onWorker([=] { writeFileAtomically(path, text); }); });
    } catch (const std::exception &error) {
        debugPrint("[Contracts] Error saving the file backup: " + QString::fromUtf8(error.what()));
    }
    co_await kept;
}
