#pragma once
// The e-mail that asks a venue for its answers: a link to the form of this show on the public web site.
#include "core/utils/date_format.h"
#include "features/inquiries/domain/open_inquiries.h"
#include "features/mail/domain/compose_address.h"

// pattern: "https://www.velquarin.example/advance/?tour_id={tour}&token={token}"
QString advanceFormAddress(const QString &pattern, const QString &tourId, const QString &token);

// It names the confirmed nights at the venue that aren't over.
EmailDraft advanceRequest(const Inquiry &show, const Tour &tour, const QString &formAddress, QDate today,
                          const DateFormat &format);
