#include "features/tours/domain/country_regions.h"

const QHash<QString, QList<CountryRegion>> &countryRegions() {
    static const QHash<QString, QList<CountryRegion>> all{
        {"United States",
         {
             {"Alabama", {"AL", "Alabama"}},
             {"Alaska", {"AK", "Alaska"}},
             {"Arizona", {"AZ", "Arizona"}},
             {"Arkansas", {"AR", "Arkansas"}},
             {"California", {"CA", "California"}},
             {"Colorado", {"CO", "Colorado"}},
             {"Connecticut", {"CT", "Connecticut"}},
             {"Delaware", {"DE", "Delaware"}},
             {"Florida", {"FL", "Florida"}},
             {"Georgia", {"GA", "Georgia"}},
             {"Hawaii", {"HI", "Hawaii"}},
             {"Idaho", {"ID", "Idaho"}},
             {"Illinois", {"IL", "Illinois"}},
             {"Indiana", {"IN", "Indiana", "India"}},
             {"Iowa", {"IA", "Iowa"}},
             {"Kansas", {"KS", "Kansas"}},
             {"Kentucky", {"KY", "Kentucky"}},
             {"Louisiana", {"LA", "Louisiana"}},
             {"Maine", {"ME", "Maine"}},
             {"Maryland", {"MD", "Maryland"}},
             {"Massachusetts", {"MA", "Massachusetts"}},
             {"Michigan", {"MI", "Michigan"}},
             {"Minnesota", {"MN", "Minnesota"}},
             {"Mississippi", {"MS", "Mississippi"}},
             {"Missouri", {"MO", "Missouri"}},
             {"Montana", {"MT", "Montana"}},
             {"Nebraska", {"NE", "Nebraska"}},
             {"Nevada", {"NV", "Nevada"}},
             {"New Hampshire", {"NH", "New Hampshire"}},
             {"New Jersey", {"NJ", "New Jersey"}},
             {"New Mexico", {"NM", "New Mexico"}},
             {"New York", {"NY", "New York"}},
             {"North Carolina", {"NC", "North Carolina"}},
             {"North Dakota", {"ND", "North Dakota"}},
             {"Ohio", {"OH", "Ohio"}},
             {"Oklahoma", {"OK", "Oklahoma"}},
             {"Oregon", {"OR", "Oregon"}},
             {"Pennsylvania", {"PA", "Pennsylvania"}},
             {"Rhode Island", {"RI", "Rhode Island"}},
             {"South Carolina", {"SC", "South Carolina"}},
             {"South Dakota", {"SD", "South Dakota"}},
             {"Tennessee", {"TN", "Tennessee"}},
             {"Texas", {"TX", "Texas"}},
             {"Utah", {"UT", "Utah"}},
             {"Vermont", {"VT", "Vermont"}},
             {"Virginia", {"VA", "Virginia"}},
             {"Washington", {"WA", "Washington"}},
             {"West Virginia", {"WV", "West Virginia"}},
             {"Wisconsin", {"WI", "Wisconsin"}},
             {"Wyoming", {"WY", "Wyoming"}},
             {"District of Columbia", {"DC", "District of Columbia", "Washington D.C."}},
         }},
        {"Canada",
         {
             {"Alberta", {"AB", "Alberta"}},
             {"British Columbia", {"BC", "British Columbia"}},
             {"Manitoba", {"MB", "Manitoba"}},
             {"New Brunswick", {"NB", "New Brunswick"}},
             {"Newfoundland and Labrador", {"NL", "Newfoundland"}},
             {"Northwest Territories", {"NT", "Northwest Territories"}},
             {"Nova Scotia", {"NS", "Nova Scotia"}},
             {"Nunavut", {"NU", "Nunavut"}},
             {"Ontario", {"ON", "Ontario"}},
             {"Prince Edward Island", {"PE", "Prince Edward Island"}},
             {"Quebec", {"QC", "Quebec", "Québec"}},
             {"Saskatchewan", {"SK", "Saskatchewan"}},
             {"Yukon", {"YT", "Yukon"}},
         }},
        {"Australia",
         {
             {"New South Wales", {"NSW", "New South Wales"}},
             {"Queensland", {"QLD", "Queensland"}},
             {"South Australia", {"SA", "South Australia"}},
             {"Tasmania", {"TAS", "Tasmania"}},
             {"Victoria", {"VIC", "Victoria"}},
             {"Western Australia", {"WA", "Western Australia"}},
             {"Australian Capital Territory", {"ACT", "Australian Capital Territory"}},
             {"Northern Territory", {"NT", "Northern Territory"}},
         }},
    };
    return all;
}

const QHash<QString, QString> &usStateCodes() {
    static const QHash<QString, QString> codes = [] {
        QHash<QString, QString> all{{"American Samoa", "AS"},           {"Guam", "GU"},
                                    {"Northern Mariana Islands", "MP"}, {"Puerto Rico", "PR"},
                                    {"Trust Territories", "TT"},        {"Virgin Islands", "VI"}};
        for (const CountryRegion &state : countryRegions()["United States"])
            all.insert(state.name, state.aliases.first());
        return all;
    }();
    return codes;
}
