#pragma once
// What a main account lets a guest see and change. A Flag is a bool, or a std::optional<bool> where a right may be
// unset.
#include <QStringView>

#include <array>

template<class Flag> struct GuestRights {
    Flag allowFinancials{}; // invoices and prices
    Flag allowContracts{};
    Flag allowPromote{};
    Flag allowPlan{};
    Flag allowVenueManagement{};
    Flag allowMediaManagement{};
    Flag allowEmailTemplates{};
    Flag allowTourItinerary{};

    bool operator==(const GuestRights &) const = default;
};

// Each right with the key under which the web service knows it:
//     for (const auto &[key, right] : guestRights<bool>) map.set(key.toString(), guest.*right);
template<class Flag> struct GuestRight {
    QStringView key;
    Flag GuestRights<Flag>::*right;
};
template<class Flag>
inline constexpr std::array guestRights{
    GuestRight<Flag>{u"allow_financials", &GuestRights<Flag>::allowFinancials},
    GuestRight<Flag>{u"allow_contracts", &GuestRights<Flag>::allowContracts},
    GuestRight<Flag>{u"allow_promote", &GuestRights<Flag>::allowPromote},
    GuestRight<Flag>{u"allow_plan", &GuestRights<Flag>::allowPlan},
    GuestRight<Flag>{u"allow_venue_management", &GuestRights<Flag>::allowVenueManagement},
    GuestRight<Flag>{u"allow_media_management", &GuestRights<Flag>::allowMediaManagement},
    GuestRight<Flag>{u"allow_email_templates", &GuestRights<Flag>::allowEmailTemplates},
    GuestRight<Flag>{u"allow_tour_itinerary", &GuestRights<Flag>::allowTourItinerary},
};
