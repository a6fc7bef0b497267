#include "features/settings/domain/advance_template.h"

#include <gtest/gtest.h>

namespace {

QByteArray rewritten(const char *json) {
    return Json(AdvanceTemplate::fromMap(Json::parse(json).value()).toMap()).toUtf8();
}

} // namespace

TEST(AdvanceTemplate, ReadsBothLayoutsAndWritesTheSectionedOne) {
    const std::pair<const char *, const char *> cases[] = {
        {R"({"id":"a","name":"A","fields":[{"id":"f","label":"Power"}]})",
         R"({"id":"a","name":"A","sections":[{"id":"migrated_section","title":"General","columns":1,)"
         R"("fields":[{"id":"f","label":"Power","type":"text"}]}]})"},
        {R"({"fields":null})",
         R"({"id":"","name":"","sections":[{"id":"migrated_section","title":"General","columns":1,"fields":[]}]})"},
        {R"({"fields":[{"id":"f"}],"sections":[{"id":"s","title":"S","columns":2,"iconName":"truck"}]})",
         R"({"id":"","name":"","sections":[{"id":"s","title":"S","columns":2,"fields":[],"iconName":"truck"}]})"},
        {"{}", R"({"id":"","name":"","sections":[]})"},
    };
    for (const auto &[stored, written] : cases) EXPECT_EQ(rewritten(stored), written);
}

TEST(AdvanceTemplate, RefusesAnotherKind) {
    for (const char *json : {R"({"name":5})", R"({"sections":{"first":{}}})", R"({"sections":[{"columns":"2"}]})",
                             R"({"fields":[{"type":1}]})"})
        EXPECT_THROW(rewritten(json), ReadError) << json;
}

TEST(AdvanceTemplate, TheStandardOneAsksForTheFieldsOfASchedule) {
    QStringList ids;
    for (const auto &field : AdvanceTemplate::defaultTemplate().allFields()) ids << field->id;
    EXPECT_EQ(ids, (QStringList{"venueContactName", "venueContactPhone", "productionContactName",
                                "productionContactPhone", "parkingInfo", "technicalNotes"}));
}
