#include "features/mail/widgets/email_provider_dialog.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tile_layout.h"
#include "features/mail/domain/compose_address.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/tell_failure.h"

#include <QBoxLayout>

namespace {

using Close = CustomAppDialog::Closer<QString>;

QWidget *makeTile(const QString &provider, const Close &close) {
    auto *tile = new Button(provider, {.kind = ButtonKind::outlined,
                                       .icon = provider == defaultAppProvider ? AppIcon::mail : AppIcon::globe,
                                       .background = AppColors::cardBackground,
                                       .foreground = &AppTheme::text,
                                       .border = &AppTheme::divider,
                                       .radius = Radius::large,
                                       .weight = 500,
                                       .iconSize = 24,
                                       .minimumHeight = ButtonHeight::main});
    QObject::connect(tile, &Button::clicked, [close, provider] { close(provider); });
    return tile;
}

QWidget *makeContent(const Close &close) {
    auto *content = new QWidget;
    auto *column = new QVBoxLayout(content);
    column->addWidget(new TextLabel("Choose Email Client", {.weight = 700, .size = 27, .alignment = Qt::AlignHCenter}));
    column->addSpacing(Space::s);
    column->addWidget(new TextLabel("Select your preferred client. Your choice will be saved for next time.",
                                    {.color = AppColors::subtleText, .alignment = Qt::AlignHCenter}));
    column->addSpacing(Space::xl);
    auto *tiles = new TileLayout(nullptr, {.breakpoints = {400}});
    for (const QString &provider : {gmailProvider, outlookProvider, yahooProvider, defaultAppProvider})
        tiles->addWidget(makeTile(provider, close));
    column->addLayout(tiles);
    column->addSpacing(Space::l);
    auto *cancel = new Button("Cancel", {.kind = ButtonKind::text});
    QObject::connect(cancel, &Button::clicked, [close] { close(); });
    column->addWidget(cancel, 0, Qt::AlignHCenter);
    return content;
}

} // namespace

Task<QString> chosenEmailProvider(Scope &scope, QWidget *context) {
    const auto stored = scope.read(settingsProvider).value().emailProvider;
    if (stored && !stored->isEmpty()) co_return *stored;
    const QPointer<QWidget> screen = context;
    const auto chosen = co_await CustomAppDialog::show<QString>(context, {.maxWidth = 600}, makeContent);
    if (!chosen || !screen) co_return QString();
    (void)tellFailure(screen, scope.notifier(settingsProvider).setEmailProvider(*chosen));
    co_return *chosen;
}
