#include "features/auth/presentation/login_screen.h"

#include "core/http/web_address.h"
#include "core/platform/installation.h"
#include "core/platform/opener.h"
#include "core/theme/app_colors.h"
#include "core/theme/logo.h"
#include "core/theme/paint.h"
#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "core/widgets/wrap_layout.h"
#include "features/auth/data/auth_repository.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/shared/widgets/app_info_box.h"
#include "features/shared/widgets/toasts.h"

#include <QBoxLayout>
#include <QShowEvent>

namespace {

constexpr int cardWidth = 440;

class Logo : public QWidget {
public:
    Logo() { setFixedSize(76, 76); }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        paintBox(painter, rect(), {.border = AppTheme::current().primary, .radius = 999, .borderWidth = 2});
        paintLogo(painter, QRectF(rect()).adjusted(4, 4, -4, -4));
    }
};

// A tour on an empty map: a dashed route with its stops, behind everything.
void paintRoute(QPainter &painter, const QSizeF &page) {
    const AppTheme &theme = AppTheme::current();
    QList<QPointF> stops{{-0.1, 0.9},  {0.02, 0.78}, {0.16, 0.62}, {0.3, 0.88},  {0.56, 0.95},
                         {0.77, 0.77}, {0.86, 0.42}, {0.76, 0.14}, {0.98, 0.06}, {1.1, 0.1}};
    for (QPointF &stop : stops) stop = {stop.x() * page.width(), stop.y() * page.height()};
    QPainterPath route(stops[1]);
    for (qsizetype i = 2; i + 1 < stops.size(); ++i) // each bend leads on to the stop after the next
        route.cubicTo(stops[i - 1] + (stops[i] - stops[i - 2]) / 6, stops[i] - (stops[i + 1] - stops[i - 1]) / 6,
                      stops[i]);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(theme.divider, 2, Qt::DashLine, Qt::RoundCap));
    painter.drawPath(route);
    painter.setPen(QPen(theme.scaffoldBackground, 4));
    painter.setBrush(blend(theme.scaffoldBackground, withOpacity(theme.primary, 0.5)));
    for (const QPointF &stop : stops) painter.drawEllipse(stop, 7, 7);
}

} // namespace

LoginScreen::LoginScreen(Scope &scope, QWidget *parent) : QWidget(parent), scope(scope), form(makeForm()) {
    auto *page = new QWidget;
    auto *middle = new QHBoxLayout(page);
    middle->setContentsMargins(Space::l, Space::xxl, Space::l, Space::xxl);
    auto *card = new Card({.shadows = AppStyles::shadowMedium()});
    card->setMaximumWidth(cardWidth);
    card->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Preferred);
    auto *inside = new QVBoxLayout(card);
    inside->addWidget(form);
    middle->addWidget(card, 0, Qt::AlignVCenter);
    auto *whole = new QVBoxLayout(this);
    whole->addWidget(new ScrollView(page));

    scope.watch(authStateProvider, this, [this](const AuthState &state) { signIn->setBusy(state.isLoading()); });
    scope.listen(authStateProvider, this, [this](const AuthState &, const AuthState &state) {
        if (state.hasError()) tellRefusal(state.error);
    });
}

