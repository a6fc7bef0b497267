#include "features/inquiries/widgets/email_all_venues.h"

#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/inquiries/providers/inquiry_sending.h"
#include "features/inquiries/providers/inquiry_template.h"
#include "features/inquiries/widgets/bulk_email_warning_dialog.h"
#include "features/inquiries/widgets/inquiry_questions.h"
#include "features/mail/providers/promo_pack_provider.h"
#include "features/mail/widgets/email_launcher.h"
#include "features/mail/widgets/email_provider_dialog.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/gmail_sign_in.h"
#include "features/shared/widgets/tell_failure.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/domain/itinerary_days.h"
#include "features/tours/domain/venue.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/work/widgets/work_strip.h"

#include <QBoxLayout>
#include <QFileInfo>

namespace {

using Screen = QPointer<QWidget>;

const QColor news = 0xFF0EA5E9;

// ---- before it ----

Task<> tellProviderLimitation(Scope &scope, QWidget *context, QString tourId) {
    const AppDialogOptions options{.maxWidth = 400, .showCloseButton = false};
    const auto answer = co_await CustomAppDialog::show<bool>(context, options, [&](auto close) {
        auto *content = new QWidget;
        auto *column = new QVBoxLayout(content);
        column->setSpacing(Space::l);
        column->addWidget(new IconLabel(AppIcon::warning, {.color = warningColor, .size = 48}), 0, Qt::AlignHCenter);
        column->addWidget(new TextLabel("Provider Limitation",
                                        {.role = TextRole::titleLarge, .weight = 700, .alignment = Qt::AlignCenter}));
        column->addWidget(new TextLabel("Bulk inquiries are currently only available for Gmail or Default App users.",
                                        {.weight = 700, .size = 16, .alignment = Qt::AlignCenter}));
        column->addWidget(
            new TextLabel("Please select and log in to a supported account in Settings to use this feature.",
                          {.alignment = Qt::AlignCenter}));
        auto *settings = new Button("Go to Settings", {.minimumHeight = 44});
        settings->setEnabled(!scope.read(tourRightsProvider(tourId)).isReadOnly);
        auto *leave = new Button("Close", {.kind = ButtonKind::text});
        QObject::connect(settings, &Button::clicked, content, [close] { close(true); });
        QObject::connect(leave, &Button::clicked, content, [close] { close(); });
        column->addWidget(settings);
        column->addWidget(leave, 0, Qt::AlignHCenter);
        return content;
    });
    if (answer) showSettings(scope);
}

Task<> sendTest(Scope &scope, QWidget *context, QString tourId, TestRecipient recipient) {
    const auto tour = scope.read(tourProvider(tourId)).value();
    if (!tour) co_return;
    const EmailDraft draft =
        testInquiry(recipient, scope.read(clockProvider)->now(), *tour, inquiryTemplate(scope, *tour, "Hey there"));
    co_await launchEmail(scope, context, draft);
}

Task<bool> isMeant(Scope &scope, Screen screen, QString tourId, int count) {
    const auto settings = scope.read(settingsProvider);
    if (settings.hasValue() && !settings.data->showBulkEmailWarning)
        co_return co_await showConfirmationDialog(
            screen, "Email All Venues?",
            QString("Found %1 venues with valid emails.\n\nThis will send an individual inquiry email to each venue "
                    "using your template.\n\nPlease ensure you have verified your email template above.")
                .arg(count),
            "Start Sending");
    const auto user = scope.read(signedInUserProvider);
    const auto tour = scope.read(tourProvider(tourId)).value();
    const BulkEmailWarning warning{
        .venueCount = count,
        .testName = user && !user->displayName.isEmpty() ? user->displayName
                    : tour                               ? tour->artist
                                                         : QString(),
        .testEmail = user ? user->email : QString(),
        .onSendTest = [&scope, tourId](QWidget *context, const QString &name, const QString &email) {
            return sendTest(scope, context, tourId, {name, email});
        }};
    const auto answer = co_await showBulkEmailWarning(screen, warning);
    if (answer && answer->dontShowAgain)
        (void)tellFailure(screen, scope.notifier(settingsProvider).setShowBulkEmailWarning());
    co_return answer.has_value();
}

// ---- while it runs ----

// Stays until the sending ends, which "Cancel" does, too.
Screen showSending(Scope &scope, QWidget *context, const QString &tourId) {
    Screen shown;
    const AppDialogOptions options{
        .title = "Sending Emails", .maxWidth = 400, .showCloseButton = false, .barrierDismissible = false};
    (void)CustomAppDialog::show<bool>(context, options, [&](auto close) {
        auto *content = new QWidget;
        shown = content;
        (new QVBoxLayout(content))->addWidget(new WorkStrip(scope, inquiryWorkProvider(tourId), {.fillsPlace = true}));
        scope.watch(inquiryWorkProvider(tourId), content, [close](const WorkProgress &work) {
            if (!work.isRunning) close();
        });
        return content;
    });
    return shown;
}

Task<MailResult> openDraft(Scope &scope, Screen screen, EmailDraft draft, QString promoPack) {
    if (!screen) co_return MailResult{};
    co_return MailResult{co_await launchEmail(scope, screen, draft, {.promoPack = promoPack}), {}};
}

Task<bool> isThere(Screen screen) { co_return screen != nullptr; }

InquiryRoad programRoad(Scope &scope, const Screen &screen, const QString &promoPack) {
    return {.send = [&scope, screen, promoPack](const EmailDraft &draft,
                                                std::stop_token) { return openDraft(scope, screen, draft, promoPack); },
            .isOpen = [screen] { return isThere(screen); },
            .pause = std::chrono::milliseconds(500)};
}

// ---- after it ----

// Lets the user say what became of those that nobody else knows of.
Task<InquiryReport> clearedUp(Scope &scope, Screen screen, QString tourId, InquiryReport report, bool isByProgram) {
    if (report.uncertain.isEmpty()) co_return report;
    const QString question = isByProgram
                                 ? "Your e-mail program has been given these inquiries. Tick those that you have sent."
                                 : "It isn't known whether these inquiries went out. Please look into your sent "
                                   "e-mails and tick those that are there.";
    const auto sent = co_await askWhichWereSent(scope, screen, tourId, question, report.uncertain);
    if (!sent) co_return report;
    for (const Inquiry &inquiry : std::exchange(report.uncertain, {}))
        if (sent->contains(inquiry.venue->key()))
            report.sent << inquiry;
        else if (!isByProgram) // what the user has not sent himself he didn't want to
            report.unsent.append({inquiry, "It isn't among your sent e-mails."});
    co_return report;
}

// True: the user wants to try again with those who got none.
Task<bool> tellOutcome(Screen screen, InquiryReport report, bool isByProgram) {
    if (!screen) co_return false;
    if (!report.unsent.isEmpty()) co_return co_await showUnsent(screen, report);
    const QString text = isByProgram ? "Processed %1 inquiries." : "Sent %1 emails successfully.";
    if (!report.sent.isEmpty() || report.uncertain.isEmpty())
        showSnackBar({.text = text.arg(report.sent.size()), .background = successColor, .context = screen});
    co_return false;
}

// None: it could not begin.
Task<std::optional<InquiryReport>> send(Scope &scope, Screen screen, QString tourId, QList<Inquiry> inquiries,
                                        bool isByProgram, QSet<QString> justWrittenTo) {
    const QString promoPack = scope.read(promoPackProvider(tourId));
    if (!promoPack.isEmpty() && !QFileInfo(promoPack).isReadable()) {
        ToastHelper::showErrorToast(screen, "Your promo pack can't be read: " + promoPack);
        co_return std::nullopt;
    }
    std::shared_ptr<GmailApi> mailbox;
    if (!isByProgram) {
        mailbox = co_await signInToGmail(scope, screen);
        if (!mailbox) ToastHelper::showErrorToast(screen, "Gmail sign-in failed or was cancelled.");
        if (!mailbox || !screen) co_return std::nullopt;
    }
    const InquiryRoad road = isByProgram ? programRoad(scope, screen, promoPack) : gmailRoad(scope, mailbox, promoPack);
    const auto sending = sendInquiries(scope, tourId, inquiries, road, justWrittenTo);
    showSending(scope, screen, tourId);
    co_return co_await clearedUp(scope, screen, tourId, co_await sending, isByProgram);
}

Task<> sendUntilDone(Scope &scope, Screen screen, QString tourId, QList<Inquiry> inquiries, bool isByProgram) {
    QSet<QString> writtenTo;
    while (!inquiries.isEmpty() && screen) {
        const auto report = co_await send(scope, screen, tourId, std::exchange(inquiries, {}), isByProgram, writtenTo);
        if (!report || !co_await tellOutcome(screen, *report, isByProgram)) co_return;
        for (const Inquiry &inquiry : report->sent) writtenTo << inquiry.venue->key();
        for (const auto &unsent : report->unsent) inquiries << unsent.inquiry;
    }
}

} // namespace

