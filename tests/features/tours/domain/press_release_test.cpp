#include "features/tours/domain/press_release.h"

#include "support/stored_records.h"

TEST(SavedPressRelease, IsKnownByAWholeNumber) {
    expectRewritten<SavedPressRelease>({
        {R"({"id":1760000000000.9})", R"({"id":1760000000000,"issuedStatus":"not_issued","clientId":null})"},
        {R"({"clientId":7})", R"({"id":0,"clientId":"7"})"},
    });
    expectRefused<SavedPressRelease>({R"({"id":"5"})"});
}
