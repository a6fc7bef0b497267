#include "core/values/distance.h"

#include <cmath>
#include <numbers>

namespace {

// The earth of WGS 84: its half axes in metres, and how much flatter it is than a sphere.
constexpr double equator = 6378137, pole = 6356752.314245, flattening = 1 / 298.257223563;
constexpr double radian = std::numbers::pi / 180;

constexpr double square(double value) { return value * value; }

struct Arc { // between two places on the helping sphere
    double sigma, sinSigma, cosSigma, squaredCosAlpha, cosOfMiddle;
};

double lengthOf(const Arc &arc) {
    const double u = arc.squaredCosAlpha * (square(equator) - square(pole)) / square(pole);
    const double a = 1 + u / 16384 * (4096 + u * (-768 + u * (320 - 175 * u)));
    const double b = u / 1024 * (256 + u * (-128 + u * (74 - 47 * u)));
    const double middle = square(arc.cosOfMiddle);
    const double change =
        b * arc.sinSigma *
        (arc.cosOfMiddle + b / 4 *
                               (arc.cosSigma * (2 * middle - 1) -
                                b / 6 * arc.cosOfMiddle * (4 * square(arc.sinSigma) - 3) * (4 * middle - 3)));
    return pole * a * (arc.sigma - change);
}

} // namespace

std::optional<double> distanceInMetres(const GeoPoint &from, const GeoPoint &to) {
    if (from == to) return 0;
    const double u1 = std::atan((1 - flattening) * std::tan(from.latitude * radian));
    const double u2 = std::atan((1 - flattening) * std::tan(to.latitude * radian));
    const double difference = (to.longitude - from.longitude) * radian;
    double lambda = difference;
    for (int round = 0; round < 100; ++round) {
        const double across = std::cos(u2) * std::sin(lambda);
        const double along = std::cos(u1) * std::sin(u2) - std::sin(u1) * std::cos(u2) * std::cos(lambda);
        const double sinSigma = std::hypot(across, along);
        if (sinSigma == 0) return 0;
        const double cosSigma = std::sin(u1) * std::sin(u2) + std::cos(u1) * std::cos(u2) * std::cos(lambda);
        const double sigma = std::atan2(sinSigma, cosSigma);
        const double sinAlpha = std::cos(u1) * std::cos(u2) * std::sin(lambda) / sinSigma;
        const double squaredCosAlpha = 1 - square(sinAlpha);
        const double cosOfMiddle = // along the equator there is none
            squaredCosAlpha > 0 ? cosSigma - 2 * std::sin(u1) * std::sin(u2) / squaredCosAlpha : 0;
        const double c = flattening / 16 * squaredCosAlpha * (4 + flattening * (4 - 3 * squaredCosAlpha));
        const double before = lambda;
        lambda = difference + (1 - c) * flattening * sinAlpha *
                                  (sigma + c * sinSigma * (cosOfMiddle + c * cosSigma * (2 * square(cosOfMiddle) - 1)));
        if (std::abs(lambda - before) < 1e-12)
            return lengthOf({sigma, sinSigma, cosSigma, squaredCosAlpha, cosOfMiddle});
    }
    return {};
}