Task<> emailAllVenues(Scope &scope, QWidget *context, QString tourId) {
    const Screen screen = context;
    const QString provider = co_await chosenEmailProvider(scope, context);
    if (provider.isEmpty() || !screen) co_return;
    const bool isByProgram = provider == defaultAppProvider;
    if (provider != gmailProvider && !isByProgram) co_return co_await tellProviderLimitation(scope, screen, tourId);
    const auto before = scope.read(tourProvider(tourId)).value();
    if (!before || itineraryOf(*before).isEmpty()) co_return;
    hearOfOtherInquiries(scope, tourId);
    co_await clearUpEarlierInquiries(scope, screen, tourId);
    const auto tour = scope.read(tourProvider(tourId)).value();
    if (!tour || !screen) co_return;
    const QList<Inquiry> inquiries = openInquiries(*tour);
    if (inquiries.isEmpty()) {
        const auto [reason, isGood] = whyNobody(*tour);
        co_return showSnackBar({.text = reason,
                                .background = isGood ? news : warningColor,
                                .foreground = isGood ? QColor(Qt::white) : QColor(Qt::black),
                                .context = screen});
    }
    if (co_await isMeant(scope, screen, tourId, int(inquiries.size())))
        co_await sendUntilDone(scope, screen, tourId, inquiries, isByProgram);
}
