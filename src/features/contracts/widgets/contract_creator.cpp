#include "features/contracts/widgets/contract_creator.h"

#include "core/utils/text_direction.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/divider.h"
#include "core/widgets/tab_order.h"
#include "core/widgets/when_shown.h"
#include "features/contracts/providers/custom_templates_notifier.h"
#include "features/contracts/widgets/contract_fields.h"
#include "features/papers/widgets/recipient_field.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/editor_heading.h"
#include "features/shared/widgets/second_press.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"

namespace {

template<class Record> const Record *named(const QList<Record> &records, const QString &name) {
    const auto found = std::ranges::find(records, name, &Record::name);
    return found == records.end() ? nullptr : &*found;
}

template<class Record> QList<DropdownItem<QString>> itemsOf(const QList<Record> &records) {
    QList<DropdownItem<QString>> items;
    for (const Record &each : records) items.append({each.name, each.name});
    return items;
}

QString tellMissing(const QStringList &labels) {
    constexpr int most = 3;
    QStringList names;
    for (const QString &label : labels.first(std::min<qsizetype>(most, labels.size())))
        names << label.section(" (", 0, 0);
    return "Still to be filled in: " + names.join(", ") + (labels.size() > most ? " ..." : "");
}

} // namespace

ContractCreator::ContractCreator(Scope &scope, QString tour, std::function<void()> closeCreator)
    : Card({.radius = Radius::large}),
      scope(scope),
      tourId(std::move(tour)),
      close(std::move(closeCreator)),
      categories(makePicker("Select Category", &ContractCreator::chooseCategory)),
      subCategories(makePicker("Select Sub-Category", &ContractCreator::chooseSubCategory)),
      documents(makePicker("Select Document", &ContractCreator::chooseDocument)),
      formPlace(new QWidget),
      advice(new TextLabel(noLegalAdvice, {.color = AppColors::subtleText})),
      example(new TextLabel({}, {.color = AppColors::subtleText})),
      missing(new TextLabel({}, {.role = TextRole::bodySmall, .color = AppColors::subtleText})),
      create(new Button("Generate && Save",
                        {.kind = ButtonKind::filled, .icon = AppIcon::generate, .minimumHeight = ButtonHeight::main})),
      cancel(new Button({}, {.kind = ButtonKind::outlined, .minimumHeight = ButtonHeight::main})) {
    auto *heading =
        new EditorHeading({.title = "Create contract",
                           .subtitle = "Choose a recipient and template, then review the agreement details.",
                           .closable = true});
    connect(heading, &EditorHeading::closeRequested, this, [this] { close(); });
    auto *column = columnIn(this, Space::l);
    column->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    column->addWidget(heading);
    column->addWidget(guarded(scope, tourId, makeForm()));
    setFocusProxy(recipients);

    scope.watch(customTemplatesProvider, this, [this](const auto &) { show(); });
    scope.watch(contractDraftProvider(tourId), this, [this](const ContractDraft &) { show(); });
    scope.watch(contractWorkProvider(tourId), this, [this](const WorkProgress &) { show(); });
    scope.watch(contractGeneratorProvider(tourId), this, [this](const auto &) { show(); });
    scope.watch(tourRightsProvider(tourId), this, [this](const auto &) { arrange(); });
    const auto follow = whenShown(this, [this] { showTexts(); });
    scope.watch(tourProvider(tourId), this, [follow](const auto &) { follow(); });
}

ContractCreator::Picker *ContractCreator::makePicker(const QString &label,
                                                     void (ContractCreator::*choose)(const QString &)) {
    return new Picker({.label = label,
                       .onChanged = [this, choose](const QString &name) { (this->*choose)(name); },
                       .contentPadding = {14, 12}});
}

QWidget *ContractCreator::makeForm() {
    recipients = new RecipientField(
        scope, tourId,
        {.label = "Recipients",
         .onChanged =
             [this](const QStringList &keys) { scope.notifier(contractDraftProvider(tourId)).chooseRecipients(keys); },
         .hint = "Select Client(s) or Choose Manual Entry",
         .countNoun = "Items",
         .contentPadding = {14, 12}});
    auto *form = columnIn(formPlace, Space::l);
    form->addWidget(advice);
    form->addWidget(new Divider(Qt::Horizontal, &AppTheme::divider));
    form->addWidget(example);
    auto *buttons = new QHBoxLayout;
    buttons->setSpacing(Space::m);
    buttons->addWidget(create, 1);
    buttons->addWidget(cancel);
    connect(create, &Button::clicked, this, [this] { (void)generate(scope, tourId); });
    connect(cancel, &Button::clicked, this, [this] {
        if (scope.read(contractWorkProvider(tourId)).isRunning)
            scope.notifier(contractWorkProvider(tourId)).stop();
        else
            (void)discard();
    });

    auto *whole = new QWidget;
    auto *column = columnIn(whole, Space::l);
    for (QWidget *each : QWidgetList{recipients, categories, subCategories, documents, formPlace, missing})
        column->addWidget(each);
    column->addLayout(buttons);
    return whole;
}

// ---- what is chosen ----

void ContractCreator::chooseCategory(const QString &name) {
    scope.notifier(contractDraftProvider(tourId)).choose(name);
}

void ContractCreator::chooseSubCategory(const QString &name) {
    scope.notifier(contractDraftProvider(tourId)).choose(draft.category, name);
}

