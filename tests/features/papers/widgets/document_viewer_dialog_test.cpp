#include "features/papers/widgets/document_viewer_dialog.h"

#include "core/platform/platform_error.h"
#include "features/papers/widgets/document_text.h"
#include "support/dialog_fixture.h"

namespace {

const QString contract = "# Performance Agreement\n\nBetween **Aurora** and *Harbour Hall*, see <u>below</u>.\n\n"
                         "The hall provides:\n* a sound system that fills the room, with an engineer who knows it and "
                         "stays from load-in until the last guest has gone\n- two rooms\n---\n\n"
                         "Headline: stays here.\n\nAny change to this agreement needs the consent of both.";

QByteArray signature() {
    QImage image(300, 100, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(QColor(0xFF1A237E), 4));
    QPainterPath line(QPointF(10, 70));
    line.cubicTo(60, -40, 70, 140, 120, 50);
    line.cubicTo(150, 0, 170, 110, 290, 30);
    painter.drawPath(line);
    painter.end();
    QBuffer file;
    image.save(&file, "PNG");
    return file.data();
}

Task<bool> answered(bool isSaved) { co_return isSaved; }

class DocumentViewerDialogTest : public DialogFixture {
protected:
    QString shownText() const { return findShown<DocumentText>(window)->toPlainText(); }
};

TEST_F(DocumentViewerDialogTest, TheTextStandsOnAPageWithItsSignature) {
    const QString picture = "data:image/png;base64," + signature().toBase64();
    (void)showDocumentViewerDialog(scope, &window,
                                   {.title = "Performance Agreement",
                                    .text = contract,
                                    .signature = {{picture, "Mara Lindqvist", DateTime(QDate(2025, 12, 24), {})}},
                                    .download = [] { return answered(true); }});
    runPending();
    QTest::qWait(100);
    screenshot("document-viewer", window, {{1400, 900}, {400, 750}});
    EXPECT_TRUE(shownText().startsWith("Performance Agreement\n\nBetween Aurora and Harbour Hall, see below.\n"));
    EXPECT_TRUE(shownText().contains("\n• two rooms\n"));
    EXPECT_TRUE(shownText().contains("\nHeadline: stays here.\n"));
    EXPECT_TRUE(says("Mara Lindqvist"));
    EXPECT_TRUE(says("Dec 24, 2025"));
}

TEST_F(DocumentViewerDialogTest, WhatTheEditorStoredIsReadAsHtml) {
    (void)showDocumentViewerDialog(
        scope, &window,
        {.title = "Rider", .text = "<p>We <strong>need</strong>:</p><ol><li>Water</li><li>Tea</li></ol>"});
    EXPECT_EQ(shownText(), "We need:\n1. Water\n2. Tea");
    EXPECT_FALSE(button("Download PDF"));
    EXPECT_FALSE(says("DIGITALLY SIGNED BY:"));
}

TEST_F(DocumentViewerDialogTest, ASignatureThatIsGoneLeavesItsPlace) {
    (void)showDocumentViewerDialog(scope, &window,
                                   {.title = "Rider", .text = "Tea", .signature = {{.picture = "/no/such/file.png"}}});
    QTest::qWait(50);
    screenshot("document-viewer-unsigned", window, {{800, 600}});
    EXPECT_TRUE(says("Authorized Signatory"));
}

TEST_F(DocumentViewerDialogTest, ADownloadTellsHowItWent) {
    QList<Answer<bool>> downloads;
    (void)showDocumentViewerDialog(scope, &window, {.title = "Rider", .text = "Tea", .download = [&] {
                                                        downloads.append(Answer<bool>());
                                                        return downloads.last().task();
                                                    }});
    press("Download PDF");
    press("Download PDF");
    ASSERT_EQ(downloads.size(), 1) << "one at a time";
    downloads.last().give(false);
    runPending();
    EXPECT_FALSE(says("downloaded successfully")) << "the user has cancelled";
    press("Download PDF");
    downloads.last().fail(std::make_exception_ptr(PlatformError("no room on the disk")));
    EXPECT_TRUE(runUntil([this] { return says("Error downloading document: no room on the disk"); }));
    press("Download PDF");
    downloads.last().give(true);
    EXPECT_TRUE(runUntil([this] { return says("Document downloaded successfully."); }));
}

} // namespace
