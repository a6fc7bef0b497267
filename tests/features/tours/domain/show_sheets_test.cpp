#include "features/tours/domain/show_sheets.h"

#include "support/stored_records.h"

TEST(ShowSheets, KeepTheirStoredForm) {
    expectUnchanged<TicketLink>(R"({"provider":"Box","url":"https://box.example"})");
    expectUnchanged<MerchItem>(R"({"id":"1","name":"Shirt","price":"20","stock":3,"notes":null})");
    expectUnchanged<PressCredential>(R"({"id":"1","name":"Ann","outlet":"Post","type":"photo","notes":"pit"})");
    expectUnchanged<CrewMember>(R"({"id":"1","name":"Bo","role":"Light","callTime":null,"notes":null})");
    expectUnchanged<StagePlotItem>(
        R"({"id":"1","type":"guitarAmp","x":1.7,"y":0.0,"rotation":-90.0,"label":"L","channelNumber":4})");
    expectUnchanged<InputListChannel>(
        R"({"id":"1","channelNumber":2,"instrument":"Bass","artist":"Cy","micOrDI":"DI","notes":null})");
    expectUnchanged<SetlistSong>(R"({"id":"1","title":"One","duration":"3:20","notes":null})");
    expectUnchanged<GuestEntry>(R"({"id":"1","name":"Di","plusOnes":2,"notes":null})");
}

TEST(ShowSheets, ReadNumbersAndNamesOfTypes) {
    expectRewritten<MerchItem>({
        {R"({"id":42,"price":12.5,"stock":2.9})", R"({"id":"42","price":"12.5","stock":2})"},
        {"{}", R"({"name":"","price":"","stock":0,"notes":null})"},
    });
    expectRewritten<PressCredential>({
        {R"({"type":"press"})", R"({"type":"press"})"},
        {R"({"type":"Photo"})", R"({"type":"both"})"},
        {R"({"type":3})", R"({"type":"both"})"},
    });
    expectRewritten<StagePlotItem>({
        {R"({"x":1,"y":0.5,"type":"piano"})", R"({"x":1.0,"rotation":0.0,"type":"other","channelNumber":null})"},
    });
    expectRewritten<InputListChannel>({{"{}", R"({"channelNumber":1})"}});
}

TEST(ShowSheets, RefuseAnotherKindWhereItWouldBeLost) {
    expectRefused<MerchItem>({R"({"stock":"5"})", "[]"});
    expectRefused<TicketLink>({R"({"provider":5})"});
    expectRefused<StagePlotItem>(
        {R"({"y":1})", R"({"x":1,"y":null})", R"({"x":"1","y":1})", R"({"id":1,"x":1,"y":1})"});
}

TEST(ShowSheets, EachLineWithoutAnIdGetsItsOwn) {
    const QString first = GuestEntry::fromMap(JsonObject()).id, second = GuestEntry::fromMap(JsonObject()).id;
    EXPECT_EQ(first.size(), 36);
    EXPECT_NE(first, second);
    EXPECT_NE(GuestEntry{.name = "Di"}.id, GuestEntry{.name = "Di"}.id);
}
