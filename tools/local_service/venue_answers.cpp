#include "local_service/venue_answers.h"

#include "local_service/mail_message.h"
#include "local_service/variety.h"

#include "core/values/ids.h"

#include <QBuffer>
#include <QPainter>
#include <QPdfWriter>
#include <QRegularExpression>

namespace local_service {

namespace {

QByteArray asPdf(const QString &text) {
    QByteArray file;
    QBuffer buffer(&file);
    buffer.open(QIODevice::WriteOnly);
    QPdfWriter writer(&buffer);
    writer.setPageSize(QPageSize(QPageSize::A5));
    QPainter(&writer).drawText(QRect(0, 0, writer.width(), writer.height()), Qt::TextWordWrap, text);
    return file;
}

// The mailbox has it in a thread of its own.
Mail returned(const Mail &mail, const QString &address) {
    const QString id = randomUuid().remove('-').left(16);
    const QStringList text{"Address not found", "Your message wasn't delivered to " + address +
                                                    " because the address couldn't be found, or can't receive mail."};
    return {.id = id,
            .thread = id,
            .from = "Mail Delivery Subsystem <mailer-daemon@mail.example>",
            .to = mail.from,
            .subject = "Delivery Status Notification (Failure)",
            .sentAt = mail.sentAt + 2000,
            .html = asHtml(text).toUtf8(),
            .answered = mail.id,
            .isAutomatic = true,
            .returned = mail.raw};
}

} // namespace

std::optional<Mail> answerTo(const Mail &inquiry) {
    static const QRegularExpression address("[^\\s<>,\"]+@([^\\s<>,\"]+)");
    const auto venue = address.match(inquiry.to);
    const QByteArray text = (inquiry.to + inquiry.subject).toUtf8();
    const Variety vary(qChecksum(text), quint32(inquiry.html.size()));
    if (!venue.hasMatch()) return {};
    if (vary.between(1, 5, 1) == 5) // some never answer, and some have moved
        return vary.between(1, 2, 4) == 1 ? std::nullopt : std::optional(returned(inquiry, venue.captured(0)));

    Mail answer;
    answer.id = randomUuid().remove('-').left(16);
    answer.thread = inquiry.thread;
    answer.from = "The Programme Team <" + venue.captured(0) + '>';
    answer.to = inquiry.from;
    answer.subject = inquiry.subject.startsWith("Re: ") ? inquiry.subject : "Re: " + inquiry.subject;
    answer.sentAt = inquiry.sentAt + vary.between(10, 60, 2) * 1000;
    QStringList paragraphs;
    const bool isAsked = inquiry.subject.startsWith("Booking Inquiry"); // else the date is agreed, or this goes on
    switch (isAsked ? vary.between(1, 3, 3) : 0) {
    case 0:
        paragraphs << "Hello,"
                   << "thank you, that's all we need for now. We'll come back to you should anything be missing."
                   << "Best wishes";
        break;
    case 1:
        paragraphs << "Hello,"
                   << "thanks for writing. We like what we hear, and that week still has two free evenings. What does "
                      "the band need on stage? Our own equipment is in the list below."
                   << "Best wishes,\nthe programme team";
        answer.attachments << Attachment{
            "Stage & sound.pdf", "application/pdf",
            asPdf("Stage & sound\n\nStage 8 x 6 m\n32 channels, 6 monitors\n2 x 16 A and 1 x 32 A")};
        break;
    case 2:
        paragraphs << "Hi,"
                   << "we are full until the autumn, I'm afraid. Do ask again for next year!"
                   << "All the best";
        break;
    default:
        answer.from = "Sam Okafor <sam.okafor@" + venue.captured(1) + '>';
        paragraphs << "Hello,"
                   << "my colleague passed your e-mail on to me, since I do the bookings. Based on what you wrote: the "
                      "weekend would work. How many people do you usually draw?"
                   << "Sam";
    }
    writeAnswer(answer, paragraphs, inquiry);
    return answer;
}

} // namespace local_service
