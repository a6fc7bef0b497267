#pragma once
// Where the links of a template may lead.
#include <QString>

bool isSafeLink(const QString &address);   // a page, an e-mail address or a phone; no script and no file
QString linkAddress(const QString &entry); // "velquarin.example" as https, "jane@venue.example" as mailto
