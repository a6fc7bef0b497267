#include "features/mail/widgets/mail_questions.h"

#include "core/theme/app_colors.h"
#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/column.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/check_row.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/dialog_buttons.h"
#include "features/shared/widgets/dialog_rows.h"
#include "features/shared/widgets/toasts.h"

namespace {

// ---- which were sent ----

using CloseSent = CustomAppDialog::Closer<QStringList>;

class SentList : public QWidget {
public:
    SentList(QWidget *context, const SentQuestion &question, const CloseSent &close)
        : lines(question.items), all(new CheckRow("All of them")) {
        auto *later = new Button("Ask Me Later", {.kind = ButtonKind::text});
        auto *done = new Button("Save", {.kind = ButtonKind::filled});
        auto *column = columnIn(this, Space::m);
        column->addWidget(new TextLabel(question.text, {.color = AppColors::subtleText}));
        column->addWidget(all);
        all->setVisible(lines.size() > 1);
        column->addWidget(
            dialogRows(context, {.count = int(lines.size()), .make = [this](int place) { return row(lines[place]); }}));
        column->addLayout(dialogButtons({later, done}));
        connect(all, &CheckRow::changed, this, &SentList::chooseAll);
        connect(later, &Button::clicked, this, [close] { close(); });
        connect(done, &Button::clicked, this, [this, close] { close(QStringList(sent.begin(), sent.end())); });
    }

private:
    QWidget *row(const MailItem &line) {
        auto *row = new CheckRow(line.name, line.detail);
        row->setChecked(sent.contains(line.key));
        rows.insert(line.key, row);
        connect(row, &CheckRow::changed, this, [this, key = line.key](bool on) {
            if (on)
                sent << key;
            else
                sent.remove(key);
            all->setChecked(sent.size() == lines.size());
        });
        return row;
    }

    void chooseAll(bool on) {
        sent.clear();
        if (on)
            for (const MailItem &line : std::as_const(lines)) sent << line.key;
        for (CheckRow *row : std::as_const(rows)) row->setChecked(on);
    }

    const QList<MailItem> lines;
    CheckRow *const all;
    QHash<QString, CheckRow *> rows;
    QSet<QString> sent;
};

// ---- who got none ----

QWidget *unsentRow(const MailReport::Unsent &unsent) {
    auto *row = new QWidget;
    auto *texts = columnIn(row, 2);
    texts->setContentsMargins(Space::xs, Space::xs, Space::xs, Space::xs);
    texts->addWidget(new TextLabel(unsent.item.name, {.weight = 600}));
    for (const QString &line : {unsent.item.detail, unsent.why})
        if (!line.isEmpty())
            texts->addWidget(new TextLabel(line, {.role = TextRole::bodySmall, .color = &AppTheme::hint}));
    return row;
}

QWidget *makeReport(QWidget *context, const MailReport &report, const CustomAppDialog::Closer<bool> &close) {
    auto *content = new QWidget;
    auto *column = columnIn(content, Space::m);
    auto *box = new Card({.background = warningColor, .border = {}, .radius = Radius::large});
    auto *summary = new QHBoxLayout(box);
    summary->setContentsMargins(Space::l, Space::m, Space::l, Space::m);
    summary->addWidget(new TextLabel(report.summary(), {.color = QColor(Qt::black), .weight = 600}));
    column->addWidget(box);
    column->addWidget(new TextLabel("These got no email:", {.color = AppColors::subtleText}));
    column->addWidget(dialogRows(context, {.count = int(report.unsent.size()),
                                           .make = [report](int place) { return unsentRow(report.unsent[place]); }}));
    auto *leave = new Button("Close", {.kind = ButtonKind::text});
    auto *again = new Button("Send the Rest",
                             {.kind = ButtonKind::filled, .icon = AppIcon::send, .foreground = QColor(Qt::black)});
    column->addLayout(dialogButtons({leave, again}));
    again->setVisible(!report.rest().isEmpty());
    QObject::connect(leave, &Button::clicked, content, [close] { close(false); });
    QObject::connect(again, &Button::clicked, content, [close] { close(true); });
    return content;
}

} // namespace

Task<std::optional<QStringList>> askWhichWereSent(QWidget *context, SentQuestion question) {
    const QPointer<QWidget> screen = context;
    const auto sent = co_await CustomAppDialog::show<QStringList>(
        context, {.badge = AppIcon::help, .title = "Were These Sent?", .maxWidth = 480, .barrierDismissible = false},
        [&](const CloseSent &close) { return new SentList(context, question, close); });
    if (!sent) co_return std::nullopt;
    QStringList others;
    for (const MailItem &item : std::as_const(question.items))
        if (!sent->contains(item.key)) others << item.key;
    QString problem;
    if (!sent->isEmpty()) problem = co_await question.record(*sent, Sent::Yes);
    if (!others.isEmpty() && problem.isEmpty()) problem = co_await question.record(others, Sent::No);
    if (problem.isEmpty()) co_return sent;
    if (screen) ToastHelper::showErrorToast(screen, problem);
    co_return std::nullopt;
}

Task<bool> showUnsent(QWidget *context, MailReport report) {
    const auto answer =
        co_await CustomAppDialog::show<bool>(context,
                                             {.badge = AppIcon::mailUnread,
                                              .title = "Not All Emails Were Sent",
                                              .maxWidth = 480,
                                              .barrierDismissible = false},
                                             [&](const auto &close) { return makeReport(context, report, close); });
    co_return answer.value_or(false);
}
