#pragma once
// The texts with which e-mails to venues, media and clients begin, until the user writes own ones.
#include "features/settings/domain/app_settings.h"

#include <QMap>

enum class EmailKind { Booking, Media, Contract, Invoice };

// The user's own template of the kind and role, else the built-in one. HTML with names such as "Contact Name" in place
// of what is filled in.
QString emailTemplate(EmailKind kind, bool isArtist, const std::optional<AppSettings> &settings = {});

// Nothing to read is left of it: it means the default then, whatever an emptied editor has stored.
bool isBlankTemplate(const QString &text);

// A tour keeps its own copy as a note under this title.
QString templateNoteTitle(EmailKind kind);
constexpr std::array allEmailKinds{EmailKind::Booking, EmailKind::Media, EmailKind::Contract, EmailKind::Invoice};

using EmailTemplates = QMap<EmailKind, QString>;
EmailTemplates emailTemplates(bool isArtist, const std::optional<AppSettings> &settings = {}); // of all kinds

QStringList templateVariables(EmailKind kind); // what may be filled in, in the order in which it is offered

// The setting that holds the user's own one.
using OwnTemplate = std::optional<QString> AppSettings::*;
OwnTemplate ownTemplate(EmailKind kind, bool isArtist);
