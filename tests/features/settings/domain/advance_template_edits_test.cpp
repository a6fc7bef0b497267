#include "features/settings/domain/advance_template_edits.h"

#include <gtest/gtest.h>

namespace {

QStringList idsIn(const AdvanceTemplate &form) {
    QStringList ids;
    for (const auto &section : form.sections) {
        ids << section->id;
        for (const auto &field : section->fields) ids << field->id;
    }
    return ids;
}

} // namespace

TEST(AdvanceTemplateEdits, WhatHasNoIdGetsOneAndCopiesKeepThose) {
    const AdvanceTemplate old{
        "", "Club", {shared(AdvanceSection{"", "Stage", 1, {shared(AdvanceField{"", "Power"})}})}};
    EXPECT_FALSE(hasAllIds({shared(old)}));
    const AdvanceTemplate form = withIds(old), copy = duplicateOf(form);
    EXPECT_TRUE(hasAllIds({shared(form)}));
    EXPECT_EQ(withIds(form).toMap(), form.toMap());
    EXPECT_NE(copy.id, form.id);
    EXPECT_EQ(copy.name, "Club (Copy)");
    EXPECT_EQ(idsIn(copy), idsIn(form)) << "the answers to one serve the other";
}

TEST(AdvanceTemplateEdits, WhatIsTakenOutComesBackToItsPlace) {
    const AdvanceTemplate form = newAdvanceTemplate();
    const AdvanceSection contacts = *form.sections[0];
    const AdvanceField phone = *contacts.fields[1];
    const AdvanceTemplate without = withoutField(form, contacts.id, phone.id);
    EXPECT_EQ(without.sections[0]->fields.size(), 3);
    EXPECT_EQ(withField(without, contacts.id, phone, 1).toMap(), form.toMap());
    EXPECT_EQ(withSection(withoutSection(form, contacts.id), contacts, 0).toMap(), form.toMap());
    AdvanceSection renamed = contacts;
    renamed.title = "People";
    EXPECT_EQ(withSection(form, renamed).sections.size(), 2);
}

TEST(AdvanceTemplateEdits, ATemplateNeedsANameAndAField) {
    AdvanceTemplate form = newAdvanceTemplate();
    EXPECT_EQ(problemIn(form), "Please enter a template name");
    form.name = "Club";
    EXPECT_EQ(problemIn(form), "");
    form.sections = {shared(AdvanceSection::create("Empty"))};
    EXPECT_EQ(problemIn(form), "Please add at least one field");
}
