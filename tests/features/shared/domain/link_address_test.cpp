#include "features/shared/domain/link_address.h"

#include <gtest/gtest.h>

TEST(LinkAddress, LeadsToPagesMailAndPhonesAlone) {
    for (const char *safe : {"https://velquarin.example/a?b=c:d", "HTTP://x", "mailto:a@b.example", "tel:+4612",
                             "/docs", "docs/a:b", "#top"})
        EXPECT_TRUE(isSafeLink(safe)) << safe;
    for (const char *unsafe :
         {"", " ", "javascript:x()", "java\tscript:x()", "\x01javascript:x()", " javascript:x()", "java\nscript:x()",
          "file:///etc/hostname", "smb://host", "data:text/html,x", "javascript://[%zz"})
        EXPECT_FALSE(isSafeLink(unsafe)) << unsafe;
}
