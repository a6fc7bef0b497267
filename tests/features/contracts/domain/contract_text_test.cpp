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

TEST(ContractText, APlaceholderMayBeFormattedByHalf) {
    const struct {
        const char *text, *filled;
    } cases[] = {
        {"<p>$[<strong>FEE</strong>] net</p>", "<p>$<strong>500</strong> net</p>"},
        {"<p>[<em><u>FEE</u></em>]</p>", "<p><em><u>500</u></em></p>"},
        {"<p>[F<strong>EE] net</strong></p>", "<p>500<strong> net</strong></p>"},
        {"<p><strong>Net [FE</strong>E]</p>", "<p><strong>Net 500</strong></p>"},
        {"<p>[<a href=\"https://a.example\"><span style=\"color: #FF0000\">F</span>EE</a>]</p>",
         "<p><a href=\"https://a.example\" target=\"_blank\"><span style=\"color: #FF0000\">500</span></a></p>"},
    };
    for (const auto &[text, filled] : cases) {
        EXPECT_EQ(placeholdersIn(text), QStringList("[FEE]")) << text;
        EXPECT_EQ(filledContract(text, {{"FEE", "500"}}), filled);
    }
    EXPECT_TRUE(placeholdersIn("<p>[<strong>Fee</strong>] [FEE<br/>2] [</p><p>FEE]</p>").isEmpty());
    EXPECT_FALSE(placeholdersIn('[' + QString("<b>").repeated(100'000) + "FEE]").isEmpty());
}

QString preview(const ContractTemplate &document) {
    QString told;
    for (const PreviewRun &run : previewOf(document)) told += run.isPlaceholder ? '{' + run.text + '}' : run.text;
    return told;
}

TEST(ContractText, APreviewReadsLikeAText) {
    const struct {
        const char *text, *told;
    } cases[] = {
        {"deal MEMO\n\n\n\nBetween [ARTIST_LEGAL_NAME] and {{Contact Name}}.",
         "Between {Artist Legal Name} and {Contact Name}."},
        {"[[IF:HAS_RIDER]]x[[ENDIF]] {{}} [a_b]", "{If Has Rider}x{Endif} {{}} {A B}"},
        {"5 < 6 * 2", "5 < 6 * 2"},
        {"### 1. Fee\n**Net:** [FEE]\n*No advice.*", "1. Fee\nNet: {Fee}\nNo advice."},
    };
    for (const auto &[text, told] : cases)
        EXPECT_EQ(preview({.name = "Deal Memo", .description = text, .file = "none"}), told) << text;
}

TEST(ContractText, AnOwnOneIsPreviewedAsItsEditorShowsIt) {
    const struct {
        const char *text, *told;
    } cases[] = {
        {"<P>One</P><p>Two<br>Three</p><ul><li>A</li><li class=\"x\">B</li></ul>", "One\n\nTwo\nThree\n• A\n• B"},
        {"<head><style>p { margin: 0 }</style></head><p>[FEE]</p><ol><li>Half<ul><li>now</li></ul></li></ol>",
         "{Fee}\n1. Half\n    • now"},
        {"Jane <jane@club.example>\n**Net:** [FEE]", "Jane <jane@club.example>\nNet: {Fee}"},
        {"<p>Mac &amp;lt; &#38;&#x27; &lt;b&gt;</p>", "Mac &lt; &' <b>"},
        {"The deal is off.", "The deal is off."},
    };
    for (const auto &[text, told] : cases) EXPECT_EQ(preview({.name = "The Deal", .content = text}), told) << text;
}

} // namespace
