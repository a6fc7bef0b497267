#include "features/contracts/domain/contract_catalogue.h"

#include "features/contracts/domain/contract_text.h"

#include <gtest/gtest.h>

namespace {

QStringList namesOf(const ContractCategories &categories) {
    QStringList names;
    for (const ContractCategory &category : categories) names << category.name;
    return names;
}

template<class F> void forEachDocument(F f) {
    for (const ContractCategory &category : builtInContracts())
        for (const ContractSubCategory &sub : category.subCategories)
            for (const ContractTemplate &document : sub.documents) f(document);
}

TEST(ContractCatalogue, EachDocumentHasAFormAndATextOfItsOwn) {
    int documents = 0, fields = 0;
    QSet<QString> files;
    forEachDocument([&](const ContractTemplate &document) {
        ++documents;
        fields += int(document.fields.size());
        files << document.file;
        EXPECT_TRUE(document.file.endsWith(".txt") && !document.description.isEmpty()) << document.name;
        QSet<QString> keys, labels;
        for (const ContractField &field : document.fields) {
            keys << field.key;
            labels << field.label;
            EXPECT_TRUE(QRegularExpression("^[A-Z0-9_]+$").match(field.key).hasMatch()) << field.key;
            EXPECT_FALSE(field.label.isEmpty() || field.label.contains('_')) << field.key;
        }
        EXPECT_EQ(keys.size(), document.fields.size()) << document.name;
        EXPECT_EQ(labels.size(), document.fields.size()) << document.name;
    });
    EXPECT_EQ(builtInContracts().size(), 8);
    EXPECT_EQ(documents, 38);
    EXPECT_EQ(files.size(), 38);
    EXPECT_EQ(fields, 398);
}

// A field that the text doesn't mention would be asked for in vain; a placeholder without a field would never be filled.
TEST(ContractCatalogue, FormsAndTextsBelongTogether) {
    forEachDocument([](const ContractTemplate &document) {
        const QString text = templateText(document.file);
        QStringList keys, placeholders = placeholdersIn(text);
        for (const ContractField &field : document.fields) keys << '[' + field.key + ']';
        keys.sort();
        placeholders.sort();
        EXPECT_EQ(placeholders, keys) << document.file;
        EXPECT_FALSE(text.contains("rely on it")) << document.file << ": the client reads it below the signatures";
    });
}

TEST(ContractCatalogue, OthersAreOfferedWhatConcernsThem) {
    const ContractCategories own{{"Riders", {{"Food", {{.name = "Vegan"}}}, {"Empty", {}}}}, {"Later", {}}};
    EXPECT_EQ(offeredContracts(own, true), builtInContracts() + own);

    const ContractCategories offered = offeredContracts(own, false);
    EXPECT_EQ(namesOf(offered), QStringList({"Performance & Venue Agreements", "Financial & Commercial Agreements",
                                             "Legal, Risk & Overarching Frameworks", "Riders", "Later"}));
    ASSERT_EQ(offered[1].subCategories.size(), 1);
    ASSERT_EQ(offered[1].subCategories[0].documents.size(), 1);
    EXPECT_EQ(offered[1].subCategories[0].documents[0].name, "Accounting / Settlement Agreement");
    ASSERT_EQ(offered[2].subCategories.size(), 1);
    EXPECT_EQ(offered[2].subCategories[0].documents[0].name, "Health & Safety Agreements");
    EXPECT_EQ(offered[3].subCategories.size(), 1);

    const ContractCategories alike{
        {"Intellectual Property & Rights", {{"Intellectual Property Licenses", {{.name = "Mine"}}}, {"Other", {}}}}};
    const ContractCategory joined = offeredContracts(alike, true)[5];
    ASSERT_EQ(joined.subCategories.size(), 2);
    EXPECT_EQ(joined.subCategories[0].documents.last().name, "Mine");
}

} // namespace
