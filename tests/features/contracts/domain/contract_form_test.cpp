#include "features/contracts/domain/contract_form.h"

#include "features/contracts/domain/custom_templates.h"

#include <gtest/gtest.h>

namespace {

const Tour tour{.name = "North", .artist = "Aurora", .tourManager = "Tim", .bookingAgent = "Bea"};
const Recipient hall{
    .type = "venue", .id = "1", .name = "Hall", .address = "Leeds", .dates = {DateTime(QDate(2026, 3, 5))}},
    club{.type = "venue", .id = "2", .name = "Club", .address = "York"},
    radio{.type = "media", .id = "Radio Nord", .name = "Radio Nord", .address = "Oslo"};

const QList<ContractField> &fieldsOf(const QString &file) {
    for (const ContractCategory &category : builtInContracts())
        for (const ContractSubCategory &sub : category.subCategories)
            for (const ContractTemplate &document : sub.documents)
                if (document.file == file) return document.fields;
    throw std::runtime_error("no such contract");
}

QString filled(const QList<ContractField> &fields, const Recipient &recipient, const char *key) {
    return textsFor(recipient, fields, {}, tour).value(key);
}

TEST(ContractForm, ARecipientFillsWhatAsksForHim) {
    const struct {
        const char *file, *key, *text;
    } cases[] = {
        {"artist_performance_agreement_promoter_agreement.txt", "PROMOTER_LEGAL_NAME", "Hall"},
        {"artist_performance_agreement_promoter_agreement.txt", "PROMOTER_LEGAL_ADDRESS", "Leeds"},
        {"artist_performance_agreement_promoter_agreement.txt", "VENUE_NAME_AND_ADDRESS", "Hall, Leeds"},
        {"artist_performance_agreement_promoter_agreement.txt", "PERFORMANCE_DATE", "2026-03-05"},
        {"artist_performance_agreement_promoter_agreement.txt", "ARTIST_LEGAL_NAME", "Aurora"},
        {"artist_performance_agreement_promoter_agreement.txt", "ARTIST_REPRESENTATIVE", "Bea"},
        {"artist_performance_agreement_promoter_agreement.txt", "EFFECTIVE_DATE", ""},
        {"artist_technical_rider.txt", "VENUE_NAME_AND_DATE", "Hall, March 5, 2026"},
        {"promoter_agreement.txt", "PROMOTER_LEGAL_NAME_AND_ADDRESS", "Hall, Leeds"},
        {"promoter_agreement.txt", "TOUR_NAME", "North"},
        {"ticketing_agreements.txt", "TICKETING_COMPANY_NAME_ADDRESS", ""},
        {"ticketing_agreements.txt", "VENUE_NAME_AND_DATES", "Hall, March 5, 2026"},
        {"accounting_settlement_agreement.txt", "SHOW_DATE_VENUE", "Hall, March 5, 2026"},
        {"tour_management_agreement.txt", "TOUR_MANAGER_LEGAL_NAME", "Tim"},
        {"tour_management_agreement.txt", "TOUR_MANAGER_LEGAL_ADDRESS", ""},
        {"artist_management_agreement.txt", "ARTIST_LEGAL_ADDRESS", ""},
        {"booking_agent_agreement.txt", "AGENT_LEGAL_NAME", "Bea"},
    };
    for (const auto &[file, key, text] : cases)
        EXPECT_EQ(filled(fieldsOf(file), hall, key), text) << file << ' ' << key;

    const auto own =
        fieldsIn("[VENUE_NAME] [ARTIST_NAME] [SHOW_DATE] [BOOKING_AGENT_NAME] [PROMOTER_LEGAL_NAME] [FEE]");
    QStringList texts;
    for (const ContractField &field : own) texts << filled(own, hall, field.key.toLatin1());
    EXPECT_EQ(texts, QStringList({"Hall", "Aurora", "March 5, 2026", "Bea", "Hall", ""}));
    EXPECT_EQ(filled(own, {}, "VENUE_NAME"), "") << "typed by hand";
    EXPECT_EQ(filled(fieldsOf("press_media_engagement_agreements.txt"), radio, "MEDIA_OUTLET_NAME"), "Radio Nord");
}

TEST(ContractForm, ATemplateOfTheUsersOwnAsksByItsKeys) {
    const std::pair<const char *, const char *> cases[] = {
        {"VENUE", "Hall"},
        {"VENUE_CITY", "Leeds"},
        {"CITY_OF_CONCERT", "Leeds"},
        {"CONCERT_DATE", "March 5, 2026"},
        {"VENUE_NAME_AND_ADDRESS", "Hall, Leeds"},
        {"VENUE_NAME_ADDRESS", "Hall, Leeds"},
        {"VENUE_AND_DATE", "Hall, March 5, 2026"},
        {"SHOW_DATE_VENUE", "Hall, March 5, 2026"},
        {"VENUE_PHONE", ""},
        {"VENUE_SHARE", ""},
        {"PROMOTER_SHARE", ""},
        {"DATE_OF_SIGNING", ""},
        {"PAYMENT_BEFORE_SHOW_DATE", ""},
    };
    for (const auto &[key, text] : cases) EXPECT_EQ(filled(fieldsIn('[' + QString(key) + ']'), hall, key), text) << key;
}

TEST(ContractForm, ATemplateOfTheUsersOwnGetsWhatTheTourKnowsOfTheRecipient) {
    Recipient mill{.type = "venue",
                   .name = "Mill",
                   .address = "Leeds",
                   .email = "ann@mill.uk",
                   .contact = "Ann Lee",
                   .phone = "0113",
                   .street = "1 Dock Street",
                   .country = "UK"};
    const std::pair<const char *, const char *> cases[] = {
        {"VENUE_EMAIL", "ann@mill.uk"},
        {"PROMOTER_CONTACT_EMAIL", "ann@mill.uk"},
        {"EMAIL_ADDRESS_OF_THE_CLUB", "ann@mill.uk"},
        {"VENUE_PHONE_NUMBER", "0113"},
        {"CLUB_TELEPHONE", "0113"},
        {"VENUE_CONTACT_PERSON", "Ann Lee"},
        {"VENUE_CONTACT_NAME", "Ann Lee"},
        {"VENUE_STREET_ADDRESS", "1 Dock Street"},
        {"VENUE_COUNTRY", "UK"},
        {"VENUE_MANAGER", ""},
        {"VENUE_MANAGER_EMAIL", ""},
        {"VENUE_VAT_NUMBER", ""},
        {"VENUE_ID_NUMBER", ""},
        {"VENUE_STREET_NUMBER", ""},
        {"VENUE_CONTACT_ADDRESS", ""},
        {"VENUE_NAME_AND_EMAIL", ""},
        {"OUTLET_EMAIL", ""},
        {"ARTIST_EMAIL", ""},
        {"PHONE_NUMBER_OF_ARTIST", ""},
        {"CONTACT_EMAIL", ""},
    };
    for (const auto &[key, text] : cases) EXPECT_EQ(filled(fieldsIn('[' + QString(key) + ']'), mill, key), text) << key;
    mill.email = "ask at the bar";
    EXPECT_EQ(filled(fieldsIn("[VENUE_EMAIL]"), mill, "VENUE_EMAIL"), "");
}

TEST(ContractForm, PeopleAreCountedAndSharesAreRates) {
    const auto kindOf = [](const char *file, const char *key) {
        return kindOfNumber(*std::ranges::find(fieldsOf(file), QString(key), &ContractField::key));
    };
    EXPECT_EQ(kindOf("artist_hospitality_rider.txt", "HOSPITALITY_COUNT"), NumberKind::Count);
    EXPECT_EQ(kindOf("merchandising_rights_agreement_at_venue.txt", "VENUE_MERCH_CUT_PERCENTAGE"), NumberKind::Rate);
}

TEST(ContractForm, WhatIsTypedOfOneRecipientIsNotSaidOfAnother) {
    const auto fields = fieldsIn("[VENUE_NAME] [VENUE_ADDRESS] [SHOW_DATE] [ARTIST_NAME] [FEE]");
    ContractForm form;
    const auto type = [&](const Recipient &recipient, const QStringList &texts) {
        for (qsizetype i = 0; i < fields.size(); ++i)
            if (texts[i] != "-") form = withTyped(form, fields[i], recipient.key(), texts[i]);
    };
    const auto told = [&](const std::optional<Recipient> &recipient) {
        const FieldTexts texts = textsFor(recipient, fields, form, tour);
        QStringList all;
        for (const ContractField &field : fields) all << texts[field.key];
        return all.join('|');
    };
    EXPECT_EQ(told(club), "Club|York||Aurora|") << "nobody knows when";
    type(club, {"Club GmbH", "12 Dock Street, York", "June 1, 2026", "", "500"});
    EXPECT_EQ(told(club), "Club GmbH|12 Dock Street, York|June 1, 2026||500");
    EXPECT_EQ(told(hall), "Hall|Leeds|March 5, 2026||500") << "the fee is for all";
    EXPECT_EQ(told(radio), "|Oslo|||500");
    EXPECT_EQ(told({}), "||||500");
    EXPECT_EQ(missingFields(textsFor(radio, fields, form, tour), fields),
              QStringList({"VENUE NAME", "SHOW DATE", "ARTIST NAME"}));

    type(hall, {"", "-", "-", "-", "-"});
    EXPECT_EQ(told(hall), "|Leeds|March 5, 2026||500");
    form = ContractForm::fromMap(form.toMap());
    EXPECT_EQ(told(hall), "|Leeds|March 5, 2026||500") << "it was stored";
    form = withoutEmptied(form);
    EXPECT_EQ(told(hall), "Hall|Leeds|March 5, 2026|Aurora|500");
    EXPECT_EQ(told(club), "Club GmbH|12 Dock Street, York|June 1, 2026|Aurora|500");
}

TEST(ContractForm, EachRecipientIsAskedForWhatNamesHim) {
    const struct {
        QList<ContractField> fields;
        QStringList ofRecipient;
    } cases[] = {
        {fieldsIn("[VENUE] [VENUE_CITY] [CONCERT_DATE] [CLIENT_NAME] [VENUE_PHONE] [FEE] [VENUE_SHARE] [PROMOTER_FEE] "
                  "[DATE_OF_SIGNING] [EVENT_NAME] [DATUM]"),
         {"VENUE", "VENUE_CITY", "CONCERT_DATE", "CLIENT_NAME", "VENUE_PHONE"}},
        {fieldsOf("accounting_settlement_agreement.txt"), {"PARTIES_INVOLVED", "SHOW_DATE_VENUE"}},
        {fieldsOf("health_safety_agreements.txt"), {"PARTIES_INVOLVED", "EVENT_TOUR_NAME_DATES"}},
        {fieldsOf("ticketing_agreements.txt"), {"CLIENT_LEGAL_NAME", "VENUE_NAME_AND_DATES"}},
    };
    for (const auto &[fields, ofRecipient] : cases)
        for (const ContractField &field : fields) {
            const ContractForm form = withTyped({}, field, club.key(), "Club GmbH");
            const bool isSaidOfOthers = textsFor(hall, fields, form, tour)[field.key] == "Club GmbH";
            EXPECT_EQ(isSaidOfOthers, !ofRecipient.contains(field.key)) << field.key;
        }
}

TEST(ContractForm, TwoNightsStandInOneContract) {
    Recipient barn = hall;
    barn.dates << DateTime(QDate(2026, 3, 6));
    const QString agreement = "artist_performance_agreement_promoter_agreement.txt";
    EXPECT_EQ(filled(fieldsOf(agreement), barn, "PERFORMANCE_DATE"), "2026-03-05 and 2026-03-06");
    EXPECT_EQ(filled(fieldsOf("artist_technical_rider.txt"), barn, "VENUE_NAME_AND_DATE"),
              "Hall, March 5, 2026 and March 6, 2026");
}

TEST(ContractForm, DatesStandInTheirTexts) {
    const QDate first(2026, 3, 1), last(2026, 3, 4);
    const struct {
        FieldType type;
        QList<QDate> dates;
        const char *text;
    } cases[] = {{FieldType::Date, {first}, "2026-03-01"},
                 {FieldType::DateRange, {first, last}, "2026-03-01 to 2026-03-04"},
                 {FieldType::DateRange, {first}, "2026-03-01"},
                 {FieldType::MultiDate, {first, last}, "2026-03-01, 2026-03-04"}};
    for (const auto &[type, dates, text] : cases) {
        EXPECT_EQ(textOfDates(dates, type), text);
        EXPECT_EQ(datesIn(text, type), dates);
    }
    EXPECT_EQ(textOfDates({first, first}, FieldType::DateRange), "2026-03-01");
    EXPECT_EQ(datesIn("2026-03-01 and 2026-03-04", FieldType::Date), QList{first}) << "where the calendar opens";
    EXPECT_TRUE(datesIn("next spring", FieldType::Date).isEmpty());
}

} // namespace
