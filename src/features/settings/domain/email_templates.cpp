#include "features/settings/domain/email_templates.h"

#include "features/shared/domain/delta_reader.h"

namespace {

struct Texts {
    const char *artist, *manager;
    OwnTemplate ownOfArtist, ownOfManager;
    const char *noteTitle;
};

const Texts texts[]{
    {"<p>Hi Contact Name,<br/><br/>"
     "I'm Artist Name and I'm booking a tour from Start Date to End Date. I would love to play at Venue "
     "Name.<br/><br/>"
     "Are you accepting submissions? If so, could you let us know what dates you might have available "
     "during that period?<br/><br/>"
     "Thanks,<br/>"
     "Artist Name</p>",
     "<p>Hi Contact Name,<br/><br/>"
     "We're booking a tour for Artist Name from Start Date to End Date and would love to play at your "
     "venue, Venue Name.<br/><br/>"
     "Are you accepting submissions? If so, could you let us know what dates you might have available "
     "during that period?<br/><br/>"
     "Thanks,<br/>"
     "Artist Name</p>",
     &AppSettings::customBookingTemplateArtist, &AppSettings::customBookingTemplateManager, "Venue Email Template"},
    {"<p>Hi Contact Name,<br/><br/>"
     "I'm Artist Name and I'm very excited about our upcoming show in your area. I'd love to be "
     "considered for any features or event listings. I have attached our official press release for your "
     "convenience.<br/><br/>"
     "Thank you for your time and consideration.<br/><br/>"
     "Best regards,<br/>"
     "Artist Name</p>",
     "<p>Hi Contact Name,<br/><br/>"
     "My name is Your Name and I'm handling press for the artist Artist Name.<br/><br/>"
     "We're very excited about their upcoming show in your area and would love to be considered for any "
     "features or event listings. I have attached our official press release for your "
     "convenience.<br/><br/>"
     "Thank you for your time and consideration.<br/><br/>"
     "Best regards,<br/>"
     "Your Name</p>",
     &AppSettings::customMediaTemplateArtist, &AppSettings::customMediaTemplateManager, "Media Email Template"},
    {"<p>Hi Contact Name,<br/><br/>"
     "Please find the Document Name attached for your review and signature regarding our show on Show "
     "Date.<br/><br/>"
     "Let me know if you have any questions.<br/><br/>"
     "Best regards,<br/>"
     "Artist Name</p>",
     "<p>Hi Contact Name,<br/><br/>"
     "Please find the Document Name attached for your review and signature regarding our show on Show "
     "Date.<br/><br/>"
     "Let me know if you have any questions.<br/><br/>"
     "Best regards,<br/>"
     "Booking Agent Name</p>",
     &AppSettings::customContractTemplateArtist, &AppSettings::customContractTemplateManager,
     "Contract Email Template"},
    {"<p>Dear Contact Name,<br/><br/>"
     "Please find attached Invoice #Invoice Number for a total of $Total Amount.<br/>"
     "This invoice was issued on Invoice Date and is due on Due Date.<br/><br/>"
     "Thank you for your business.<br/><br/>"
     "Best regards,<br/>"
     "Artist Name</p>",
     "<p>Dear Contact Name,<br/><br/>"
     "Please find attached Invoice #Invoice Number for a total of $Total Amount.<br/>"
     "This invoice was issued on Invoice Date and is due on Due Date.<br/><br/>"
     "Thank you for your business.<br/><br/>"
     "Best regards,<br/>"
     "Booking Agent Name</p>",
     &AppSettings::customInvoiceTemplateArtist, &AppSettings::customInvoiceTemplateManager, "Invoice Email Template"},
};

} // namespace

bool isBlankTemplate(const QString &text) {
    return std::ranges::all_of(readStored(text), [](const DeltaLine &line) { return line.text().trimmed().isEmpty(); });
}

QString emailTemplate(EmailKind kind, bool isArtist, const std::optional<AppSettings> &settings) {
    const Texts &text = texts[size_t(kind)];
    if (settings) {
        const auto &own = *settings.*ownTemplate(kind, isArtist);
        if (own && !isBlankTemplate(*own)) return *own;
    }
    return QString::fromUtf8(isArtist ? text.artist : text.manager);
}

EmailTemplates emailTemplates(bool isArtist, const std::optional<AppSettings> &settings) {
    EmailTemplates templates;
    for (const auto kind : allEmailKinds) templates.insert(kind, emailTemplate(kind, isArtist, settings));
    return templates;
}

QStringList templateVariables(EmailKind kind) {
    QStringList variables{"Contact Name", "Artist Name", "Your Name", "Booking Agent Name"};
    if (kind == EmailKind::Contract) return variables << "Document Name";
    if (kind == EmailKind::Invoice)
        return variables << "Invoice Number" << "Total Amount" << "Invoice Date" << "Due Date";
    variables += QStringList{"Start Date", "End Date"};
    return kind == EmailKind::Booking ? variables << "Venue Name" : variables; // a media outlet has none
}

OwnTemplate ownTemplate(EmailKind kind, bool isArtist) {
    const Texts &text = texts[size_t(kind)];
    return isArtist ? text.ownOfArtist : text.ownOfManager;
}

QString templateNoteTitle(EmailKind kind) { return QString::fromLatin1(texts[size_t(kind)].noteTitle); }
