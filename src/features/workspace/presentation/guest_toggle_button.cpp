#include "features/workspace/presentation/guest_toggle_button.h"

#include "core/theme/app_colors.h"
#include "core/theme/app_style.h"
#include "core/theme/icons.h"
#include "core/theme/measures.h"
#include "core/theme/motion.h"
#include "core/theme/paint.h"
#include "core/widgets/divider.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tool_tip.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/providers/workspace_providers.h"
#include "features/workspace/domain/account_choices.h"

#include <QBoxLayout>
#include <QFontMetricsF>
#include <QKeyEvent>
#include <QPainter>

namespace {

constexpr int badge = 32, edge = 4;
const QString word = "Guest";

TextStyle wordStyle() { return {.size = 13, .weight = 700, .color = AppTheme::current().selectedTab}; }

QWidget *makeEntry(const AccountChoice &account) {
    auto *entry = new QWidget;
    auto *row = new QHBoxLayout(entry);
    row->setContentsMargins(Space::m, Space::m, Space::m, Space::m);
    row->setSpacing(Space::m);
    auto *names = new QVBoxLayout;
    names->setSpacing(2);
    names->addWidget(new TextLabel(account.title, {.role = TextRole::titleSmall, .maxLines = 1}));
    names->addWidget(new TextLabel(account.email, {.role = TextRole::bodySmall, .maxLines = 1}));
    row->addLayout(names, 1);
    if (account.isCurrent) row->addWidget(new IconLabel(AppIcon::check, {.color = &AppTheme::selectedTab}));
    return entry;
}

} // namespace

GuestToggleButton::GuestToggleButton(Scope &scope, QWidget *parent) : QAbstractButton(parent), scope(scope) {
    setCursor(Qt::PointingHandCursor);
    setAttribute(Qt::WA_Hover);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    setProperty(cornerRadiusProperty, badge / 2 + edge);
    unfold.setStartValue(0.0);
    unfold.setEndValue(1.0);
    unfold.setEasingCurve(QEasingCurve::InOutCubic);
    connect(&unfold, &QVariantAnimation::valueChanged, this, &QWidget::updateGeometry);
    scope.watch(viewingGuestToursProvider, this, [this](bool isGuest) { show(isGuest); });
    connect(this, &QAbstractButton::clicked, this, [this] { (void)chooseAccount(); });
}

void GuestToggleButton::show(bool guest) {
    isGuest = guest;
    nameControl(this, guest ? "Switch to personal account" : "Switch to guest account");
    unfold.setDirection(guest ? QVariantAnimation::Forward : QVariantAnimation::Backward);
    unfold.setDuration(isVisible() ? motion(250) : 0);
    unfold.start();
    update();
}

QSize GuestToggleButton::sizeHint() const {
    const double text = QFontMetricsF(wordStyle().font()).horizontalAdvance(word) + Space::m + Space::s;
    const int side = scaled(badge) + 2 * edge;
    return {side + int(std::lround(text * unfold.currentValue().toDouble())), side};
}

void GuestToggleButton::paintEvent(QPaintEvent *) {
    const AppTheme &theme = AppTheme::current();
    QPainter painter(this);
    const double side = scaled(badge), iconSide = scaled(20);
    if (isGuest) paintBox(painter, rect(), {.fill = withOpacity(theme.primary, 0.12), .radius = height() / 2.0});
    const QRectF circle(width() - edge - side, edge, side, side);
    painter.save();
    painter.setClipRect(QRectF(0, 0, circle.left(), height()));
    painter.setFont(wordStyle().font());
    painter.setPen(wordStyle().color);
    painter.drawText(QRectF(Space::m, 0, width(), height()), Qt::AlignLeft | Qt::AlignVCenter, word);
    painter.restore();
    paintBox(painter, circle,
             {.fill = isGuest ? theme.primary : AppColors::elevatedCardBackground(),
              .border = underMouse() || isGuest ? theme.primary : AppColors::divider(),
              .radius = side / 2});
    paintIcon(painter, isGuest ? AppIcon::group : AppIcon::person,
              {circle.center().x() - iconSide / 2, circle.center().y() - iconSide / 2, iconSide, iconSide},
              isGuest ? theme.onPrimary : theme.text);
}

void GuestToggleButton::keyPressEvent(QKeyEvent *event) {
    const bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    enter && !event->isAutoRepeat() ? click() : QAbstractButton::keyPressEvent(event);
}

Task<> GuestToggleButton::chooseAccount() {
    const auto user = scope.read(signedInUserProvider);
    if (!user) co_return showSnackBar({.text = "No accounts available.", .context = this});
    const ShownAccount shown{isGuest, scope.read(selectedGuestMainAccountIdProvider)};
    const QList<AccountChoice> accounts = accountChoices(*user, shown);
    const bool isWide = window()->width() >= wideWindow;
    const AppDialogOptions picker{
        .badge = AppIcon::account,
        .title = "Select Account",
        .maxWidth = 420,
        .showCloseButton = isWide,
        .closeToolTip = "Close",
        .contentPadding = QMargins(Space::m, Space::s, Space::m, isWide ? Space::m : Space::m + Radius::card),
        .atBottom = !isWide,
    };
    const auto chosen = co_await CustomAppDialog::show<AccountChoice>(this, picker, [&accounts](auto close) {
        auto *list = new QWidget;
        auto *column = new QVBoxLayout(list);
        column->addWidget(new Divider);
        column->addSpacing(Space::s);
        for (const AccountChoice &account : accounts) {
            auto *entry = new AppTapArea(makeEntry(account), {.borderRadius = Radius::medium});
            connect(entry, &AppTapArea::clicked, list, [close, account] { close(account); });
            column->addWidget(entry);
        }
        return list;
    });
    if (chosen) enterAccount(scope, chosen->mainAccountId);
}
