#include "features/tours/data/document_files.h"
#include "features/tours/domain/saved_document.h"

#include "support/page_server.h"
#include "support/two_machines.h"

namespace {

class DocumentFilesTest : public TwoMachines {
protected:
    DocumentFilesTest() {
        for (const char *name : {"rider.pdf", "new.pdf"}) service.state.images[name] = QByteArray("%PDF-1.4 ") + name;
    }
    QString contracts(const Machine &machine) const {
        return machine.file("tours/" + machine.userId() + "/" + id + "/contracts/");
    }
    QString address(const QString &name) const { return service.address() + "/artists/" + name; }
    SavedDocument document(qint64 number, const QString &name, const QString &file) const {
        return {.id = number, .uploadedFilePath = contracts(studio) + name, .fileUrl = address(file)};
    }
    // As the user of the studio attaches a file, or another in its place.
    void attach(const SavedDocument &document) {
        studio.change(id, [document](Tour tour) {
            tour.documents.removeIf([&](const auto &each) { return each->id == document.id; });
            return tour.documents << shared(document), tour;
        });
        studio.upload(id);
    }
    bool arrives(const QString &name, const QByteArray &content) {
        return runUntil([&] {
            QFile file(contracts(laptop) + name);
            return file.open(QIODevice::ReadOnly) && file.readAll() == content;
        });
    }
    const QString id = newTour(studio);
};

} // namespace

TEST_F(DocumentFilesTest, NoFileLeavesItsTour) {
    attach(document(1, "../../../../outside.pdf", "rider.pdf"));
    attach(document(2, "inside.pdf", "rider.pdf"));
    laptop.open(id);
    laptop.change(id, renamed("So that the studio has news"));
    laptop.upload(id);
    studio.open(id);
    EXPECT_TRUE(runUntil([&] { return QFile::exists(contracts(studio) + "inside.pdf"); }));
    EXPECT_FALSE(QFile::exists(studio.file("outside.pdf")));
}

TEST_F(DocumentFilesTest, AFileThatIsAttachedOrReplacedElsewhereArrives) {
    attach({.id = 1});
    laptop.open(id);
    attach(document(1, "rider.pdf", "rider.pdf"));
    laptop.open(id);
    EXPECT_TRUE(arrives("rider.pdf", "%PDF-1.4 rider.pdf"));

    attach(document(1, "rider.pdf", "new.pdf"));
    laptop.open(id);
    EXPECT_TRUE(arrives("rider (2).pdf", "%PDF-1.4 new.pdf"));
    laptop.change(id, renamed("Goes up with the file's name"));
    laptop.upload(id);
    EXPECT_TRUE(uploaded(id)->documents.first()->uploadedFilePath->endsWith("/rider (2).pdf"));
}

TEST_F(DocumentFilesTest, TwoDocumentsMayHaveFilesOfOneName) {
    attach(document(1, "rider.pdf", "rider.pdf"));
    attach(document(2, "rider.pdf", "new.pdf"));
    laptop.open(id);
    EXPECT_TRUE(arrives("rider.pdf", "%PDF-1.4 rider.pdf"));
    EXPECT_TRUE(arrives("rider (2).pdf", "%PDF-1.4 new.pdf"));
}

TEST_F(DocumentFilesTest, ASilentServerHoldsUpNoOtherFile) {
    service.fail("GET /artists/{}", {.held = true, .times = 1});
    attach(document(1, "rider.pdf", "rider.pdf"));
    attach(document(2, "new.pdf", "new.pdf"));
    laptop.open(id);
    EXPECT_TRUE(runUntil([&] { return QDir(contracts(laptop)).count() == 3; })) << "one file beside . and ..";
    service.release();
    EXPECT_TRUE(arrives("rider.pdf", "%PDF-1.4 rider.pdf"));
    EXPECT_TRUE(arrives("new.pdf", "%PDF-1.4 new.pdf"));
}

TEST_F(DocumentFilesTest, ThePageOfALoginIsNoContract) {
    service.fail("GET /artists/{}", {.noJson = true, .times = 1});
    attach(document(1, "rider.pdf", "rider.pdf"));
    laptop.open(id);
    ASSERT_TRUE(runUntil([&] { return service.requests("GET /artists/{}").size() == 1; }));
    runPending();
    EXPECT_FALSE(QFile::exists(contracts(laptop) + "rider.pdf"));
    studio.change(id, renamed("So that the laptop has news"));
    studio.upload(id);
    laptop.open(id);
    EXPECT_TRUE(arrives("rider.pdf", "%PDF-1.4 rider.pdf"));
}

TEST_F(DocumentFilesTest, HalfOfACompressedFileIsNotTakenForTheWhole) {
    const QByteArray rider = QByteArray("Two towels, no brown ones.\n").repeated(200),
                     compressed = qCompress(rider).sliced(4); // behind its size
    PageServer site;
    site.answerTo = [&](const QString &) -> PageServer::Answer {
        if (!site.heads.last().contains("deflate")) return {rider, "text/plain"};
        return {compressed.first(compressed.size() / 2), "text/plain", "200 OK", "Content-Encoding: deflate\r\n"};
    };
    attach({.id = 1, .uploadedFilePath = contracts(studio) + "rider.txt", .fileUrl = site.address("/rider.txt")});
    laptop.open(id);
    EXPECT_TRUE(arrives("rider.txt", rider));
}

TEST(DocumentFileTypeTest, AFileIsWhatItsNameSays) {
    const QByteArray page = "<!DOCTYPE html><html><body>Sign in</body></html>", pdf = "%PDF-1.7\n";
    const QByteArray zip("PK\3\4\24\0\0\0\0\0", 10), ole("\xD0\xCF\x11\xE0\xA1\xB1\x1A\xE1", 8);
    const struct {
        QString name;
        QByteArray content;
        bool isRight;
    } cases[] = {
        {"rider.pdf", pdf, true},
        {"RIDER.PDF", pdf, true},
        {"rider.pdf", page, false},
        {"rider.pdf", R"({"code":"rest_forbidden"})", false},
        {"rider.pdf", "", false},
        {"rider.docx", zip, true},
        {"rider.docx", page, false},
        {"rider.doc", ole, true},
        {"rider.txt", "Six towels", true},
        {"rider.txt", page, false},
        {"rider.html", page, true},
        {"rider", pdf, true},
        {"rider", page, false},
    };
    for (const auto &expected : cases)
        EXPECT_EQ(isOfTypeInName(expected.name, expected.content), expected.isRight)
            << expected.name.toStdString() << ": " << expected.content.toStdString();
}
