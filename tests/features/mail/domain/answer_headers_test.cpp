#include "features/mail/domain/answer_headers.h"

#include <gtest/gtest.h>

#include <random>

namespace {

TEST(AnswerHeaders, AnAddressSpeaksForTheVenueWhereNotEverybodyMayHaveOne) {
    const struct {
        const char *what;
        QString venue;
        QList<VenueMessage> messages;
        QString other;
    } cases[]{
        {"the artist has the same mail service",
         "hall@gmail.example",
         {{.isFromMe = true, .messageId = "1", .recipients = {"hall@gmail.example"}},
          {.messageId = "2", .authorAddress = "tom@gmail.example", .references = {"1"}},
          {.isFromMe = true,
           .messageId = "3",
           .recipients = {"hall@gmail.example", "tom@gmail.example", "ruth@gmail.example"}},
          {.messageId = "4", .authorAddress = "ruth@gmail.example", .references = {"3"}}},
         "tom@gmail.example"},
        {"the user's partner got the inquiry, too",
         "booking@hall.example",
         {{.isFromMe = true, .messageId = "1", .recipients = {"booking@hall.example", "hannah@home.example"}},
          {.messageId = "2", .authorAddress = "Sam@hall.example", .references = {"1"}},
          {.messageId = "3", .authorAddress = "hannah@home.example", .references = {"1"}}},
         "Sam@hall.example"},
        {"a colleague wrote first",
         "booking@hall.example",
         {{.messageId = "1", .authorAddress = "sam@hall.example", .recipients = {"booking@hall.example"}}},
         "sam@hall.example"},
        {"the user added a colleague whom the venue had named",
         "booking@hall.example",
         {{.isFromMe = true, .messageId = "1", .recipients = {"booking@hall.example"}},
          {.messageId = "2", .references = {"1"}},
          {.isFromMe = true, .messageId = "3", .recipients = {"kim@hall.example", "booking@hall.example"}},
          {.messageId = "4", .authorAddress = "kim@hall.example", .references = {"3"}}},
         "kim@hall.example"},
        {"the user added another venue of the house",
         "booking@hall.example",
         {{.isFromMe = true, .messageId = "1", .recipients = {"booking@hall.example"}},
          {.messageId = "2", .references = {"1"}},
          {.isFromMe = true, .messageId = "3", .recipients = {"booking@hall.example", "cellar@hall.example"}},
          {.messageId = "4", .authorAddress = "cellar@hall.example", .references = {"3"}}},
         ""},
        {"another venue of the house wrote first",
         "booking@hall.example",
         {{.messageId = "1", .authorAddress = "cellar@hall.example"},
          {.isFromMe = true, .messageId = "2", .recipients = {"booking@hall.example"}}},
         ""},
        {"whoever books another venue of the tour answers for this one, too",
         "booking@hall.example",
         {{.isFromMe = true, .messageId = "1", .recipients = {"booking@hall.example"}},
          {.messageId = "2", .authorAddress = "cellar@hall.example", .references = {"1"}}},
         "cellar@hall.example"},
        {"or is copied in by its people",
         "booking@hall.example",
         {{.messageId = "1", .recipients = {"cellar@hall.example"}},
          {.messageId = "2", .authorAddress = "cellar@hall.example", .references = {"1"}}},
         "cellar@hall.example"},
        {"the venue had another address before",
         "kim@hall.example",
         {{.isFromMe = true, .messageId = "1", .recipients = {"booking@hall.example"}},
          {.messageId = "2", .references = {"1"}},
          {.messageId = "3", .authorAddress = "booking@hall.example", .references = {"1"}}},
         "booking@hall.example"},
        {"the venue copied in its promoter",
         "booking@hall.example",
         {{.messageId = "1", .recipients = {"pat@promoter.example"}},
          {.messageId = "2", .authorAddress = "pat@promoter.example", .references = {"1"}}},
         "pat@promoter.example"},
        {"who shows the answer to somebody else",
         "booking@hall.example",
         {{.messageId = "1", .recipients = {"pat@promoter.example"}},
          {.isFromMe = true, .messageId = "2", .recipients = {"booking@hall.example", "pat@promoter.example"}},
          {.messageId = "3", .authorAddress = "tom@paper.example", .references = {"2"}}},
         ""},
        {"one of the two is the address of the whole band",
         "booking@hall.example",
         {{.messageId = "1", .recipients = {"pat@promoter.example", "info@band.example"}, .isIndirect = true},
          {.isFromMe = true, .messageId = "2", .recipients = {"booking@hall.example", "info@band.example"}},
          {.messageId = "3", .authorAddress = "ruth@home.example", .references = {"2"}},
          {.messageId = "4", .authorAddress = "info@band.example", .references = {"1"}}},
         ""},
        {"the artist brought them together, and is asked aside",
         "booking@hall.example",
         {{.messageId = "1", .authorAddress = "ruth@band.example", .recipients = {"booking@hall.example"}},
          {.messageId = "2", .recipients = {"ruth@band.example"}, .references = {"1"}},
          {.isFromMe = true, .messageId = "3", .recipients = {"ruth@band.example"}},
          {.messageId = "4", .authorAddress = "ruth@band.example", .references = {"3"}}},
         ""},
    };
    for (const auto &[what, venue, messages, other] : cases)
        EXPECT_EQ(answerTo({.messages = messages}, venue, {"cellar@hall.example"}).recipients,
                  other.isEmpty() ? venue : venue + ", " + other)
            << what;
}

// Random e-mails between a user, a venue and others, of which the user's mailbox has a part.
class Exchange {
public:
    explicit Exchange(unsigned seed) : random(seed) {}

