#include "features/tour_setup/presentation/wizard_questions.h"

#include "core/widgets/shown_window.h"
#include "features/shared/widgets/question_dialog.h"
#include "features/shared/widgets/toasts.h"

namespace {

struct WizardQuestion {
    AppIcon icon;
    QString title, text, no, yes;
    bool canBeClosed = false;
    ThemeColor color = &AppTheme::primary;
};

Task<std::optional<bool>> ask(QWidget *context, const WizardQuestion &question) {
    const bool isLow = shownWindow(context)->height() < scaled(400); // the text can't make room for the answers
    return askQuestion<bool>(context,
                             {
                                 .icon = question.icon,
                                 .iconColor = question.color,
                                 .title = question.title,
                                 .titleLook = {.role = TextRole::titleLarge, .weight = 700},
                                 .gap = 16,
                                 .text = question.text,
                                 .textLook = {.size = 14, .lineHeight = 1.5},
                                 .gapAboveButtons = 24,
                                 .buttons = {{question.no, false, {.kind = ButtonKind::text}},
                                             {question.yes, true, positiveAnswer({18, 12}), true}},
                                 .dialog = {.maxWidth = 550,
                                            .showCloseButton = question.canBeClosed,
                                            .contentPadding = QMargins(20, question.canBeClosed ? 0 : 32, 20, 32),
                                            .radius = 24,
                                            .contentScrolls = isLow},
                             });
}

} // namespace

Task<bool> askToLeaveWizard(QWidget *context) {
    const auto stays = co_await ask(
        context, {.icon = AppIcon::warning,
                  .title = "Exit Setup?",
                  .text = "Are you sure you want to exit the tour setup wizard? Your progress will be lost.",
                  .no = "Exit",
                  .yes = "Continue",
                  .color = warningColor});
    co_return !stays.value_or(true);
}

Task<bool> askToStartGeneration(QWidget *context) {
    const auto starts = co_await ask(
        context,
        {.icon = AppIcon::generate,
         .title = "Start Tour Creation?",
         .text = "The Velquarin AI agent is about to go out and start your tour creation. Depending on how long your "
                 "tour is, and how close of a match your similar artist is to you, this can take anything from a few "
                 "minutes to a few hours.\n\nThe app must be left open to complete the process, and you should not "
                 "cancel or close the process unless absolutely necessary.",
         .no = "Cancel",
         .yes = "Let's Go!"});
    co_return starts.value_or(false);
}

Task<std::optional<bool>> askForUnknownCapacities(QWidget *context) {
    return ask(context,
               {.icon = AppIcon::help,
                .title = "Include unknown capacities?",
                .text = "The capacities of some venues may not be found by our agent because the venues don't "
                        "advertise this data publicly. Most of the time this happens with smaller venues because "
                        "larger, more established ones typically advertise this information.\n\nWould you like to "
                        "include venues where no capacity was found in your search, or only include venues we have a "
                        "definite capacity for? We'd recommend including them if you are aiming to play in smaller "
                        "venues so you don't miss out on potential opportunities, but you can exclude them if going "
                        "for larger venues.\n\nTip: You can always give these venues a quick call and check their "
                        "capacities and then add it in yourself later",
                .no = "Known Capacities Only",
                .yes = "Include Unknown Capacities",
                .canBeClosed = true});
}

Task<std::optional<bool>> askForUnknownVenueTypes(QWidget *context) {
    return ask(context,
               {.icon = AppIcon::help,
                .title = "Include unknown venue types?",
                .text = "Some venues don't have a clearly classified type (like Club, Theater, Bar, etc.) in our "
                        "database.\n\nWould you like to include these unclassified/unknown venues in your search, or "
                        "only include venues that match your selected types exactly?\n\nWe'd recommend including them "
                        "if you want the widest selection, but you can exclude them if you only want strictly matched "
                        "venue types.",
                .no = "Strict Matches Only",
                .yes = "Include Unknown Types",
                .canBeClosed = true});
}