QWidget *LoginScreen::makeForm() {
    auto *content = new QWidget;
    auto *column = new QVBoxLayout(content);
    column->setSpacing(0);
    column->addWidget(new Logo, 0, Qt::AlignHCenter);
    column->addSpacing(Space::l);
    column->addWidget(new TextLabel("Velquarin", {.role = TextRole::headlineLarge, .alignment = Qt::AlignHCenter}));
    column->addSpacing(Space::xs);
    column->addWidget(
        new TextLabel("Touring & Production Intelligence", {.color = &AppTheme::hint, .alignment = Qt::AlignHCenter}));
    column->addSpacing(Space::xxl);

    userName = new TextField({.label = "Username or Email", .icon = AppIcon::person});
    password = new TextField({.label = "Password", .icon = AppIcon::lock, .password = true});
    column->addWidget(userName);
    column->addSpacing(Space::m);
    column->addWidget(password);
    connect(userName, &TextField::submitted, password, QOverload<>::of(&QWidget::setFocus));
    connect(password, &TextField::submitted, this, &LoginScreen::login);
    for (auto *field : {userName, password})
        connect(field, &TextField::textChanged, field, [field] { field->setError({}); });

    refusal = new TextLabel({}, {.role = TextRole::bodySmall, .color = AppColors::errorText});
    refusal->setContentsMargins(14, Space::xs, 14, 0); // as the errors of the fields
    refusal->hide();
    column->addWidget(refusal);
    for (auto *field : {userName, password}) connect(field, &TextField::textEdited, refusal, &QWidget::hide);

    auto *lost = new Button("Lost your Password?", {.kind = ButtonKind::text,
                                                    .foreground = AppColors::errorText,
                                                    .padding = QSize(2, 6),
                                                    .fontSize = 13,
                                                    .minimumHeight = ButtonHeight::row});
    column->addSpacing(Space::xs);
    column->addWidget(lost, 0, Qt::AlignRight);
    connect(lost, &Button::clicked, this, [this] { openPage("/my-account/lost-password"); });

    signIn = new Button("Sign In", {.kind = ButtonKind::filled, .weight = 700, .fontSize = 15, .minimumHeight = 50});
    column->addSpacing(Space::l);
    column->addWidget(signIn);
    connect(signIn, &Button::clicked, this, &LoginScreen::login);

    auto *newcomers = new WrapLayout(nullptr, {0, 0}, Qt::AlignHCenter);
    auto *create = new Button("Create an account", {.kind = ButtonKind::text,
                                                    .padding = QSize(6, 4),
                                                    .weight = 700,
                                                    .fontSize = 15,
                                                    .minimumHeight = ButtonHeight::inText});
    newcomers->addWidget(new TextLabel("New to Velquarin?", {.color = &AppTheme::hint}));
    newcomers->addWidget(create);
    column->addSpacing(Space::xl);
    column->addLayout(newcomers);
    connect(create, &Button::clicked, this, [this] { openPage("/op/opt-in/"); });

    if (scope.read(authRepositoryProvider)->isSessionLocked()) {
        column->addSpacing(Space::l);
        column->addWidget(new AppInfoBox("Your session is in this computer's key store, which stayed locked. Start "
                                         "Velquarin again and unlock it, or sign in here."));
    }

    auto *notKept = new QWidget; // with its distance
    auto *notice = new QVBoxLayout(notKept);
    notice->setContentsMargins(0, Space::l, 0, 0);
    notice->addWidget(new AppInfoBox("This computer has no key store in which Velquarin could keep your session. You "
                                     "will be asked to sign in after each start."));
    column->addWidget(notKept);
    scope.watch(sessionEndsWithThisRunProvider, notKept, [notKept](bool ends) { notKept->setVisible(ends); });
    return content;
}

void LoginScreen::login() {
    if (scope.read(signedInUserProvider)) return; // a second Enter, before the next screen is there
    const QString name = userName->text().trimmed(), secret = password->text();
    refusal->hide();
    hideSnackBars(this); // what they say of the last try
    userName->setError(name.isEmpty() ? "Please enter a username or email" : QString());
    password->setError(secret.trimmed().isEmpty() ? "Please enter your password" : QString());
    if (name.isEmpty()) return userName->setFocus();
    if (secret.trimmed().isEmpty()) return password->setFocus();
    (void)scope.notifier(authStateProvider).login(name, secret);
}

void LoginScreen::tellRefusal(const QString &reason) {
    password->setText({});
    password->setFocus();
    refusal->setText(reason);
    refusal->show();
    ToastHelper::showErrorToast(this, reason);
}

void LoginScreen::openPage(const QByteArray &path) {
    followLink(scope, webAddress(scope.read(installationProvider).site, path));
}

void LoginScreen::resizeEvent(QResizeEvent *event) {
    const int side = width() >= wideWindow ? 44 : 28;
    form->layout()->setContentsMargins(side, 48, side, 48);
    QWidget::resizeEvent(event);
}

void LoginScreen::showEvent(QShowEvent *event) {
    if (!event->spontaneous()) userName->setFocus();
    QWidget::showEvent(event);
}

void LoginScreen::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), AppTheme::current().scaffoldBackground);
    paintRoute(painter, size());
}
