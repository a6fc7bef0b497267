#include "features/inquiries/widgets/inquiry_questions.h"

#include "core/theme/app_colors.h"
#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "features/inquiries/domain/inquiry_trace.h"
#include "features/settings/providers/date_format_provider.h"
#include "features/shared/widgets/check_row.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/dialog_buttons.h"
#include "features/shared/widgets/dialog_rows.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/venue.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_notifier.h"

#include <QBoxLayout>

namespace {

struct VenueLine {
    QString key, name, detail;
};

// ---- which were sent ----

using CloseSent = CustomAppDialog::Closer<QStringList>;

class SentList : public QWidget {
public:
    SentList(QWidget *context, const QString &question, QList<VenueLine> given, const CloseSent &close)
        : lines(std::move(given)), all(new CheckRow("All of them")) {
        all->setVisible(lines.size() > 1);
        auto *later = new Button("Ask Me Later", {.kind = ButtonKind::text});
        auto *done = new Button("Save", {.kind = ButtonKind::filled, .padding = QSize(24, 11), .minimumHeight = 42});
        auto *column = new QVBoxLayout(this);
        column->setSpacing(Space::m);
        column->addWidget(new TextLabel(question, {.color = AppColors::subtleText}));
        column->addWidget(all);
        column->addWidget(
            dialogRows(context, {.count = int(lines.size()), .make = [this](int place) { return row(lines[place]); }}));
        column->addLayout(dialogButtons({later, done}));
        connect(all, &CheckRow::changed, this, &SentList::chooseAll);
        connect(later, &Button::clicked, this, [close] { close(); });
        connect(done, &Button::clicked, this, [this, close] { close(QStringList(sent.begin(), sent.end())); });
    }

private:
    QWidget *row(const VenueLine &line) {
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
            for (const VenueLine &line : std::as_const(lines)) sent << line.key;
        for (CheckRow *row : std::as_const(rows)) row->setChecked(on);
    }

    const QList<VenueLine> lines;
    CheckRow *const all;
    QHash<QString, CheckRow *> rows;
    QSet<QString> sent;
};

Task<std::optional<QStringList>> ask(Scope &scope, QPointer<QWidget> screen, QString tourId, QString question,
                                     QList<VenueLine> lines) {
    if (!screen) co_return std::nullopt; // somebody else may sit there by now
    const auto sent = co_await CustomAppDialog::show<QStringList>(
        screen, {.title = "Were These Sent?", .maxWidth = 480, .barrierDismissible = false},
        [&](const CloseSent &close) { return new SentList(screen, question, lines, close); });
    if (!sent) co_return std::nullopt;
    QStringList others;
    for (const VenueLine &line : std::as_const(lines))
        if (!sent->contains(line.key)) others << line.key;
    const bool isStored =
        co_await tellProblem(screen, scope.notifier(tourProvider(tourId)).change([sent = *sent, others](Tour tour) {
            return withCertainty(withCertainty(std::move(tour), sent, true), others, false);
        }));
    co_return isStored ? sent : std::nullopt;
}

QList<VenueLine> uncertainLines(const Tour &tour) {
    QList<VenueLine> lines;
    const QStringList uncertain = uncertainVenues(tour);
    for (const auto &venue : tour.savedVenues)
        if (!venue->contacted && uncertain.contains(venue->key()))
            lines.append({venue->key(), venue->venueName, venue->contactEmail.value_or(QString())});
    return lines;
}

// ---- who got none ----

QWidget *unsentRow(const InquiryReport::Unsent &unsent) {
    auto *row = new QWidget;
    auto *texts = new QVBoxLayout(row);
    texts->setContentsMargins(Space::xs, Space::xs, Space::xs, Space::xs);
    texts->setSpacing(2);
    const QString night = DateFormat("EEE, MMM d")(unsent.inquiry.day->date);
    texts->addWidget(new TextLabel(unsent.inquiry.venue->venueName + "  ·  " + night, {.weight = 600}));
    if (!unsent.why.isEmpty())
        texts->addWidget(new TextLabel(unsent.why, {.role = TextRole::bodySmall, .color = &AppTheme::hint}));
    return row;
}

QWidget *makeReport(QWidget *context, const InquiryReport &report, const CustomAppDialog::Closer<bool> &close) {
    auto *content = new QWidget;
    auto *column = new QVBoxLayout(content);
    column->setSpacing(Space::m);
    auto *box = new Card({.background = &AppTheme::error, .border = {}, .radius = Radius::large});
    auto *summary = new QHBoxLayout(box);
    summary->setContentsMargins(Space::l, Space::m, Space::l, Space::m);
    summary->addWidget(new TextLabel(report.summary(), {.color = QColor(Qt::white), .weight = 600}));
    column->addWidget(box);
    column->addWidget(new TextLabel("These venues got no inquiry:", {.color = AppColors::subtleText}));
    column->addWidget(dialogRows(context, {.count = int(report.unsent.size()),
                                           .make = [report](int place) { return unsentRow(report.unsent[place]); }}));
    auto *leave = new Button("Close", {.kind = ButtonKind::text});
    auto *again = new Button("Send the Rest", {.kind = ButtonKind::filled,
                                               .icon = AppIcon::send,
                                               .foreground = QColor(Qt::black),
                                               .padding = QSize(20, 11),
                                               .minimumHeight = 42});
    column->addLayout(dialogButtons({leave, again}));
    QObject::connect(leave, &Button::clicked, content, [close] { close(false); });
    QObject::connect(again, &Button::clicked, content, [close] { close(true); });
    return content;
}

} // namespace

Task<> clearUpEarlierInquiries(Scope &scope, QWidget *context, QString tourId) {
    const auto tour = scope.read(tourProvider(tourId)).value();
    const QList<VenueLine> lines = tour ? uncertainLines(*tour) : QList<VenueLine>();
    if (lines.isEmpty()) co_return;
    co_await ask(scope, context, tourId,
                 "It isn't known whether these venues got your last inquiry. Please look into your sent e-mails and "
                 "tick those that did. The others can be written to again.",
                 lines);
}

Task<std::optional<QStringList>> askWhichWereSent(Scope &scope, QWidget *context, QString tourId, QString question,
                                                  QList<Inquiry> inquiries) {
    QList<VenueLine> lines;
    QSet<QString> known;
    for (const Inquiry &inquiry : std::as_const(inquiries)) { // a venue may have got several
        const QString key = inquiry.venue->key();
        if (!known.contains(key))
            lines.append({key, inquiry.venue->venueName, inquiry.venue->contactEmail.value_or(QString())});
        known << key;
    }
    return ask(scope, context, tourId, question, lines);
}

Task<bool> showUnsent(QWidget *context, InquiryReport report) {
    const auto answer = co_await CustomAppDialog::show<bool>(
        context, {.title = "Not All Inquiries Were Sent", .maxWidth = 480, .barrierDismissible = false},
        [&](const auto &close) { return makeReport(context, report, close); });
    co_return answer.value_or(false);
}
