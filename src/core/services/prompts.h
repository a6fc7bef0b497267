#pragma once
// What is sent to the AI endpoint, to the letter: its answers depend on every word and blank.
#include <QHash>
#include <QString>

namespace prompts {

extern const QString showPressRelease;
extern const QString tourPressRelease;
extern const QString pressReleaseTemplate;
extern const QString legalDocument;
extern const QString showDescription;
extern const QString mediaContact;
extern const QString localMedia;
extern const QString surroundings;
extern const QString bookingContact;
extern const QString bandContacts;
extern const QString capacities;
extern const QString tourCities;
extern const QString tourLength;
extern const QString contactSection;
extern const QString noContactSection;

} // namespace prompts

// Puts values in the place of their {names}. A line that holds nothing else is left empty when its value is.
QString fillIn(const QString &prompt, const QHash<QString, QString> &values);
