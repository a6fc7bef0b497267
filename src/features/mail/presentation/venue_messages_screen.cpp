#include "features/mail/presentation/venue_messages_screen.h"

#include "core/async/clock.h"
#include "core/providers/connectivity_notifier.h"
#include "core/theme/app_colors.h"
#include "core/theme/motion.h"
#include "core/theme/paint.h"
#include "core/widgets/accessible_role.h"
#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/column.h"
#include "core/widgets/divider.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_label.h"
#include "features/mail/providers/venue_messages_notifier.h"
#include "features/mail/widgets/message_notice.h"
#include "features/mail/widgets/message_pane.h"
#include "features/mail/widgets/new_conversation_button.h"
#include "features/mail/widgets/thread_list.h"
#include "features/navigation/presentation/open_page.h"
#include "features/shared/widgets/gmail_sign_in.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/domain/venue.h"
#include "features/tours/presentation/tour_controls.h"

namespace {

constexpr int widthForBoth = 650, widthOfThreads = 290;
constexpr auto timeBetweenLooks = std::chrono::seconds(15);

class LoadingLine : public QWidget {
public:
    LoadingLine() { setFixedHeight(2); }

protected:
    void paintEvent(QPaintEvent *) override {
        const double length = width() / 3.0, start = turningPhase(this) * (width() + length) - length;
        QPainter(this).fillRect(QRectF(start, 0, length, height()), AppTheme::current().primary);
    }
};

class Initials : public QWidget {
public:
    explicit Initials(const QString &venueName) : text(venueInitials(venueName)) { setFixedSize(36, 36); }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        paintBox(painter, rect(), {.fill = withOpacity(AppTheme::current().primary, 0.14), .radius = Radius::control});
        paintText(painter, rect(), text, {.size = 13, .weight = 700, .color = AppTheme::current().selectedTab});
    }

private:
    const QString text;
};

class Dot : public QWidget {
public:
    Dot() { setFixedSize(8, 8); }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        paintBox(painter, rect(), {.fill = AppTheme::current().primary, .radius = 4});
    }
};

QString conversationIn(const QString &tourId, const Venue &venue) {
    return venue.hasValidEmail() ? conversationWith(*venue.contactEmail, tourId) : QString();
}

// Offline there is no page on which anybody could sign in.
Task<std::shared_ptr<GmailApi>> mailboxFor(Scope &scope, QWidget *context) {
    if (!scope.read(isOfflineProvider)) co_return co_await signInToGmail(scope, context);
    if (const auto known = co_await scope.read(gmailServiceProvider)->mailbox()) co_return known;
    throw std::runtime_error("You're offline. Try again when the connection is back.");
}

// Loads the conversation because the user asks for it: he reads of an error also where older messages stay.
Task<> loadVenueMessages(Scope &scope, QWidget *context, QString conversation) {
    const QPointer<QWidget> screen = context;
    const auto messages = venueMessagesProvider(conversation);
    if (scope.read(messages).isLoading) co_return;
    co_await scope.notifier(messages).loadMessages(mailboxFor(scope, context));
    const VenueMessagesState state = screen ? scope.read(messages) : VenueMessagesState();
    if (!state.error.isEmpty() && shownView(state) == MessagesView::Conversation)
        showSnackBar({.text = state.error, .background = &AppTheme::error, .context = screen});
}

QWidget *makeBar(Scope &scope, const QString &tourId, const Venue &venue) {
    auto *bar = new QWidget;
    auto *row = rowIn(bar, Space::m);
    auto *name = new TextLabel(venue.venueName, {.role = TextRole::titleMedium, .weight = 700, .maxLines = 1});
    const QString conversation = conversationIn(tourId, venue);
    if (conversation.isEmpty()) {
        row->addWidget(name, 1);
        return bar;
    }
    auto *first = new QHBoxLayout;
    first->setSpacing(Space::s);
    first->addWidget(name);
    first->addWidget(new Dot);
    first->addStretch();
    auto *texts = new QVBoxLayout;
    texts->setSpacing(2);
    texts->addLayout(first);
    texts->addWidget(new TextLabel(*venue.contactEmail, {.color = &AppTheme::hint, .size = 12, .maxLines = 1}));
    auto *refresh = new IconButton(AppIcon::refresh, "Refresh messages", {.padding = QSize(10, 10)});
    QObject::connect(refresh, &Button::clicked, refresh,
                     [&scope, refresh, conversation] { (void)loadVenueMessages(scope, refresh, conversation); });
    scope.watch(venueMessagesProvider(conversation), refresh,
                [refresh](const VenueMessagesState &state) { refresh->setBusy(state.isLoading); });
    row->addWidget(new Initials(venue.venueName));
    row->addLayout(texts, 1);
    row->addWidget(refresh);
    return bar;
}

} // namespace

void openVenueMessages(Scope &scope, QWidget *context, const QString &tourId, const Shared<Venue> &venue) {
    (void)openPage(context, AppPage::VenueMessages, {.scope = scope, .tourId = tourId, .venue = venue});
}

