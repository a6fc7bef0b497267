#include "features/contracts/domain/others_details.h"

#include "features/contracts/domain/custom_templates.h"
#include "features/itinerary/sample_itinerary.h"

#include <gtest/gtest.h>

namespace {

const Tour tour = sampleTour({show(3, "Hall", "Leeds, UK"), show(4, "Hall", "Leeds, UK"), show(5, "Club", "York, UK"),
                              show(6, "Backstage", "Leeds, UK"), show(8, "Loft", "New York, USA")});

QString told(const QString &key, const QString &text, const QString &recipient) {
    return othersDetails({.texts = {{key, text}}, .ofRecipients = {}}, fieldsIn('[' + key + ']'),
                         {*recipientWithKey(tour, recipient)}, tour);
}

TEST(OthersDetails, ATextForAllMayBeTheTownOrNightOfOne) {
    const QString hall = "venue-Hall-Leeds, UK", club = "venue-Club-York, UK", backstage = "venue-Backstage-Leeds, UK";
    const struct {
        const char *text;
        QString right, wrong, told;
    } cases[] = {
        {"Hall", hall, club, "\"ANGABE\" speaks of Hall"},
        {"New York", "venue-Loft-New York, USA", hall, "\"ANGABE\" speaks of Club"},
        {"Leeds", backstage, club, "\"ANGABE\" speaks of Hall"},
        {"leeds, uk", hall, club, "\"ANGABE\" speaks of Hall"},
        {"4. März 2026", hall, backstage, "\"ANGABE\" speaks of Hall"},
        {"am 5.3.2026 um 20 Uhr", club, hall, "\"ANGABE\" speaks of Club"},
    };
    for (const auto &[text, right, wrong, expected] : cases) {
        EXPECT_EQ(told("ANGABE", text, right), "") << text;
        EXPECT_EQ(told("ANGABE", text, wrong), expected) << text;
    }
    for (const char *text : {"", "500 Euro", "12 Personen", "Clubhouse", "7. März 2026", "Hull"})
        EXPECT_EQ(told("ANGABE", text, club), "") << text;
}

TEST(OthersDetails, ABuiltInContractAsksEachForHisOwn) {
    const QList<ContractField> fields{{.key = "EFFECTIVE_DATE", .label = "Effective Date"},
                                      {.key = "DRESSING_ROOM_REQUIREMENTS", .label = "Dressing Room (e.g., warm)"}};
    ContractForm form{.texts = {{"EFFECTIVE_DATE", "2026-03-03"}}, .ofRecipients = {}};
    const Recipients club{*recipientWithKey(tour, "venue-Club-York, UK")};
    EXPECT_EQ(othersDetails(form, fields, club, tour), "") << "it may be signed on any day";
    form.texts["DRESSING_ROOM_REQUIREMENTS"] = "Backstage must be lockable";
    EXPECT_EQ(othersDetails(form, fields, club, tour), "\"Dressing Room\" speaks of Backstage");
}

} // namespace
