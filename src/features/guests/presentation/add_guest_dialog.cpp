#include "features/guests/presentation/add_guest_dialog.h"

#include "core/theme/app_colors.h"
#include "core/utils/validators.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "features/guests/presentation/manage_guest_dialog.h"
#include "features/guests/providers/guest_list_notifier.h"
#include "features/settings/domain/guest_settings.h"
#include "features/settings/providers/instant_notice.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/app_info_box.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/dialog_buttons.h"
#include "features/shared/widgets/tell_failure.h"
#include "features/shared/widgets/toasts.h"

#include <QClipboard>
#include <QGuiApplication>

namespace {

// ---- who it is

// What was begun goes on when the dialog is closed: the password of the new account is shown in any case.
using Invitation = std::shared_ptr<std::optional<Task<InvitedGuest>>>;
using CloseForm = CustomAppDialog::Closer<bool>;

void tellOfFailure(const std::exception &failure, const QWidget *context) {
    showSnackBar({.text = "Failed to add guest: " + QString::fromUtf8(failure.what()),
                  .background = &AppTheme::error,
                  .context = context});
}

class NewGuestForm : public QWidget {
public:
    NewGuestForm(Scope &scope, Invitation invitation, const CloseForm &close)
        : scope(scope), invitation(std::move(invitation)), close(close) {
        auto *cancel = new Button("Cancel", {.kind = ButtonKind::outlined});
        add = new Button("Add Guest", {.kind = ButtonKind::filled, .icon = AppIcon::personAdd});
        add->setDefault(true);
        auto *column = columnIn(this, Space::l);
        column->addWidget(new TextLabel("Create a new guest account. You'll receive login credentials to share.",
                                        {.color = &AppTheme::hint}));
        column->addWidget(name);
        column->addWidget(email);
        column->addLayout(dialogButtons({cancel, add}));
        for (TextField *field : {name, email})
            connect(field, &TextField::textEdited, this, [field] { field->setError({}); });
        connect(cancel, &Button::clicked, this, [close] { close(); });
        connect(add, &Button::clicked, this, [this] { (void)invite(); });
        close.holdsInput([this] { return !add->isBusy() && !(name->text() + email->text()).trimmed().isEmpty(); });
    }

private:
    bool isComplete() {
        const QString address = email->text().trimmed();
        name->setError(name->text().trimmed().isEmpty() ? "Please enter a name" : QString());
        email->setError(address.isEmpty()        ? "Please enter an email"
                        : !isValidEmail(address) ? "Please enter a valid email"
                                                 : QString());
        if (!isValidEmail(address)) email->setFocus();
        if (name->text().trimmed().isEmpty()) name->setFocus();
        return isValidEmail(address) && !name->text().trimmed().isEmpty();
    }

    Task<> invite() {
        if (!isComplete()) co_return;
        const auto settings = scope.read(settingsProvider);
        if (!settings.hasValue())
            co_return showSnackBar(
                {.text = "The rights of new guests are not loaded yet. Please try again in a moment.",
                 .context = this});
        Guest guest = withDefaultRights({}, *settings.data);
        guest.name = name->text().trimmed();
        guest.email = email->text().trimmed();
        *invitation = scope.notifier(guestListProvider).inviteGuest(guest);
        add->setText("Adding...");
        add->setBusy(true);
        co_await (*invitation)->finish();
        add->setText("Add Guest");
        add->setBusy(false);
        try {
            (void)(*invitation)->result();
            close(true);
        } catch (const std::exception &failure) {
            invitation->reset();
            tellOfFailure(failure, this);
        }
    }

