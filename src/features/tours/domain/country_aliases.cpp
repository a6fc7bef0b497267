#include "features/tours/domain/country_aliases.h"

const QList<CountryAliases> &countryAliases() {
    static const QList<CountryAliases> all{
        {"United States", {"United States", "USA", "US", "U.S.A.", "America"}},
        {"Canada", {"Canada", "CA"}},
        {"Mexico", {"Mexico", "México", "MX"}},
        {"United Kingdom",
         {"United Kingdom", "UK", "U.K.", "Great Britain", "England", "Scotland", "Wales", "Northern Ireland"}},
        {"Ireland", {"Ireland", "Republic of Ireland", "Eire"}},
        {"Germany", {"Germany", "Deutschland", "DE"}},
        {"France", {"France", "FR"}},
        {"Spain", {"Spain", "España", "ES"}},
        {"Italy", {"Italy", "Italia", "IT"}},
        {"Netherlands", {"Netherlands", "Holland", "NL"}},
        {"Belgium", {"Belgium", "Belgique", "België", "BE"}},
        {"Sweden", {"Sweden", "Sverige", "SE"}},
        {"Norway", {"Norway", "Norge", "NO"}},
        {"Denmark", {"Denmark", "Danmark", "DK"}},
        {"Finland", {"Finland", "Suomi", "FI"}},
        {"Portugal", {"Portugal", "PT"}},
        {"Switzerland", {"Switzerland", "Schweiz", "Suisse", "CH"}},
        {"Austria", {"Austria", "Österreich", "AT"}},
        {"Poland", {"Poland", "Polska", "PL"}},
        {"Czech Republic", {"Czech Republic", "Czechia", "CZ"}},
        {"Hungary", {"Hungary", "Magyarország", "HU"}},
        {"Greece", {"Greece", "Hellas", "GR"}},
        {"Turkey", {"Turkey", "Türkiye", "TR"}},
        {"Russia", {"Russia", "Russian Federation", "RU"}},
        {"Ukraine", {"Ukraine", "UA"}},
        {"Romania", {"Romania", "RO"}},
        {"Bulgaria", {"Bulgaria", "BG"}},
        {"Croatia", {"Croatia", "Hrvatska", "HR"}},
        {"Serbia", {"Serbia", "Srbija", "RS"}},
        {"Slovakia", {"Slovakia", "Slovenská republika", "SK"}},
        {"Slovenia", {"Slovenia", "Slovenija", "SI"}},
        {"Estonia", {"Estonia", "Eesti", "EE"}},
        {"Latvia", {"Latvia", "Latvija", "LV"}},
        {"Lithuania", {"Lithuania", "Lietuva", "LT"}},
        {"Iceland", {"Iceland", "Ísland", "IS"}},
        {"Luxembourg", {"Luxembourg", "LU"}},
        {"Monaco", {"Monaco", "MC"}},
        {"Malta", {"Malta", "MT"}},
        {"Cyprus", {"Cyprus", "CY"}},
        {"Japan", {"Japan", "Nippon", "JP"}},
        {"South Korea", {"South Korea", "Korea", "Republic of Korea", "KR"}},
        {"China", {"China", "PRC", "CN"}},
        {"India", {"India", "Bharat", "IN"}},
        {"Indonesia", {"Indonesia", "ID"}},
        {"Thailand", {"Thailand", "TH"}},
        {"Vietnam", {"Vietnam", "VN"}},
        {"Philippines", {"Philippines", "PH"}},
        {"Malaysia", {"Malaysia", "MY"}},
        {"Singapore", {"Singapore", "SG"}},
        {"Taiwan", {"Taiwan", "TW"}},
        {"Hong Kong", {"Hong Kong", "HK"}},
        {"Israel", {"Israel", "IL"}},
        {"United Arab Emirates", {"United Arab Emirates", "UAE", "Dubai", "Abu Dhabi", "AE"}},
        {"Saudi Arabia", {"Saudi Arabia", "KSA", "SA"}},
        {"Australia", {"Australia", "AU"}},
        {"New Zealand", {"New Zealand", "NZ"}},
        {"Brazil", {"Brazil", "Brasil", "BR"}},
        {"Argentina", {"Argentina", "AR"}},
        {"Chile", {"Chile", "CL"}},
        {"Colombia", {"Colombia", "CO"}},
        {"Peru", {"Peru", "PE"}},
        {"Uruguay", {"Uruguay", "UY"}},
        {"South Africa", {"South Africa", "ZA"}},
        {"Egypt", {"Egypt", "EG"}},
        {"Morocco", {"Morocco", "MA"}},
        {"Nigeria", {"Nigeria", "NG"}},
        {"Kenya", {"Kenya", "KE"}},
        {"Ghana", {"Ghana", "GH"}},
    };
    return all;
}

bool isCountryName(const QString &text) {
    static const QSet<QString> names = [] {
        QSet<QString> all;
        for (const auto &country : countryAliases()) {
            all.insert(country.name);
            all.unite(QSet<QString>(country.aliases.begin(), country.aliases.end()));
        }
        return all.subtract({"Singapore", "Monaco", "Hong Kong", "Luxembourg", "Dubai", "Abu Dhabi"}); // cities as well
    }();
    return names.contains(text);
}
