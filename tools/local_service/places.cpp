#include "local_service/places.h"

#include <QtMath>

namespace local_service {

const QList<Place> &places() {
    static const QList<Place> all{
        {"London", "England", "United Kingdom", {51.5074, -0.1278}},
        {"Manchester", "England", "United Kingdom", {53.4808, -2.2426}},
        {"Leeds", "England", "United Kingdom", {53.8008, -1.5491}},
        {"Sheffield", "England", "United Kingdom", {53.3811, -1.4701}},
        {"Bristol", "England", "United Kingdom", {51.4545, -2.5879}},
        {"Brighton", "England", "United Kingdom", {50.8225, -0.1372}},
        {"Newcastle upon Tyne", "England", "United Kingdom", {54.9783, -1.6178}},
        {"Birmingham", "England", "United Kingdom", {52.4862, -1.8904}},
        {"Nottingham", "England", "United Kingdom", {52.9548, -1.1581}},
        {"Glasgow", "Scotland", "United Kingdom", {55.8642, -4.2518}},
        {"Edinburgh", "Scotland", "United Kingdom", {55.9533, -3.1883}},
        {"Cardiff", "Wales", "United Kingdom", {51.4816, -3.1791}},
        {"Belfast", "Northern Ireland", "United Kingdom", {54.5973, -5.9301}},
        {"Dublin", "Leinster", "Ireland", {53.3498, -6.2603}},
        {"Cork", "Munster", "Ireland", {51.8985, -8.4756}},
        {"Galway", "Connacht", "Ireland", {53.2707, -9.0568}},
        {"Berlin", "Berlin", "Germany", {52.5200, 13.4050}},
        {"Hamburg", "Hamburg", "Germany", {53.5511, 9.9937}},
        {"Cologne", "North Rhine-Westphalia", "Germany", {50.9375, 6.9603}},
        {"Leipzig", "Saxony", "Germany", {51.3397, 12.3731}},
        {"Dresden", "Saxony", "Germany", {51.0504, 13.7373}},
        {"Munich", "Bavaria", "Germany", {48.1351, 11.5820}},
        {"Nuremberg", "Bavaria", "Germany", {49.4521, 11.0767}},
        {"Stuttgart", "Baden-Württemberg", "Germany", {48.7758, 9.1829}},
        {"Frankfurt", "Hesse", "Germany", {50.1109, 8.6821}},
        {"Bremen", "Bremen", "Germany", {53.0793, 8.8017}},
        {"Vienna", "Vienna", "Austria", {48.2082, 16.3738}},
        {"Graz", "Styria", "Austria", {47.0707, 15.4395}},
        {"Zurich", "Zurich", "Switzerland", {47.3769, 8.5417}},
        {"Bern", "Bern", "Switzerland", {46.9480, 7.4474}},
        {"Lausanne", "Vaud", "Switzerland", {46.5197, 6.6323}},
        {"Amsterdam", "North Holland", "Netherlands", {52.3676, 4.9041}},
        {"Utrecht", "Utrecht", "Netherlands", {52.0907, 5.1214}},
        {"Rotterdam", "South Holland", "Netherlands", {51.9244, 4.4777}},
        {"Groningen", "Groningen", "Netherlands", {53.2194, 6.5665}},
        {"Antwerp", "Flanders", "Belgium", {51.2194, 4.4025}},
        {"Ghent", "Flanders", "Belgium", {51.0543, 3.7174}},
        {"Brussels", "Brussels", "Belgium", {50.8503, 4.3517}},
        {"Paris", "Île-de-France", "France", {48.8566, 2.3522}},
        {"Lyon", "Auvergne-Rhône-Alpes", "France", {45.7640, 4.8357}},
        {"Nantes", "Pays de la Loire", "France", {47.2184, -1.5536}},
        {"Rennes", "Brittany", "France", {48.1173, -1.6778}},
        {"Lille", "Hauts-de-France", "France", {50.6292, 3.0573}},
        {"Bordeaux", "Nouvelle-Aquitaine", "France", {44.8378, -0.5792}},
        {"Toulouse", "Occitanie", "France", {43.6047, 1.4442}},
        {"Strasbourg", "Grand Est", "France", {48.5734, 7.7521}},
        {"Madrid", "Community of Madrid", "Spain", {40.4168, -3.7038}},
        {"Barcelona", "Catalonia", "Spain", {41.3874, 2.1686}},
        {"Valencia", "Valencian Community", "Spain", {39.4699, -0.3763}},
        {"Seville", "Andalusia", "Spain", {37.3891, -5.9845}},
        {"Granada", "Andalusia", "Spain", {37.1773, -3.5986}},
        {"Bilbao", "Basque Country", "Spain", {43.2630, -2.9350}},
        {"Lisbon", "Lisbon", "Portugal", {38.7223, -9.1393}},
        {"Porto", "Norte", "Portugal", {41.1579, -8.6291}},
        {"Milan", "Lombardy", "Italy", {45.4642, 9.1900}},
        {"Turin", "Piedmont", "Italy", {45.0703, 7.6869}},
        {"Bologna", "Emilia-Romagna", "Italy", {44.4949, 11.3426}},
        {"Florence", "Tuscany", "Italy", {43.7696, 11.2558}},
        {"Rome", "Lazio", "Italy", {41.9028, 12.4964}},
        {"Copenhagen", "Capital Region", "Denmark", {55.6761, 12.5683}},
        {"Aarhus", "Central Denmark", "Denmark", {56.1629, 10.2039}},
        {"Odense", "Southern Denmark", "Denmark", {55.4038, 10.4024}},
        {"Stockholm", "Stockholm", "Sweden", {59.3293, 18.0686}},
        {"Gothenburg", "Västra Götaland", "Sweden", {57.7089, 11.9746}},
        {"Malmö", "Skåne", "Sweden", {55.6050, 13.0038}},
        {"Uppsala", "Uppsala", "Sweden", {59.8586, 17.6389}},
        {"Oslo", "Oslo", "Norway", {59.9139, 10.7522}},
        {"Bergen", "Vestland", "Norway", {60.3913, 5.3221}},
        {"Trondheim", "Trøndelag", "Norway", {63.4305, 10.3951}},
        {"Helsinki", "Uusimaa", "Finland", {60.1699, 24.9384}},
        {"Tampere", "Pirkanmaa", "Finland", {61.4978, 23.7610}},
        {"Reykjavík", "Capital Region", "Iceland", {64.1466, -21.9426}},
        {"Warsaw", "Masovia", "Poland", {52.2297, 21.0122}},
        {"Kraków", "Lesser Poland", "Poland", {50.0647, 19.9450}},
        {"Wrocław", "Lower Silesia", "Poland", {51.1079, 17.0385}},
        {"Prague", "Prague", "Czech Republic", {50.0755, 14.4378}},
        {"Brno", "South Moravia", "Czech Republic", {49.1951, 16.6068}},
        {"Budapest", "Budapest", "Hungary", {47.4979, 19.0402}},
        {"Ljubljana", "Central Slovenia", "Slovenia", {46.0569, 14.5058}},
        {"Zagreb", "Zagreb", "Croatia", {45.8150, 15.9819}},
        {"New York", "New York", "USA", {40.7128, -74.0060}},
        {"Brooklyn", "New York", "USA", {40.6782, -73.9442}},
        {"Boston", "Massachusetts", "USA", {42.3601, -71.0589}},
        {"Philadelphia", "Pennsylvania", "USA", {39.9526, -75.1652}},
        {"Washington", "District of Columbia", "USA", {38.9072, -77.0369}},
        {"Pittsburgh", "Pennsylvania", "USA", {40.4406, -79.9959}},
        {"Cleveland", "Ohio", "USA", {41.4993, -81.6944}},
        {"Chicago", "Illinois", "USA", {41.8781, -87.6298}},
        {"Springfield", "Illinois", "USA", {39.7817, -89.6501}},
        {"Springfield", "Missouri", "USA", {37.2090, -93.2923}},
        {"Madison", "Wisconsin", "USA", {43.0731, -89.4012}},
        {"Minneapolis", "Minnesota", "USA", {44.9778, -93.2650}},
        {"St. Louis", "Missouri", "USA", {38.6270, -90.1994}},
        {"Nashville", "Tennessee", "USA", {36.1627, -86.7816}},
        {"Atlanta", "Georgia", "USA", {33.7490, -84.3880}},
        {"Asheville", "North Carolina", "USA", {35.5951, -82.5515}},
        {"Austin", "Texas", "USA", {30.2672, -97.7431}},
        {"Dallas", "Texas", "USA", {32.7767, -96.7970}},
        {"Denver", "Colorado", "USA", {39.7392, -104.9903}},
        {"Salt Lake City", "Utah", "USA", {40.7608, -111.8910}},
        {"Phoenix", "Arizona", "USA", {33.4484, -112.0740}},
        {"Los Angeles", "California", "USA", {34.0522, -118.2437}},
        {"San Francisco", "California", "USA", {37.7749, -122.4194}},
        {"Portland", "Oregon", "USA", {45.5152, -122.6784}},
        {"Portland", "Maine", "USA", {43.6591, -70.2568}},
        {"Seattle", "Washington", "USA", {47.6062, -122.3321}},
        {"Toronto", "Ontario", "Canada", {43.6532, -79.3832}},
        {"Montreal", "Quebec", "Canada", {45.5017, -73.5673}},
        {"Vancouver", "British Columbia", "Canada", {49.2827, -123.1207}},
        {"Melbourne", "Victoria", "Australia", {-37.8136, 144.9631}},
        {"Sydney", "New South Wales", "Australia", {-33.8688, 151.2093}},
        {"Brisbane", "Queensland", "Australia", {-27.4698, 153.0251}},
        {"Auckland", "Auckland", "New Zealand", {-36.8509, 174.7645}},
        {"Wellington", "Wellington", "New Zealand", {-41.2866, 174.7756}},
        {"Tokyo", "Kantō", "Japan", {35.6762, 139.6503}},
        {"Osaka", "Kansai", "Japan", {34.6937, 135.5023}},
    };
    return all;
}

const Place *placeIn(const QString &text) {
    const QStringList words = text.toLower().split(',');
    const Place *found = nullptr;
    int bestMatch = 0;
    for (const auto &place : places()) {
        int match = 0;
        for (const auto &word : words) {
            const QString part = word.trimmed();
            if (part == place.city.toLower())
                match += 4;
            else if (part == place.region.toLower())
                match += 2;
            else if (part == place.country.toLower())
                match += 1;
        }
        if (match < 4 || match <= bestMatch) continue;
        found = &place;
        bestMatch = match;
    }
    return found;
}

double kilometresBetween(Point from, Point to) {
    const double north = qDegreesToRadians(to.latitude - from.latitude) / 2;
    const double east = qDegreesToRadians(to.longitude - from.longitude) / 2;
    const double part = std::pow(std::sin(north), 2) + std::cos(qDegreesToRadians(from.latitude)) *
                                                           std::cos(qDegreesToRadians(to.latitude)) *
                                                           std::pow(std::sin(east), 2);
    return 2 * 6371 * std::asin(std::sqrt(part));
}

} // namespace local_service