    void goOn() {
        const QString writer = oneOf(got.isEmpty() ? QStringList{user, venue} : got.keys());
        const Message answered = got.value(writer).isEmpty() ? Message() : messages[oneOf(got[writer])];
        QStringList to{answered.from};
        if (oneOf(QList{true, false})) to << answered.to;
        if (got.isEmpty()) to << (writer == user ? venue : oneOf(QStringList{user, band}));
        if (isOfVenue(writer)) to << oneOf(QStringList{"", "", "", colleague, partner, promoter, band});
        if (writer == user) to << oneOf(QStringList{"", "", venue, otherVenue, band, member, promoter});
        to.removeIf([&writer](const QString &each) { return each.isEmpty() || each == writer; });
        if (to.isEmpty()) return;
        QSet<QString> readers{writer};
        for (const QString &each : to) readers.unite(each == band ? QSet{user, member} : QSet{each});
        for (const QString &each : readers) got[each] << messages.size();
        if (isOfVenue(writer)) addressed.unite({to.begin(), to.end()});
        const QString id = QString::number(messages.size());
        if (readers.contains(user)) show(id, writer, to, answered.references);
        messages.append({writer, to, answered.references + QStringList(id)});
    }
    bool mayReadAnswers(const QString &address) const { return isOfVenue(address) || addressed.contains(address); }

    const QString venue = "booking@hall.example";
    EmailThread thread; // as the user has it

private:
    struct Message {
        QString from;
        QStringList to, references; // also to itself
    };
    template<class T> T oneOf(const QList<T> &choice) { return choice[qsizetype(random() % size_t(choice.size()))]; }
    bool isOfVenue(const QString &who) const { return who == venue || who == colleague || who == partner; }
    void show(const QString &id, const QString &from, QStringList to, const QStringList &references) {
        const bool isFromMe = from == user, isNamed = to.removeAll(user) > 0;
        thread.messages << VenueMessage{.isFromMe = isFromMe,
                                        .messageId = id,
                                        .authorAddress = isFromMe || from == venue ? QString() : from,
                                        .recipients = to,
                                        .isIndirect = !isFromMe && !isNamed,
                                        .references = references};
    }

    const QString user = "mara@mail.example", colleague = "kim@hall.example", partner = "sam@home.example",
                  promoter = "pat@promoter.example", otherVenue = "booking@club.example", band = "info@band.example",
                  member = "ruth@home.example";
    std::mt19937 random;
    QList<Message> messages;
    QMap<QString, QList<qsizetype>> got; // or written
    QSet<QString> addressed;             // by the venue
};

TEST(AnswerHeaders, WhomTheVenueDoesNotKnowNeverGetsAnAnswerToIt) {
    for (unsigned seed = 0; seed < 500; ++seed) {
        Exchange exchange(seed);
        for (int i = 0; i < 9; ++i) {
            exchange.goOn();
            const QStringList all = answerTo(exchange.thread, exchange.venue).recipients.split(", ");
            ASSERT_EQ(all.first(), exchange.venue);
            ASSERT_TRUE(exchange.mayReadAnswers(all.last())) << all.last() << ", in exchange " << seed;
        }
    }
}

} // namespace
