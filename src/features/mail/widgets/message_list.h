#pragma once
// The messages of a thread, the oldest at the top. Hundreds stand at once: each is built when it comes into sight.
#include "core/values/records.h"
#include "core/widgets/scroll_view.h"
#include "features/mail/widgets/message_row.h"

class LazyRows;

class MessageList : public ScrollView {
public:
    explicit MessageList(MessageActions actions);
    void show(const Shared<EmailThread> &thread); // each time the same one; whoever reads its end sees what is new
    void slideToEnd();

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    Shared<EmailThread> shown;
    LazyRows *const rows;
    QHash<QString, qint64> keys;
    QList<int> usualHeights;
    bool isAtEnd = false;
};
