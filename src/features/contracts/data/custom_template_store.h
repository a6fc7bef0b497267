#pragma once
// Keeps each user's own contract templates in the preferences, and once more in files among his documents, from which
// they come back when the preferences were lost.
#include "core/async/serial_queue.h"
#include "core/platform/key_value_store.h"
#include "features/contracts/domain/custom_templates.h"

class CustomTemplateStore : public std::enable_shared_from_this<CustomTemplateStore> {
public:
    CustomTemplateStore(std::shared_ptr<KeyValueStore> preferences, QString folder)
        : preferences(std::move(preferences)), folder(std::move(folder)) {}

    // Who never had any begins with those that were made before anybody signed in. Never fails: what can't be read is
    // kept aside.
    Task<CustomTemplates> load(QString userId);
    Task<> save(QString userId,
                CustomTemplates templates); // fails with FileError when the preferences can't be written

private:
    struct Stored {
        Json::List elements;
        bool isKnown = false; // the user has had a list, if only an empty one
    };
    Task<Stored> read(QString list, QString userId);
    Task<Stored> readOrInherit(QString list, QString userId);
    Task<> write(QString list, QString userId, Json elements);
    bool isStored(const QString &key, const Json &elements) const;
    QString fileOf(const QString &list, const QString &userId) const;
    Records<CustomContractCategory> folderOfOlderVersions(const QString &userId) const;

    const std::shared_ptr<KeyValueStore> preferences;
    const QString folder;
    SerialQueue files; // by their paths
};
