#include "features/promotion/widgets/release_choice.h"

#include "core/utils/date_format.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/text_label.h"
#include "features/promotion/widgets/choice_card.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/dialog_buttons.h"
#include "features/shared/widgets/dialog_rows.h"
#include "features/shared/widgets/toasts.h"

#include <QButtonGroup>

namespace {

QWidget *makeContent(QWidget *context, const QList<Shared<SavedPressRelease>> &releases,
                     const CustomAppDialog::Closer<int> &close) {
    auto *content = new QWidget;
    auto *choices = new QButtonGroup(content);
    const auto makeRow = [choices, releases](int place) {
        const DateTime created = releases[place]->createdAt.toLocal();
        auto *card = new ChoiceCard(*choices, place, releases[place]->title,
                                    "Created: " + DateFormat("yyyy-MM-dd HH:mm:ss")(created));
        if (place == 0) choices->button(0)->setChecked(true);
        return card;
    };
    QObject::connect(choices, &QButtonGroup::buttonToggled, content, [](QAbstractButton *mark, bool isChosen) {
        if (!isChosen) return;
        for (QScrollArea *area = scrollAreaAround(mark); area; area = scrollAreaAround(area))
            area->ensureWidgetVisible(mark); // the arrow keys choose, too
    });
    auto *cancel = new Button("Cancel", {.kind = ButtonKind::outlined});
    auto *choose = new Button("Select && Continue", {.kind = ButtonKind::filled});
    choose->setDefault(true);
    auto *column = columnIn(content, Space::l);
    column->addWidget(new TextLabel("Multiple press releases found. Please select which version to attach to your "
                                    "media outreach:"));
    column->addWidget(
        dialogRows(context, {.count = int(releases.size()), .make = makeRow, .usualHeight = 64, .spacing = Space::s}));
    column->addLayout(dialogButtons({cancel, choose}));
    QObject::connect(cancel, &Button::clicked, content, [close] { close(); });
    QObject::connect(choose, &Button::clicked, content, [close, choices] { close(choices->checkedId()); });
    return content;
}

} // namespace

Task<Shared<SavedPressRelease>> showPressReleaseSelectionModal(QWidget *screen,
                                                               QList<Shared<SavedPressRelease>> releases) {
    if (releases.isEmpty())
        showSnackBar({.text = "No press release found. Please generate one first.",
                      .background = warningColor,
                      .context = screen});
    if (releases.size() < 2) co_return releases.value(0);
    const AppDialogOptions options{.badge = AppIcon::press, .title = "Select Press Release", .maxWidth = 480};
    const auto chosen = co_await CustomAppDialog::show<int>(
        screen, options, [&](const auto &close) { return makeContent(screen, releases, close); });
    co_return chosen ? releases.value(*chosen) : nullptr;
}
