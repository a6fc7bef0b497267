#include "features/shared/widgets/location_autocomplete_field.h"

#include "core/providers/api_service_provider.h"
#include "core/services/venue_api.h"
#include "core/theme/app_colors.h"
#include "core/theme/paint.h"
#include "core/theme/shadow.h"
#include "core/widgets/spinner.h"
#include "core/widgets/suggestion_look.h"
#include "core/widgets/tell_row.h"
#include "core/widgets/text_label.h"

#include <QBoxLayout>
#include <QFocusEvent>
#include <QListWidget>

namespace {

constexpr int highestList = 200;
constexpr int textInset = 14; // as in the field
constexpr int shadowRoom = Space::m;

QListWidget *placeList() {
    auto *list = new QListWidget;
    list->setFrameShape(QFrame::NoFrame);
    lookLikeSuggestions(list);
    tellCurrentRow(list);
    return list;
}

QWidget *padded(QWidget *content, QMargins padding, Qt::Alignment alignment = {}) {
    auto *box = new QWidget;
    auto *layout = new QVBoxLayout(box);
    layout->setContentsMargins(padding);
    layout->addWidget(content, 0, alignment);
    return box;
}

} // namespace

LocationAutocompleteField::LocationAutocompleteField(Scope &scope, TextFieldSpec spec, QWidget *parent)
    : LocationAutocompleteField(
          [&scope](QString text) { return scope.read(apiProvider<VenueApi>)->searchLocations(text); },
          scope.read(clockProvider), std::move(spec), parent) {}

LocationAutocompleteField::LocationAutocompleteField(LocationLookup::Search search, std::shared_ptr<Clock> clock,
                                                     TextFieldSpec spec, QWidget *parent)
    : TextField(std::move(spec), parent),
      lookup(std::move(search), std::move(clock)),
      progress(padded(new Spinner, {0, Space::s, 0, Space::s}, Qt::AlignHCenter)),
      failure(new TextLabel({}, {.color = &AppTheme::error})),
      list(placeList()),
      panel(padded(list, {1, 0, 1, 1 + shadowRoom})) {
    failure->setContentsMargins(textInset, Space::s, textInset, Space::s);
    for (QWidget *part : {progress, static_cast<QWidget *>(failure), panel}) layout()->addWidget(part);
    showResult();

    connect(this, &TextField::textEdited, &lookup, [this](const QString &text) { (void)lookup.textChanged(text); });
    connect(&lookup, &LocationLookup::resultChanged, this, &LocationAutocompleteField::showResult);
    connect(list, &QListWidget::itemClicked, this, [this](QListWidgetItem *item) { choose(item->text()); });
}

void LocationAutocompleteField::setReadOnly(bool on) {
    TextField::setReadOnly(on);
    setFill(on ? ThemeColor(AppColors::readOnlyField) : ThemeColor(&AppTheme::inputFill));
    if (on) lookup.close();
}

void LocationAutocompleteField::showResult() {
    const auto &[places, loading, error] = lookup.result();
    list->clear();
    list->addItems(places);
    if (!places.isEmpty()) list->setFixedHeight(std::min(highestList, list->sizeHintForRow(0) * int(places.size())));
    progress->setVisible(loading);
    failure->setText(error);
    failure->setVisible(!error.isEmpty());
    panel->setVisible(!places.isEmpty());
    update();
}

void LocationAutocompleteField::choose(const QString &place) {
    lookup.choose(place);
    setText(place);
    if (lineEdit())
        lineEdit()->end(false);
    else
        textEdit()->moveCursor(QTextCursor::End);
    Q_EMIT placeChosen(place);
}

bool LocationAutocompleteField::steer(int key) {
    if (panel->isHidden()) return false;
    switch (key) {
    case Qt::Key_Down:
        list->setCurrentRow(std::min(list->currentRow() + 1, list->count() - 1));
        return true;
    case Qt::Key_Up:
        list->setCurrentRow(std::max(list->currentRow() - 1, -1));
        return true;
    case Qt::Key_Return:
    case Qt::Key_Enter:
        if (!list->currentItem()) return false;
        choose(list->currentItem()->text());
        return true;
    case Qt::Key_Escape:
        lookup.close();
        return true;
    default:
        return false;
    }
}

bool LocationAutocompleteField::eventFilter(QObject *object, QEvent *event) {
    if (event->type() == QEvent::KeyPress && steer(static_cast<QKeyEvent *>(event)->key())) return true;
    if (event->type() == QEvent::FocusOut) {
        const auto reason = static_cast<QFocusEvent *>(event)->reason();
        if (reason != Qt::ActiveWindowFocusReason && reason != Qt::PopupFocusReason) lookup.close();
    }
    return TextField::eventFilter(object, event);
}

void LocationAutocompleteField::paintEvent(QPaintEvent *event) {
    if (!panel->isHidden()) { // its upper end lies behind the field, so that it hangs from it
        const QRectF card = panel->geometry().adjusted(0, -2 * Radius::control, 0, -shadowRoom);
        QPainter painter(this);
        for (const BoxShadow &shadow : AppStyles::shadowSubtle()) paintShadow(painter, card, Radius::medium, shadow);
        paintBox(
            painter, card,
            {.fill = AppColors::cardBackground(), .border = AppTheme::getDividerColor(), .radius = Radius::medium});
    }
    TextField::paintEvent(event);
}

#include "moc_location_autocomplete_field.cpp"
