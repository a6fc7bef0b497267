#include "features/mail/widgets/new_conversation_button.h"

#include "core/widgets/button.h"
#include "features/mail/providers/venue_messages_notifier.h"

Button *makeNewConversationButton(Scope &scope, const QString &conversation) {
    auto *button = new Button("New Conversation", {.kind = ButtonKind::filled, .icon = AppIcon::add});
    QObject::connect(button, &Button::clicked, button,
                     [&scope, conversation] { scope.notifier(venueMessagesProvider(conversation)).startNewThread(); });
    return button;
}
