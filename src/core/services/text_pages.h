#pragma once
// The pages of documents that are mostly text: press releases, contracts.
#include "core/typesetting/typeset_document.h"

struct Signature {
    QImage picture;
    QString signer;
    QString date;
};

TypesetDocument pressReleasePages(const QString &title, const QString &text);
TypesetDocument legalDocumentPages(const QString &name, const QString &text, const std::optional<Signature> &signature);

QString withPlainQuotes(QString text); // and dashes
