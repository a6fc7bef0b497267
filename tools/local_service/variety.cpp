#include "local_service/variety.h"

namespace local_service {

const QStringList &knownActs() {
    static const QStringList all{"Glass Harbour",   "Juno Vale",       "Paper Lantern Club", "Marrow & Pine",
                                 "Halden",          "Saltwater Choir", "Nova Lindt",         "Ferrous",
                                 "Little Meridian", "Ezra Holloway",   "The Night Ferry",    "Sólveig",
                                 "Cormorant",       "Ada & the Tide",  "Low Season",         "Kite Season",
                                 "Violet Static",   "Tomás Herrera",   "Northbound Ghosts",  "Ilse Maren",
                                 "The Copper Sons", "Yuki Arai",       "Velvet Antlers",     "Second Summer"};
    return all;
}

} // namespace local_service
