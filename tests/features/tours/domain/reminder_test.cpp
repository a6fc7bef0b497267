#include "features/tours/domain/reminder.h"

#include "support/stored_records.h"

TEST(Reminder, ReadsItsStateInAnyForm) {
    expectRewritten<Reminder>({
        {R"({"isCompleted":"Yes","dateTime":"soon","text":5})", R"({"isCompleted":true,"dateTime":null,"text":"5"})"},
        {R"({"isCompleted":2,"dateTime":"2026-03-01"})",
         R"({"isCompleted":false,"dateTime":"2026-03-01T00:00:00.000"})"},
    });
}
