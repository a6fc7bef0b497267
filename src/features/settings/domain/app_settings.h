#pragma once
#include "core/values/records.h"
#include "features/guests/domain/guest.h"

#include <any>

struct AdvanceTemplate;
struct Artist;
struct SignedContract;

// The settings of one account, with the values of a new one.
struct AppSettings {
    std::optional<QString> emailProvider; // "Gmail", "Outlook", "Yahoo" or "Default App"
    QString dateFormat = "MMM d, yyyy";   // see DateFormat
    bool notificationsEnabled = false;
    bool isArtistBooking = true; // the user books as the artist, not as a manager
    std::optional<QString> signaturePath;
    QString themeMode = "dark"; // contains "dark", "light" or "system"
    double fuelPrice = 1.3;     // per litre
    bool showsFuelPerGallon = false; // on this machine alone
    QString vehicleType = "Tour Bus/Van";

    // What guests may see and change where nothing else is said.
    bool allowGuestFinancials = true;
    bool allowGuestContracts = true;
    bool isReadOnlyMode = false;
    bool allowPromote = true;
    bool allowPlan = true;
    bool allowVenueManagement = true;
    bool allowMediaManagement = true;
    bool allowEmailTemplates = true;
    bool allowTourItinerary = true;

    bool showBulkEmailWarning = true;
    bool onboardingCompleted = false;
    Records<Artist> artists;
    QString defaultTourSortOrder = "dateCreated"; // a name of TourSortOrder
    QString defaultItineraryView = "calendar";
    Records<AdvanceTemplate> advanceTemplates;
    Records<SignedContract> signedContracts; // by the user himself
    PermissionsByTour tourPermissions; // comes from the web service alone

    // The user's own e-mail templates by role; without one the built-in text serves.
    std::optional<QString> customBookingTemplateArtist;
    std::optional<QString> customBookingTemplateManager;
    std::optional<QString> customMediaTemplateArtist;
    std::optional<QString> customMediaTemplateManager;
    std::optional<QString> customContractTemplateArtist;
    std::optional<QString> customContractTemplateManager;
    std::optional<QString> customInvoiceTemplateArtist;
    std::optional<QString> customInvoiceTemplateManager;

    // Under the names that the preferences and the web service have in common. What comes from one side alone is not
    // written.
    static AppSettings fromMap(const Json &map); // throws ReadError
    JsonObject toMap() const;
    static QString keyOf(const std::any &setting); // keyOf(&AppSettings::dateFormat)
    bool operator==(const AppSettings &) const = default;
};
