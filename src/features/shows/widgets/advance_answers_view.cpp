#include "features/shows/widgets/advance_answers_view.h"

#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/column.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "core/widgets/wrap_layout.h"

class AnswerRow : public QWidget {
public:
    explicit AnswerRow(std::function<void(const AdvanceAnswer &answer)> take)
        : label(new TextLabel({}, {.weight = 600})),
          mine(new TextLabel),
          theirs(new TextLabel),
          accept(new Button("Accept", {.kind = ButtonKind::outlined, .minimumHeight = ButtonHeight::row})),
          same(new IconLabel(AppIcon::check, {.color = AppColors::positiveText, .size = 20})) {
        auto *row = rowIn(this, Space::m);
        row->setContentsMargins(Space::l, Space::m, Space::l, Space::m);
        auto *texts = new QVBoxLayout;
        texts->setSpacing(Space::xs);
        texts->addWidget(label);
        auto *values = new QHBoxLayout;
        values->setSpacing(Space::l);
        for (TextLabel *value : {mine, theirs}) {
            auto *side = new QVBoxLayout;
            side->setSpacing(2);
            side->addWidget(new TextLabel(value == mine ? "You" : "Venue",
                                          {.role = TextRole::bodySmall, .color = AppColors::subtleText}));
            side->addWidget(value);
            side->addStretch();
            values->addLayout(side, 1);
        }
        texts->addLayout(values);
        row->addLayout(texts, 1);
        auto *end = new QGridLayout; // as wide in each row
        end->addWidget(accept, 0, 0);
        end->addWidget(same, 0, 0, Qt::AlignCenter);
        row->addLayout(end);
        QSizePolicy policy = accept->sizePolicy();
        policy.setRetainSizeWhenHidden(true);
        accept->setSizePolicy(policy);
        connect(accept, &Button::clicked, this, [this, take = std::move(take)] { take(*answer); });
    }
    void setRecord(const Shared<AdvanceAnswer> &latest) {
        answer = latest;
        label->setText(answer->label);
        mine->setText(answer->mine.trimmed().isEmpty() ? "–" : answer->mine);
        theirs->setText(answer->theirs);
        accept->setAccessibleName("Accept " + answer->label);
    }
    void setMayTake(bool on) {
        accept->setVisible(on && answer->isAskedFor && !answer->isTaken());
        same->setVisible(answer->isTaken());
    }

private:
    Shared<AdvanceAnswer> answer;
    TextLabel *const label, *const mine, *const theirs;
    Button *const accept;
    IconLabel *const same;
};

namespace {

struct Step {
    AppIcon icon;
    QString title, text;
};

Step stepOf(AdvanceState state, qsizetype answers, qsizetype differing) {
    if (state == AdvanceState::Agreed)
        return {AppIcon::lock, "Agreed with the venue", "The day's details are locked. Unlock them to change one."};
    if (state == AdvanceState::Asked)
        return {AppIcon::pending, "Waiting for the venue",
                "Its answers appear here beside your own values as soon as it has filled in the form."};
    if (answers == 0)
        return {AppIcon::mail, "Ask the venue for the details of the day",
                "It gets an email with a link to a short form. Its answers appear here beside your own values."};
    if (differing == 0)
        return {AppIcon::checkCircle, "You and the venue say the same",
                "Lock the details as agreed, so that nobody changes them by mistake."};
    return {AppIcon::forum, "The venue has answered",
            differing == 1 ? "One answer differs from what you have."
                           : QString("%1 answers differ from what you have.").arg(differing)};
}

Button *bar(const QString &text, ButtonKind kind, AppIcon icon) {
    return new Button(text, {.kind = kind, .icon = icon, .minimumHeight = ButtonHeight::bar});
}

} // namespace

AdvanceAnswersView::AdvanceAnswersView(Scope &scope, ShowPlace show)
    : scope(scope),
      place(std::move(show)),
      icon(new IconLabel(AppIcon::mail, {.color = AppColors::subtleText, .size = 24})),
      title(new TextLabel({}, {.role = TextRole::titleMedium})),
      text(new TextLabel({}, {.color = AppColors::subtleText})),
      ask(bar("Ask the Venue", ButtonKind::filled, AppIcon::send)),
      look(bar("Look for Answers", ButtonKind::outlined, AppIcon::refresh)),
      takeAll(bar("Accept All", ButtonKind::filled, AppIcon::check)),
      rows(new RecordRows<AnswerRow>),
      answers(new Card({.radius = Radius::large})) {
    auto *step = new Card({.radius = Radius::large});
    auto *inStep = rowIn(step, Space::m);
    inStep->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    inStep->addWidget(icon, 0, Qt::AlignTop);
    auto *texts = new QVBoxLayout;
    texts->setSpacing(Space::xs);
    texts->addWidget(title);
    texts->addWidget(text);
    auto *buttons = new WrapLayout(nullptr, {Space::s, Space::s});
    buttons->setContentsMargins(0, Space::m, 0, 0);
    for (Button *each : {takeAll, ask, look}) buttons->addWidget(each);
    texts->addLayout(buttons);
    inStep->addLayout(texts, 1);
    columnIn(answers)->addWidget(rows);
    auto *column = columnIn(this, Space::l);
    column->addWidget(step);
    column->addWidget(answers);

    connect(ask, &Button::clicked, this, [this] { (void)ask->busyWhile(askVenue(this->scope, this, place)); });
    connect(look, &Button::clicked, this, [this] { (void)look->busyWhile(lookForAnswers(this->scope, this, place)); });
    connect(takeAll, &Button::clicked, this, [this] { (void)takeAnswers(this->scope, this, place, differing); });
}

void AdvanceAnswersView::tell(const ShowSchedule &show, bool isReadOnly) {
    const auto given = advanceAnswers(show);
    const AdvanceState state = advanceState(show);
    const bool mayTake = !isReadOnly && state != AdvanceState::Agreed;
    differing = openAnswers(show);
    const Step step = stepOf(state, given.size(), differing.size());
    icon->setIcon(step.icon);
    title->setText(step.title);
    text->setText(step.text);

    const bool isFirst = state == AdvanceState::Draft && given.isEmpty();
    ask->setText(isFirst ? "Ask the Venue" : "Ask Again");
    ask->setLook({.kind = isFirst ? ButtonKind::filled : ButtonKind::outlined,
                  .icon = AppIcon::send,
                  .minimumHeight = ButtonHeight::bar});
    ask->setVisible(mayTake);
    look->setVisible(mayTake && !isFirst);
    takeAll->setVisible(mayTake && !differing.isEmpty());

    QList<Shared<AdvanceAnswer>> records;
    for (const AdvanceAnswer &answer : given) records << shared(answer);
    rows->show(records, [this](const auto &) {
        return new AnswerRow([this](const AdvanceAnswer &answer) { (void)takeAnswers(scope, this, place, {answer}); });
    });
    for (AnswerRow *row : rows->all()) row->setMayTake(mayTake);
    answers->setVisible(!given.isEmpty());
}
