#pragma once
// One e-mail as a bubble: the user's own stand at the right, all others at the left.
#include "features/tours/domain/email_thread.h"

#include <QWidget>

#include <functional>

struct MessageActions {
    std::function<void(const QString &address)> openLink; // https://... or mailto:...
    std::function<void(const VenueMessage &message, const MailAttachment &file)> openFile;
};

class MessageRow : public QWidget {
public:
    MessageRow(const VenueMessage &message, const MessageActions &actions);
    static int usualHeight(const VenueMessage &message); // before it is built

    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int width) const override;
    QSize sizeHint() const override { return {400, heightForWidth(400)}; }

protected:
    bool event(QEvent *event) override;

private:
    int widthOfBubble(int width) const;

    QWidget *const bubble;
    const bool isFromMe;
};
