#include "features/shows/widgets/stage_piece_panel.h"

#include "core/theme/app_colors.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/tab_order.h"
#include "features/shows/widgets/stage_canvas.h"
#include "features/tours/presentation/tour_text.h"

namespace {

constexpr double quarterOfRight = 45;

TourText nameOfPiece(const QString &venueKey, const QString &id) {
    return {.read = [venueKey, id](const Tour &tour) -> QString {
                const auto show = showAt(tour, venueKey);
                for (const auto &piece : show ? show->stagePlotItems : QList<Shared<StagePlotItem>>())
                    if (piece->id == id) return piece->label.value_or(QString());
                return {};
            },
            .write =
                [venueKey, id](Tour tour, const QString &text) {
                    return withShow(std::move(tour), venueKey, [&](ShowSchedule &show) {
                        changePiece(show, id, [&text](StagePlotItem &piece) {
                            piece.label = text.isEmpty() ? std::optional<QString>() : text;
                        });
                    });
                }};
}

QString nameOfChannel(const InputListChannel &channel) {
    QStringList parts{channel.instrument, channel.artist};
    parts.removeAll(QString());
    return QString::number(channel.channelNumber) + (parts.isEmpty() ? QString() : " · " + parts.join(", "));
}

IconButton *small(AppIcon icon, const QString &name) {
    return new IconButton(icon, name, {.iconSize = 20, .minimumHeight = ButtonHeight::bar});
}

} // namespace

StagePiecePanel::StagePiecePanel(Scope &scope, const ShowPlace &show, StageCanvas *stage)
    : scope(scope),
      place(show),
      stage(stage),
      hint(new TextLabel("Choose a piece to name, link, turn or remove it. Drag it to its place.",
                         {.color = AppColors::subtleText})),
      controls(new QWidget),
      channel(new CustomDropdown<qint64>({.label = "Input channel",
                                          .value = 0,
                                          .onChanged = [this](qint64 number) { link(number); },
                                          .contentPadding = {14, 11}})) {
    auto *left = small(AppIcon::rotateLeft, "Turn left (Shift+R)"),
         *right = small(AppIcon::rotateRight, "Turn right (R)"), *remove = small(AppIcon::trash, "Remove (Delete)");
    auto *row = rowIn(controls, Space::s);
    row->addWidget(channel, 1);
    for (IconButton *each : {left, right, remove}) row->addWidget(each);
    hint->setMinimumHeight(controls->sizeHint().height()); // so that the stage stays where it is
    auto *column = columnIn(this);
    column->addWidget(hint);
    column->addWidget(controls);
    connect(left, &Button::clicked, stage, [stage] { stage->turn(-quarterOfRight); });
    connect(right, &Button::clicked, stage, [stage] { stage->turn(quarterOfRight); });
    connect(remove, &Button::clicked, stage, [stage] { stage->removalWanted(); });
    stage->chosenChanged = [this] { showPiece(); };
    stage->nameWanted = [this] { beginName(); };
    showPiece();
}

void StagePiecePanel::tell(const ShowSchedule &show) {
    latest = show;
    showPiece();
}

void StagePiecePanel::showPiece() {
    const QString id = stage->chosen();
    const auto piece = std::ranges::find_if(latest.stagePlotItems, [&id](const auto &each) { return each->id == id; });
    const bool isThere = piece != latest.stagePlotItems.end();
    hint->setVisible(!isThere);
    controls->setVisible(isThere);
    if (std::exchange(shownId, isThere ? id : QString()) != shownId || !name) {
        delete std::exchange(name, nullptr); // what was typed there is stored
        if (isThere) {
            name = new TourTextField(scope, place.tourId, nameOfPiece(place.venueKey, id),
                                     {.hint = nameOf((*piece)->type)});
            name->lineEdit()->setAccessibleName("Name");
            static_cast<QHBoxLayout *>(controls->layout())->insertWidget(0, name, 1);
            continueTabOrder(stage, controls);
            connect(name, &TextField::submitted, stage, [this] { stage->setFocus(); });
        }
    }
    if (!isThere) return;
    QList<DropdownItem<qint64>> channels{{0, "No channel"}};
    for (const auto &each : latest.inputList) channels.append({each->channelNumber, nameOfChannel(*each)});
    const qint64 linked = (*piece)->channelNumber.value_or(0);
    if (std::ranges::none_of(channels, [linked](const auto &each) { return each.value == linked; }))
        channels.append({linked, QString("%1 (not in the input list)").arg(linked)});
    channel->setItems(channels);
    channel->setValue(linked);
}

void StagePiecePanel::link(qint64 number) {
    (void)changeShow(scope, this, place, [id = shownId, number](ShowSchedule &show) {
        changePiece(show, id, [number](StagePlotItem &piece) {
            piece.channelNumber = number == 0 ? std::optional<qint64>() : number;
            piece.channelId.reset();
        });
    });
}

void StagePiecePanel::beginName() {
    if (!name) return;
    name->setFocus();
    name->selectAll();
}
