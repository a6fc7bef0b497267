#include "features/tours/domain/media_outlet.h"

#include "support/stored_records.h"

TEST(MediaOutlet, KeepsItsStoredForm) {
    expectUnchanged<MediaOutlet>(
        R"({"name":"Post","type":"Paper","description":"","location":"Leeds","searchSource":"York",)"
        R"("contactFirstName":"Ann","contactLastName":null,"email":"a@post.example","contactStatus":"",)"
        R"("savedToCampaign":false})");
}

TEST(MediaOutlet, ReadsOlderLayouts) {
    expectRewritten<MediaOutlet>({
        {R"({"location":"Leeds"})", R"({"location":"Leeds","searchSource":"Leeds","savedToCampaign":true})"},
        {R"({"contactName":"Ann van Lee"})",
         R"({"contactName":null,"contactFirstName":"Ann","contactLastName":"van Lee"})"},
        {R"({"contactName":"Ann  Lee"})", R"({"contactFirstName":"Ann","contactLastName":" Lee"})"},
        {R"({"contactName":"Ann","contactLastName":"Lee"})", R"({"contactFirstName":"Ann","contactLastName":"Lee"})"},
        {R"({"savedToCampaign":"no"})", R"({"savedToCampaign":false})"},
    });
    expectRefused<MediaOutlet>({R"({"contactName":1})", R"({"contactFirstName":1})", R"({"contactLastName":1})"});
}

TEST(MediaOutlet, KnowsWhetherItCanBeWrittenTo) {
    EXPECT_FALSE(MediaOutlet().hasValidEmail());
    EXPECT_FALSE(MediaOutlet{.email = ""}.hasValidEmail());
    EXPECT_TRUE(MediaOutlet{.email = "a@post.example"}.hasValidEmail());
}
