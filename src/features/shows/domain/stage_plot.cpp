#include "features/shows/domain/stage_plot.h"

#include "features/tours/domain/show_schedule.h"

namespace {

auto hasId(const QString &id) {
    return [&id](const Shared<StagePlotItem> &piece) { return piece->id == id; };
}

using Channels = QList<Shared<InputListChannel>>;

QString channelOf(const StagePlotItem &piece, const Channels &channels) {
    const qint64 number = piece.channelNumber.value_or(0);
    QString first;
    for (const auto &channel : channels) {
        const bool isNumbered = number != 0 && channel->channelNumber == number;
        if (channel->id == piece.channelId && (isNumbered || channel->channelNumber == 0)) return channel->id;
        if (isNumbered && first.isEmpty()) first = channel->id;
    }
    return first;
}

// While a number is typed, the channel has none, or that of another one.
StagePlotItem linkedTo(const QString &channelId, const Channels &channels, StagePlotItem piece) {
    const auto channel = std::ranges::find(channels, channelId, [](const auto &each) { return each->id; });
    if (channel == channels.end()) return piece;
    const qint64 number = (*channel)->channelNumber;
    if (number != 0) piece.channelNumber = number;
    const bool isClear =
        number != 0 && std::ranges::count(channels, number, [](const auto &each) { return each->channelNumber; }) == 1;
    piece.channelId = isClear ? std::optional<QString>() : channelId;
    return piece;
}

double inside(double middle, double size) { return std::clamp(middle, size / 2, std::max(size / 2, 1 - size / 2)); }

} // namespace

QString nameOf(EquipmentType type) {
    return std::array{"Drums",    "Guitar amp", "Bass amp", "Vocal microphone", "Instrument microphone",
                      "Keyboard", "Monitor",    "DI box",   "Other equipment"}[size_t(type)];
}

QPointF onStage(QPointF place, QSizeF size) {
    return {inside(place.x(), size.width()), inside(place.y(), size.height())};
}

QPointF freePlace(const QList<Shared<StagePlotItem>> &pieces, QSizeF size) {
    const auto isTaken = [&](QPointF place) {
        return std::ranges::any_of(pieces, [&](const auto &piece) {
            return std::abs(piece->x - place.x()) < size.width() && std::abs(piece->y - place.y()) < size.height();
        });
    };
    const QPointF middle(0.5, 0.5);
    QPointF best = middle;
    double nearest = 2;
    for (double y = size.height() / 2; y <= 1 - size.height() / 2; y += size.height() / 2)
        for (double x = size.width() / 2; x <= 1 - size.width() / 2; x += size.width() / 2) {
            const double distance = std::hypot(x - middle.x(), y - middle.y());
            if (distance >= nearest || isTaken({x, y})) continue;
            nearest = distance;
            best = {x, y};
        }
    return isTaken(middle) ? best : middle;
}

double withinTurn(double degrees) {
    const double turn = std::fmod(degrees, 360);
    return turn < 0 ? turn + 360 : turn;
}

void changePiece(ShowSchedule &show, const QString &id, const PieceEdit &edit) {
    const auto piece = std::ranges::find_if(show.stagePlotItems, hasId(id));
    if (piece == show.stagePlotItems.end()) return;
    StagePlotItem changed = **piece;
    edit(changed);
    if (changed != **piece) *piece = shared(std::move(changed));
}

void changeChannels(ShowSchedule &show, const ShowEdit &edit) {
    const Channels before = show.inputList;
    edit(show);
    for (auto &piece : show.stagePlotItems) {
        const StagePlotItem linked = linkedTo(channelOf(*piece, before), show.inputList, *piece);
        if (linked != *piece) piece = shared(linked);
    }
}

void removePiece(ShowSchedule &show, const QString &id) { show.stagePlotItems.removeIf(hasId(id)); }

ShowEdit restoringPiece(const ShowSchedule &show, const QString &id) {
    const auto piece = std::ranges::find_if(show.stagePlotItems, hasId(id));
    if (piece == show.stagePlotItems.end()) return [](ShowSchedule &) {};
    return [removed = *piece](ShowSchedule &show) {
        if (std::ranges::none_of(show.stagePlotItems, hasId(removed->id))) show.stagePlotItems << removed;
    };
}