WindowPage venueMessagesPage() {
    return {
        .title = {},
        .make = [](const WindowPageRequest &request) -> QWidget * {
            return new VenueMessagesScreen(request.scope, request.tourId, request.venue);
        },
        .makeBar =
            [](const WindowPageRequest &request) { return makeBar(request.scope, request.tourId, *request.venue); }};
}

VenueMessagesScreen::VenueMessagesScreen(Scope &scope, const QString &tourId, const Shared<Venue> &venue)
    : scope(scope), conversation(conversationIn(tourId, *venue)) {
    auto *column = new QVBoxLayout(this);
    if (conversation.isEmpty()) {
        column->addWidget(makeMessageNotice({.icon = AppIcon::mail,
                                             .title = "No email address available",
                                             .text = "Add a contact email to this venue to send messages."}));
        return;
    }
    makeViews(tourId, *venue);
    for (QWidget *view : std::as_const(views)) column->addWidget(view, 1);
    for (QWidget *view : std::as_const(views)) view->setVisible(view == views.first());
    QMetaObject::invokeMethod(this, [this] { begin(); }, Qt::QueuedConnection); // a sign-in lies above the open page
}

void VenueMessagesScreen::begin() {
    (void)followMailbox();
    scope.watch(venueMessagesProvider(conversation), this, [this](const VenueMessagesState &state) { show(state); });
}

void VenueMessagesScreen::makeViews(const QString &tourId, const Venue &venue) {
    auto *loading = new QWidget;
    (new QVBoxLayout(loading))->addWidget(new Spinner(36), 0, Qt::AlignCenter);

    auto *retry = new Button("Retry", {.kind = ButtonKind::filled, .icon = AppIcon::refresh});
    connect(retry, &Button::clicked, this, [this] { (void)loadVenueMessages(scope, this, conversation); });
    auto *failed = makeMessageNotice(
        {.icon = AppIcon::error, .title = "-", .action = retry, .color = &AppTheme::error, .tint = &AppTheme::error});
    failure = failed->findChild<TextLabel *>();
    failure->setLook({.color = AppColors::errorText, .alignment = Qt::AlignCenter});

    auto *invitation = new QWidget;
    auto *texts = columnIn(invitation, Space::l);
    texts->addWidget(new TextLabel("Start a conversation with " + venue.venueName,
                                   {.color = &AppTheme::hint, .alignment = Qt::AlignCenter}));
    texts->addWidget(makeNewConversationButton(scope, conversation), 0, Qt::AlignHCenter);
    auto *none = makeMessageNotice(
        {.icon = AppIcon::mail, .title = "No message threads yet", .action = forEditors(scope, tourId, invitation)});
    views = {loading, failed, none, makeConversation(tourId)};
}

QWidget *VenueMessagesScreen::makeConversation(const QString &tourId) {
    threads = new ThreadList(scope, conversation, tourId);
    line = new Divider(Qt::Vertical);
    progress = new LoadingLine;
    messages = new MessagePane(scope, conversation, tourId);
    pane = new QWidget;
    auto *column = columnIn(pane);
    column->addWidget(progress);
    column->addWidget(messages, 1);
    auto *frame = new Card({.radius = Radius::large});
    setAccessibleRole(frame, QAccessible::Client); // the threads and each message are groups of their own
    setAccessibleRole(threads, QAccessible::Grouping);
    auto *row = rowIn(frame);
    row->setContentsMargins(1, 1, 1, 1);
    row->addWidget(threads);
    row->addWidget(line);
    row->addWidget(pane, 1);
    return frame;
}

void VenueMessagesScreen::show(const VenueMessagesState &state) {
    const auto shown = qsizetype(shownView(state));
    for (qsizetype i = 0; i < views.size(); ++i) views[i]->setVisible(i == shown);
    failure->setText(state.error);
    arrange();
}

void VenueMessagesScreen::arrange() {
    if (conversation.isEmpty()) return;
    const VenueMessagesState state = scope.read(venueMessagesProvider(conversation));
    const bool isWide = width() >= widthForBoth,
               isReading = state.isCreatingNewThread || !state.selectedThreadId.isEmpty();
    threads->setVisible(isWide || !isReading);
    threads->setMinimumWidth(isWide ? widthOfThreads : 0);
    threads->setMaximumWidth(isWide ? widthOfThreads : QWIDGETSIZE_MAX);
    line->setVisible(isWide);
    pane->setVisible(isWide || isReading);
    messages->setCompact(!isWide);
    progress->setVisible(isWide && state.isLoading);
}

void VenueMessagesScreen::resizeEvent(QResizeEvent *event) {
    QWidget::resizeEvent(event);
    arrange();
}

Task<> VenueMessagesScreen::followMailbox() {
    const auto messages = venueMessagesProvider(conversation);
    (void)loadVenueMessages(scope, this, conversation);
    for (;;) {
        co_await scope.read(clockProvider)->delay(timeBetweenLooks);
        const VenueMessagesState state = scope.read(messages);
        if (!state.isLoading && !state.isSending) co_await scope.notifier(messages).checkForNews().finish();
    }
}
