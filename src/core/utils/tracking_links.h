#pragma once
// Marks links to the product's own site as opened from the application: "source=app", also in the page that they lead
// on to.
#include <QUrl>

QUrl withTracking(const QUrl &address, const QString &siteDomain); // other sites' addresses stay as they are
