#pragma once
// The e-mail with which a media outlet gets a press release.
#include "features/mail/domain/compose_address.h"
#include "features/promotion/domain/media_outlets.h"

// What its template is filled in at: "Contact Name", "Your Name" ...
QStringList mediaVariables();

EmailDraft mediaMail(const MediaOutlet &outlet, const Tour &tour, const QString &text);
QString mailKeyOf(const MediaOutlet &outlet, const SavedPressRelease &release); // among the mails of its tour

QString pressReleaseFileName(const Tour &tour);
