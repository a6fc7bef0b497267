#include "features/contracts/domain/contract_text.h"

#include <gtest/gtest.h>

namespace {

TEST(ContractText, ValuesAddNoMarkupAndNoPlaceholders) {
    const JsonObject values{{"VENUE_NAME", "Jane <jane@club.example>"}, {"ARTIST", "[VENUE_NAME]"}, {"EMPTY", ""}};
    EXPECT_EQ(filledContract("[ARTIST] plays for [VENUE_NAME][EMPTY] in [TOWN].", values),
              "[VENUE_NAME] plays for Jane <jane@club.example> in [TOWN].");
    const QString html = filledContract(
        R"(<p>For <strong><span style="color: #6CC590;">[VENUE_NAME]</span></strong> &amp; <strong>[ARTIST]</strong></p>)",
        values);
    EXPECT_TRUE(html.contains("For Jane &lt;jane@club.example&gt; &amp; ")) << html;
    EXPECT_TRUE(html.contains("<strong>[VENUE_NAME]</strong>")) << html;
    EXPECT_FALSE(html.contains("#6CC590")) << html;
    EXPECT_TRUE(filledContract("<p>[LINES]</p>", {{"LINES", "One\nTwo"}}).contains("One<br/>Two"));
}

TEST(ContractText, TheUnfilledOnesAreFoundOnceEach) {
    EXPECT_EQ(placeholdersIn("[VENUE_NAME] [fee] [FEE] [VENUE_NAME]"), QStringList({"[VENUE_NAME]", "[FEE]"}));
}

QString preview(const QString &text, const QString &name = {}) {
    QString told;
    for (const PreviewRun &run : previewOf(text, name)) told += run.isPlaceholder ? '{' + run.text + '}' : run.text;
    return told;
}

TEST(ContractText, APreviewReadsLikeAText) {
    const struct {
        const char *text, *told;
    } cases[] = {
        {"deal MEMO\n\n\n\nBetween [ARTIST_LEGAL_NAME] and {{Contact Name}}.",
         "Between {Artist Legal Name} and {Contact Name}."},
        {"<P>One</P><p>Two<br>Three</p><ul><li>A</li><li class=\"x\">B</li></ul>", "One\n\nTwo\nThree\n\n• A\n• B"},
        {"[[IF:HAS_RIDER]]x[[ENDIF]] {{}} [a_b]", "{If Has Rider}x{Endif} {{}} {A B}"},
        {"Mac &amp;lt; &#38;&#x27; &lt;b&gt; &#0; &#xD800; &#99999999999;",
         "Mac &lt; &' <b> &#0; &#xD800; &#99999999999;"},
        {"5 < 6 * 2", "5 < 6 * 2"},
        {"### 1. Fee\n**Net:** [FEE]\n*No advice.*", "1. Fee\nNet: {Fee}\nNo advice."},
    };
    for (const auto &[text, told] : cases) EXPECT_EQ(preview(text, "Deal Memo"), told) << text;
}

} // namespace
