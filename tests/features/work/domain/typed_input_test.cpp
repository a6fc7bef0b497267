#include "features/work/domain/typed_input.h"

#include <gtest/gtest.h>

namespace {

TEST(TypedInput, GoesOnWhereNothingNewerSaysTheSame) {
    const JsonObject opened{{"Name", "Hall"}, {"Phone", ""}, {"Email", "a@hall.test"}, {"Website", "hall.test"}};
    EXPECT_EQ(typedInput(opened, opened), Json());

    JsonObject now = opened;
    now.set("Phone", "0113");
    now.set("Email", "b@hall.test");
    now.set("Website", "");
    const Json typed = typedInput(opened, now);
    EXPECT_EQ(resumedInput(opened, typed).parts.size(), 3);
    EXPECT_EQ(resumedInput(opened, typed).changedMeanwhile, QStringList());

    JsonObject later = opened;
    later.set("Name", "Harbour Hall"); // was not typed
    later.set("Phone", "0113");        // the same was found elsewhere
    later.set("Email", "c@hall.test");
    const ResumedInput resumed = resumedInput(later, typed);
    EXPECT_EQ(resumed.parts, (JsonObject{{"Email", "b@hall.test"}, {"Website", ""}}));
    EXPECT_EQ(resumed.changedMeanwhile, QStringList{"Email"});
}

TEST(TypedInput, OfAnotherVersionIsLeftOut) {
    const JsonObject opened{{"Name", "Hall"}};
    for (const Json &odd : {Json(), Json("Hall"), Json(JsonObject{{"Name", "Club"}}),
                            Json(JsonObject{{"Title", JsonObject{{"before", "a"}, {"typed", "b"}}}})})
        EXPECT_TRUE(resumedInput(opened, odd).parts.isEmpty()) << odd.toUtf8().toStdString();
}

} // namespace
