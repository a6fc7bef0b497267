#include "features/settings/domain/app_settings.h"

#include "core/values/fields.h"
#include "features/artists/domain/artist.h"
#include "features/settings/domain/advance_template.h"
#include "features/settings/domain/signed_contract.h"

namespace {

std::optional<bool> flag(const Json &value) {
    if (value.isBool()) return value.toBool();
    if (value.isText()) return value.toString().toLower() == u"true" || value.toString() == u"1";
    if (value.isNumber()) return value.toReal() == 1;
    return {};
}

const Fields<AppSettings> &fields() { // others ask for keys before the program has begun
    static const Fields<AppSettings> all{
        {"emailProvider", &AppSettings::emailProvider, as::strictText},
        {"dateFormat", &AppSettings::dateFormat, as::strictText},
        {"notificationsEnabled", &AppSettings::notificationsEnabled, flag},
        {"isArtistBooking", &AppSettings::isArtistBooking, flag},
        {"signaturePath", &AppSettings::signaturePath, as::strictText},
        {"themeMode", &AppSettings::themeMode, as::strictText},
        {"fuelPrice", &AppSettings::fuelPrice, as::number},
        {"vehicleType", &AppSettings::vehicleType, as::strictText},
        {"allowGuestFinancials", &AppSettings::allowGuestFinancials, flag},
        {"allowGuestContracts", &AppSettings::allowGuestContracts, flag},
        {"allowPromote", &AppSettings::allowPromote, flag},
        {"allowPlan", &AppSettings::allowPlan, flag},
        {"allowVenueManagement", &AppSettings::allowVenueManagement, flag},
        {"allowMediaManagement", &AppSettings::allowMediaManagement, flag},
        {"allowEmailTemplates", &AppSettings::allowEmailTemplates, flag},
        {"allowTourItinerary", &AppSettings::allowTourItinerary, flag},
        {"showBulkEmailWarning", &AppSettings::showBulkEmailWarning, flag},
        {"customBookingTemplateArtist", &AppSettings::customBookingTemplateArtist, as::strictText},
        {"customBookingTemplateManager", &AppSettings::customBookingTemplateManager, as::strictText},
        {"customMediaTemplateArtist", &AppSettings::customMediaTemplateArtist, as::strictText},
        {"customMediaTemplateManager", &AppSettings::customMediaTemplateManager, as::strictText},
        {"customContractTemplateArtist", &AppSettings::customContractTemplateArtist, as::strictText},
        {"customContractTemplateManager", &AppSettings::customContractTemplateManager, as::strictText},
        {"customInvoiceTemplateArtist", &AppSettings::customInvoiceTemplateArtist, as::strictText},
        {"customInvoiceTemplateManager", &AppSettings::customInvoiceTemplateManager, as::strictText},
        {"isReadOnlyMode", &AppSettings::isReadOnlyMode, flag},
        {"onboardingCompleted", &AppSettings::onboardingCompleted, flag},
        {"artists", &AppSettings::artists, as::records<Artist>("artists")},
        {"advanceTemplates", &AppSettings::advanceTemplates, as::records<AdvanceTemplate>("advance templates")},
        {"defaultTourSortOrder", &AppSettings::defaultTourSortOrder, as::strictText},
        {"defaultItineraryView", &AppSettings::defaultItineraryView, as::strictText},
        {"signedContracts", &AppSettings::signedContracts, as::records<SignedContract>("signed contracts")},
    };
    return all;
}

} // namespace

AppSettings AppSettings::fromMap(const Json &map) {
    AppSettings settings = fields().read(map);
    settings.tourPermissions = PermissionsByTour::read(map[u"tour_permissions"]).value_or(PermissionsByTour());
    return settings;
}

JsonObject AppSettings::toMap() const { return fields().write(*this); }

QString AppSettings::keyOf(const std::any &setting) { return fields().keyOf(setting); }