    Scope &scope;
    const Invitation invitation;
    const CloseForm close;
    TextField *const name = new TextField({.label = "Guest Name", .hint = "John Doe", .icon = AppIcon::person});
    TextField *const email =
        new TextField({.label = "Email Address", .hint = "john@example.com", .icon = AppIcon::mail});
    Button *add;
};

// ---- how he signs in

TextField *makeCredential(const QString &label, const QString &value, bool isSecret) {
    auto *field = new TextField({.label = label, .text = value, .password = isSecret});
    field->setReadOnly(true);
    auto *copy =
        new IconButton(AppIcon::copy, "Copy " + label, {.iconSize = 18, .minimumHeight = ButtonHeight::inText});
    field->addTrailing(copy);
    QObject::connect(copy, &Button::clicked, field, [field, label, value] {
        QGuiApplication::clipboard()->setText(value);
        showSnackBar({.text = label + " copied!", .duration = std::chrono::seconds(2), .context = field});
    });
    return field;
}

QWidget *makeCredentials(const InvitedGuest &invited) {
    auto *box = new Card(
        {.background = AppColors::pendingBackground, .border = AppColors::pendingText, .radius = Radius::control});
    auto *column = new QVBoxLayout(box);
    column->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    column->setSpacing(Space::l);
    auto *heading = new QHBoxLayout;
    heading->setSpacing(Space::s);
    heading->addWidget(new IconLabel(AppIcon::warning, {.color = AppColors::pendingText, .size = 20}));
    heading->addWidget(new TextLabel("Share these credentials with " + invited.guest.name, {.weight = 700}), 1);
    column->addLayout(heading);
    column->addWidget(makeCredential("Username", invited.guest.email, false));
    column->addWidget(makeCredential("Password", invited.password, true));
    column->addWidget(new TextLabel("⚠️ Save these credentials! The password cannot be retrieved later.",
                                    {.role = TextRole::bodySmall, .color = AppColors::pendingText}));
    return box;
}

using CloseAdded = CustomAppDialog::Closer<bool>;

Task<> leaveUnfinished(QWidget *context, CloseAdded close) {
    if (co_await showConfirmationDialog(context, "Close Without Tours and Invitation?",
                                        "The password can't be shown again.", "Close",
                                        {.isDestructive = true, .icon = AppIcon::warning}))
        close();
}

QWidget *makeAddedPage(const InvitedGuest &invited, const CloseAdded &close) {
    auto *content = new QWidget;
    auto *column = columnIn(content, Space::l);
    if (!invited.password.isEmpty())
        column->addWidget(makeCredentials(invited));
    else if (invited.wasKnown)
        column->addWidget(new AppInfoBox(invited.guest.name +
                                         " is a guest of yours already and keeps all rights. You can "
                                         "change them in the next step."));
    else
        column->addWidget(new AppInfoBox("The guest has been successfully added. Please assign tours in the next step, "
                                         "after which an invitation email will be sent."));
    auto *done = new Button("Done", {.kind = ButtonKind::filled});
    done->setDefault(invited.password.isEmpty()); // Enter was pressed for the form, maybe twice
    column->addLayout(dialogButtons({done}));
    QObject::connect(done, &Button::clicked, content, [close] { close(true); });
    if (!invited.password.isEmpty()) // a slip must not lose it
        close.onDismiss([content, close] { (void)leaveUnfinished(content, close); });
    return content;
}

// ---- what he gets

Task<> sendInvitation(Scope &scope, Guest guest) {
    try {
        co_await scope.notifier(guestListProvider).sendInvitation(guest.id);
        showSnackBar({.text = "Guest \"" + guest.name + "\" added successfully and invitation sent!",
                      .background = successColor});
    } catch (const std::exception &failure) {
        showSnackBar({.text = "Guest \"" + guest.name + "\" was added, but the invitation could not be sent: " +
                              QString::fromUtf8(failure.what()),
                      .background = &AppTheme::error,
                      .action = "Try again",
                      .onAction = [&scope, guest] { (void)sendInvitation(scope, guest); }});
    }
}

Guest asListed(Scope &scope, const Guest &guest) {
    const QList<Guest> guests = scope.read(guestListProvider).value();
    const auto listed = std::ranges::find(guests, guest.id, &Guest::id);
    return listed == guests.end() ? guest : *listed;
}

} // namespace

Task<> addGuest(Scope &scope, QWidget *context) {
    const QPointer<QWidget> window = context->window(); // the page may be left before the password comes
    const auto invitation = std::make_shared<std::optional<Task<InvitedGuest>>>();
    const AppDialogOptions form{.badge = AppIcon::personAdd, .title = "Add Guest User", .maxWidth = 500};
    co_await CustomAppDialog::show<bool>(
        window, form, [&](const CloseForm &close) { return new NewGuestForm(scope, invitation, close); });
    if (!*invitation) co_return;
    InvitedGuest invited;
    try {
        invited = co_await **invitation;
    } catch (const std::exception &failure) {
        co_return tellOfFailure(failure, window);
    }
    if (!invited.wasKnown) notifyNow(scope, "Guest Invited!");
    if (!invited.rightsProblem.isEmpty())
        showSnackBar({.text = "Guest added, but failed to apply default permissions: " + invited.rightsProblem,
                      .background = warningColor,
                      .context = window});

    const AppDialogOptions added{.badge = AppIcon::checkCircle, .title = "Guest Added", .maxWidth = 500};
    const auto isDone = co_await CustomAppDialog::show<bool>(
        window, added, [&](const CloseAdded &close) { return makeAddedPage(invited, close); });
    if (!isDone) co_return;
    co_await manageGuest(scope, window, asListed(scope, invited.guest));
    co_await sendInvitation(scope, invited.guest);
}