void ContractCreator::chooseDocument(const QString &place) {
    scope.notifier(contractDraftProvider(tourId)).choose(draft.category, draft.subCategory, offered[place.toInt()]);
}

// ---- what is shown ----

void ContractCreator::show() {
    const bool wasBegun = !draft.recipients.isEmpty();
    draft = scope.read(contractDraftProvider(tourId));
    if (wasBegun && draft.recipients.isEmpty()) close(); // before the control with the focus goes
    if (recipients->selected() != draft.recipients) recipients->setSelected(draft.recipients);
    offer();
}

void ContractCreator::offer() {
    const auto own = contractCategories(scope.read(customTemplatesProvider).value());
    const auto all = offeredContracts(own, draft.recipients.contains(manualEntry));
    const ContractCategory *group = named(all, draft.category);
    const auto subs = group ? group->subCategories : QList<ContractSubCategory>();
    if (subs.size() == 1) draft.subCategory = subs.first().name;
    const ContractSubCategory *sub = named(subs, draft.subCategory);
    offered = sub ? sub->documents : QList<ContractTemplate>();
    if (!group) draft.category.clear(); // the user has deleted it meanwhile
    if (!sub) draft.subCategory.clear();
    if (draft.document && !offered.contains(*draft.document)) draft.document.reset();

    const auto orNone = [](const QString &name) { return name.isEmpty() ? std::nullopt : std::optional(name); };
    categories->setItems(itemsOf(all));
    categories->setValue(orNone(draft.category));
    subCategories->setItems(itemsOf(subs));
    subCategories->setValue(orNone(draft.subCategory));
    QList<DropdownItem<QString>> items; // two may have one name
    for (const ContractTemplate &each : std::as_const(offered))
        items.append({QString::number(items.size()), each.name});
    documents->setItems(items);
    showDocument();
}

void ContractCreator::showDocument() {
    const auto &document = draft.document;
    documents->setValue(document ? std::optional(QString::number(offered.indexOf(*document))) : std::nullopt);
    if (document != shownDocument) makeFields();
    showTexts();
}

void ContractCreator::showTexts() {
    const auto tour = scope.read(tourProvider(tourId)).value();
    if (!tour) return arrange();
    const auto recipient = recipientWithKey(*tour, draft.shownRecipient());
    texts = draft.document ? textsFor(recipient, draft.document->fields, draft.form, *tour) : FieldTexts();
    if (fields) fields->show(texts);
    example->setVisible(recipient && draft.recipients.size() > 1);
    if (recipient)
        example->setText("Shown for " + inLine(recipient->name) +
                         ". Name, address, contact and show dates are those of each recipient. All else that is typed "
                         "here goes into every contract.");
    arrange();
}

void ContractCreator::makeFields() {
    shownDocument = draft.document;
    delete std::exchange(fields, nullptr);
    if (!shownDocument) return;
    fields = new ContractFields(scope, shownDocument->fields, [this](const QString &key, const QString &text) {
        scope.notifier(contractDraftProvider(tourId)).type(key, text);
    });
    formPlace->layout()->addWidget(fields);
    continueTabOrder(lastTabStop(documents), fields);
}

void ContractCreator::arrange() {
    const WorkProgress work = scope.read(contractWorkProvider(tourId));
    const auto &document = draft.document;
    const auto tour = scope.read(tourProvider(tourId)).value();
    QStringList empty = document ? missingFields(texts, document->fields) : QStringList();
    if (draft.recipients.isEmpty()) empty.prepend("Recipients");
    const bool isNew = !tour || !isRepeated(draft.order(), scope.read(contractGeneratorProvider(tourId)), *tour);
    subCategories->setVisible(!draft.category.isEmpty());
    documents->setVisible(!draft.subCategory.isEmpty());
    formPlace->setVisible(document.has_value());
    advice->setVisible(document && !document->isOwn());
    QStringList notes;
    if (!draft.warning.isEmpty()) notes << draft.warning;
    if (!empty.isEmpty())
        notes << tellMissing(empty);
    else if (!isNew)
        notes << "This contract was made just now.";
    missing->setVisible(document && !notes.isEmpty());
    missing->setText(notes.join('\n'));
    create->setVisible(document.has_value());
    const bool isReadOnly = scope.read(tourRightsProvider(tourId)).isReadOnly;
    create->setEnabled(work.isRunning || (!isReadOnly && document && empty.isEmpty() && isNew)); // it keeps the focus
    create->setBusy(work.isRunning);
    create->setText(work.isRunning ? work.text : "Generate && Save");
    cancel->setText(work.isRunning ? "Cancel" : "Discard");
    cancel->setVisible(work.isRunning || holdsTypedText(draft.form));
    for (QWidget *each : QWidgetList{recipients, categories, subCategories, documents, formPlace})
        each->setEnabled(!work.isRunning);
}

Task<> ContractCreator::discard() {
    if (!co_await askToDiscard(this)) co_return;
    scope.notifier(contractDraftProvider(tourId)).discard();
    close();
}

Task<> ContractCreator::generate(Scope &scope, QString tourId) {
    const ContractReport report = co_await scope.notifier(contractDraftProvider(tourId)).generate();
    stopSecondClick(); // it would confirm what nobody has read yet
    showSnackBar({.text = report.summary(), .background = report.isComplete() ? successColor : warningColor});
}
