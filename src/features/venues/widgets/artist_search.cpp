#include "features/venues/widgets/artist_search.h"

#include "core/log/debug_print.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "features/research/application/agent_service.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/venues/widgets/finder_parts.h"

#include <QBoxLayout>
#include <QKeyEvent>

ArtistSearch::ArtistSearch(Scope &scope, const QString &tourId, const QString &hint,
                           std::function<void(const ArtistSearchResult &)> pick, QWidget *parent)
    : QWidget(parent),
      scope(scope),
      pick(std::move(pick)),
      field(new TextField({.hint = hint, .icon = AppIcon::search})),
      progress(new Spinner(18)),
      message(new TextLabel),
      list(new Card({.radius = Radius::control})) {
    auto *content = new QWidget;
    rows = new QVBoxLayout(content);
    auto *scroller = new ScrollView(content);
    scroller->setMaximumHeight(218);
    auto *inList = new QVBoxLayout(list);
    inList->setContentsMargins(1, 1, 1, 1);
    inList->addWidget(scroller);

    setFocusProxy(field->lineEdit());
    auto *atEnd = new QWidget;
    auto *inEnd = new QHBoxLayout(atEnd);
    inEnd->setContentsMargins(0, 0, Space::s, 0);
    inEnd->addWidget(progress);
    field->addTrailing(atEnd);
    message->setContentsMargins(14, 0, 14, 0); // as the text of the field
    auto *column = new QVBoxLayout(this);
    column->setSpacing(Space::s);
    column->addWidget(guarded(scope, tourId, field));
    column->addWidget(message);
    column->addWidget(list);
    forget();
    connect(field, &TextField::textEdited, this, &ArtistSearch::forget);
    connect(field, &TextField::submitted, this, [this] { (void)search(); });
}

ArtistSearch::~ArtistSearch() { latest.request_stop(); }

void ArtistSearch::forget() {
    latest.request_stop();
    progress->hide();
    message->hide();
    show({});
}

void ArtistSearch::keyPressEvent(QKeyEvent *event) {
    const bool leadsDown = event->key() == Qt::Key_Down && field->lineEdit()->hasFocus() && list->isVisible();
    if (!leadsDown) return QWidget::keyPressEvent(event);
    rows->itemAt(0)->widget()->setFocus(Qt::TabFocusReason);
}

Task<> ArtistSearch::search() {
    const QString text = field->text();
    if (text.trimmed().isEmpty()) co_return;
    forget();
    progress->show();
    latest = std::stop_source();
    const std::stop_token stop = latest.get_token();
    std::optional<QList<ArtistSearchResult>> found;
    try {
        found = co_await scope.read(agentServiceProvider)->searchArtists(text, stop);
    } catch (const std::exception &error) {
        debugPrint("[Venues] No artists can be found: " + QString::fromUtf8(error.what()));
    }
    if (stop.stop_requested()) co_return;
    progress->hide();
    if (!found) co_return tell("Failed to fetch artists. Please try again.", &AppTheme::error);
    if (found->isEmpty()) co_return tell("No results found. Try a different name.", &AppTheme::hint);
    show(*found);
}

void ArtistSearch::tell(const QString &text, ThemeColor color) {
    message->setText(text);
    message->setLook({.color = color});
    message->show();
}

void ArtistSearch::show(const QList<ArtistSearchResult> &found) {
    while (QLayoutItem *item = rows->takeAt(0)) {
        item->widget()->hide();
        item->widget()->deleteLater(); // it may have been clicked just now
        delete item;
    }
    for (const ArtistSearchResult &artist : found) rows->addWidget(makeRow(artist));
    list->setVisible(!found.isEmpty());
}

QWidget *ArtistSearch::makeRow(const ArtistSearchResult &artist) {
    auto *content = new QWidget;
    auto *row = new QHBoxLayout(content);
    row->setContentsMargins(Space::m, 6, Space::m, 6);
    row->setSpacing(Space::m);
    row->addWidget(new ArtistPicture(scope, artist.imageUrl.value_or(QString()), 32));
    row->addWidget(new TextLabel(artist.name, {.maxLines = 1}), 1);
    row->addWidget(new IconLabel(AppIcon::add, {.color = &AppTheme::hint, .size = 20}));
    auto *area = new AppTapArea(content, {.borderRadius = Radius::medium});
    area->setAccessibleName("Add " + artist.name);
    connect(area, &AppTapArea::clicked, this, [this, artist] {
        forget();
        field->setText({});
        setFocus();
        pick(artist);
    });
    return area;
}
