#include "features/tours/domain/saved_document.h"

#include "support/stored_records.h"

TEST(SavedDocument, KeepsItsStoredForm) {
    expectUnchanged<SavedDocument>(
        R"({"id":1760000000000,"documentName":"Deal","category":"Booking","createdAt":"2026-01-05T10:00:00.000",)"
        R"("content":"x","formData":{"z":1,"a":[3.0]},"clientId":"id-1","clientName":null,"clientType":"venue",)"
        R"("uploadedFilePath":null,"fileUrl":null,"isSigned":true,"issuedStatus":"signed"})");
}

TEST(SavedDocument, ReadsIdsAndFlagsInAnyForm) {
    expectRewritten<SavedDocument>({
        {R"({"id":"17","isSigned":"yes"})", R"({"id":17,"isSigned":true})"},
        {R"({"id":12.5,"isSigned":1,"formData":null})", R"({"id":0,"isSigned":true,"formData":{}})"},
        {"{}", R"({"issuedStatus":"not_issued"})"},
    });
    expectRefused<SavedDocument>({R"({"issuedStatus":3})", R"({"formData":["x"]})", R"({"content":1})"});
}
