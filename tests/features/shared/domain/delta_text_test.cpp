#include "features/shared/domain/delta_text.h"

#include <gtest/gtest.h>

namespace {

TEST(DeltaTextTest, TakesOffTagsOnlyWhereThereAreSome) {
    const struct {
        const char *html, *text;
    } cases[] = {
        {"Jo <jo@band.example>, 1 < 2 > 0", "Jo <jo@band.example>, 1 < 2 > 0"},
        {"<p>a<br/>b</p>", "a\nb"},
        {"<p>a</p><p>b</p>", "a\n\nb"},
        {"<div>a</div><div>b&nbsp;&amp;&#39;&lt;c&gt;</div>", "a\nb &'<c>"},
        {"<ul><li>one</li><li>two</li></ul><ol><li>first</li><li>second</li></ol>",
         "- one\n- two\n1. first\n2. second"},
        {"<p>See <a href=\"https://epk.example/\">our EPK</a> or <a "
         "href=\"https://www.band.example\">band.example</a></p>",
         "See our EPK (https://epk.example/) or band.example"},
    };
    for (const auto &[html, text] : cases) EXPECT_EQ(stripHtml(html), text);
}

} // namespace
