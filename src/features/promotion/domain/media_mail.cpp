#include "features/promotion/domain/media_mail.h"

#include "core/utils/file_name.h"
#include "features/mail/domain/mail_template.h"
#include "features/tours/domain/press_release.h"
#include "features/tours/domain/venue_findings.h"

QStringList mediaVariables() { return {"Contact Name", "Your Name", "Artist Name", "Document Name"}; }

EmailDraft mediaMail(const MediaOutlet &outlet, const Tour &tour, const QString &text) {
    const QString firstName = personIn(outlet.contactFirstName);
    const QString outletName = outlet.name.isEmpty() ? "there" : outlet.name;
    TemplateWords words{.variables = tourVariables(tour),
                        .greeting = firstName.isEmpty() ? "Hey there," : "Hi " + firstName};
    words.variables.insert(
        {{"Contact Name", firstName.isEmpty() ? outletName : firstName}, {"Document Name", "Press Release"}});
    return {.recipient = outlet.email.value_or(QString()),
            .subject = "Music Submission: " + tour.artist,
            .body = filledTemplate(text, words),
            .tourId = tour.id};
}

QString mailKeyOf(const MediaOutlet &outlet, const SavedPressRelease &release) {
    return outlet.type + '/' + outlet.name + '/' + QString::number(release.id);
}

QString pressReleaseFileName(const Tour &tour) { return "Press-Release-" + fileNamePart(tour.artist, "") + ".pdf"; }
