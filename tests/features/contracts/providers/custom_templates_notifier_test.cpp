#include "features/contracts/providers/custom_templates_notifier.h"

#include "core/platform/atomic_file.h"
#include "support/scope_fixture.h"

#include <QDir>
#include <QFile>

namespace {

class CustomTemplatesNotifierTest : public ScopeFixture {
protected:
    void SetUp() override {
        signIn(local_service::ownerEmail);
        userId = scope.read(signedInUserIdProvider);
        ASSERT_FALSE(userId.isEmpty());
    }
    void put(const QString &list, const QString &user, const QString &text) {
        (void)scope.read(preferencesProvider)->set(list + user, text);
    }
    QString fileOf(const QString &list, const QString &user) {
        return scope.read(foldersProvider).documents + "/velquarin_contracts/" + list + user + ".json";
    }
    QString stored(const QString &list) { return scope.read(preferencesProvider)->value(list + userId).toString(); }
    QString written(const QString &list) {
        QFile file(fileOf(list, userId));
        return file.open(QIODevice::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
    }
    // "Riders: Menu, Drinks"
    QString shown() {
        scope.invalidate(customTemplatesProvider);
        EXPECT_TRUE(runUntil([this] { return scope.read(customTemplatesProvider).hasValue(); }));
        const CustomTemplates templates = scope.read(customTemplatesProvider).value();
        QStringList told;
        for (const auto &category : templates.categories) {
            QStringList names;
            for (const ContractGroup &group : groupsIn(templates, category->name))
                for (const auto &contract : group.contracts) names << contract->name;
            told << category->name + ": " + names.join(", ");
        }
        return told.join("; ");
    }
    QString userId;
    const QString contracts = "custom_contracts_", categories = "custom_categories_";
    const QString menu = R"([{"id":"1","name":"Menu","category":"Food","parentCategory":"Riders","content":"[FEE]"}])";
    const QString riders = R"([{"name":"Riders","subCategories":["Food"]}])";
};

TEST_F(CustomTemplatesNotifierTest, WhatIsChangedIsKeptTwice) {
    EXPECT_EQ(shown(), "");
    EXPECT_EQ(stored(contracts), "") << "nothing is written for who has none";
    CustomTemplatesNotifier &templates = scope.notifier(customTemplatesProvider);
    const auto first = templates.edit([](auto latest) {
        return withContractTemplate(latest, {.id = "1", .name = "Menu", .parentCategory = "Riders"});
    });
    const auto second = templates.edit([](auto latest) { return withCategory(latest, "Riders", "Food"); });
    resultOf(first);
    resultOf(second);
    EXPECT_EQ(shown(), "Food: Menu");
    EXPECT_EQ(written(contracts), stored(contracts));
    EXPECT_EQ(written(categories), stored(categories));
}

TEST_F(CustomTemplatesNotifierTest, WhatTheDiskRefusedIsStoredAtTheNextTry) {
    EXPECT_EQ(shown(), "");
    CustomTemplatesNotifier &templates = scope.notifier(customTemplatesProvider);
    const auto save = [&templates] {
        return templates.edit([](auto latest) {
            return withContractTemplate(latest, {.id = "1", .name = "Menu", .parentCategory = "Riders"});
        });
    };
    machine.preferences->failure = "the disk is full";
    EXPECT_ANY_THROW(resultOf(save()));
    EXPECT_ANY_THROW(resultOf(save())) << "it still isn't stored";
    machine.preferences->failure.clear();
    resultOf(save());
    EXPECT_EQ(machine.preferences->stored[contracts + userId].toString(), stored(contracts));
    EXPECT_EQ(shown(), "Riders: Menu");
}

TEST_F(CustomTemplatesNotifierTest, LostOrDamagedPreferencesGiveWayToTheFiles) {
    for (const char *preference : {"", "[]", "{", "{}"}) {
        put(contracts, userId, preference);
        put(categories, userId, preference);
        writeFileAtomically(fileOf(contracts, userId), ' ' + menu.toUtf8());
        writeFileAtomically(fileOf(categories, userId), ' ' + riders.toUtf8());
        EXPECT_EQ(shown(), "Riders: Menu") << preference;
        EXPECT_TRUE(runUntil([this] { return stored(contracts) == menu; })) << preference;
        EXPECT_TRUE(runUntil([this] { return written(contracts) == menu && written(categories) == riders; }));
    }
    const QDir folder(QFileInfo(fileOf(contracts, userId)).path());
    EXPECT_EQ(folder.entryList({"*.preference.damaged-*"}).size(), 4) << "two damaged texts of both lists";
}

TEST_F(CustomTemplatesNotifierTest, WhatCantBeReadStaysAsItIs) {
    put(contracts, userId,
        R"([{"id":"1","name":7},{"id":"2","name":"Menu","isDraft":"false"},{"id":"3","isDraft":"true"}])");
    EXPECT_EQ(shown(), "Custom Contracts: Menu");
    EXPECT_TRUE(runUntil([this] { return stored(contracts).contains("Custom Contracts"); }));
    EXPECT_TRUE(stored(contracts).startsWith(R"([{"id":"1","name":7},)"));
    EXPECT_FALSE(stored(contracts).contains("isDraft"));
}

TEST_F(CustomTemplatesNotifierTest, OnlyWhoNeverHadAnyBeginsWithOlderOnes) {
    put(contracts, "default", menu);
    (void)scope.read(preferencesProvider)->set("custom_contracts_folder_" + userId, " Mine ");
    (void)scope.read(preferencesProvider)->set("custom_subcategories_" + userId, QStringList{"Light"});
    EXPECT_EQ(shown(), "Mine: ; Riders: Menu");
    resultOf(scope.notifier(customTemplatesProvider).edit([](auto latest) {
        return withoutCategory(withoutCategory(latest, "Riders"), "Mine");
    }));
    EXPECT_EQ(shown(), "") << "what was deleted doesn't come back";
    EXPECT_EQ(scope.read(preferencesProvider)->value("custom_contracts_default").toString(), menu);
}

TEST_F(CustomTemplatesNotifierTest, EachUserSeesHisOwn) {
    put(contracts, userId, menu);
    EXPECT_EQ(shown(), "Riders: Menu");
    signIn(local_service::secondOwnerEmail);
    EXPECT_EQ(shown(), "");
}

} // namespace
