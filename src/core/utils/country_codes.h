#pragma once
#include <QString>

// A phone number as found on a web page, in international form when its country (such as "DE") is known.
QString formatPhoneNumber(const QString &number, const QString &country);

// The two-letter code of the country with which a location ends: "DE" for "Berlin, Germany". Empty when it ends with
// none.
QString extractCountryISO(const QString &location);
