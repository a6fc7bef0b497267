#include "features/settings/presentation/advance_template_editor_screen.h"

#include "core/utils/formatters.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/page_width.h"
#include "core/widgets/pill.h"
#include "core/widgets/record_rows.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/shown_window.h"
#include "core/widgets/text_field.h"
#include "features/auth/providers/account_providers.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/settings/domain/advance_template_edits.h"
#include "features/settings/presentation/advance_section_card.h"
#include "features/settings/presentation/advance_template_dialogs.h"
#include "features/settings/presentation/page_header.h"
#include "features/settings/presentation/unsaved_page.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/tell_failure.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/domain/record_join.h"
#include "features/work/providers/unsaved_work.h"
#include "features/work/widgets/kept_input.h"

namespace {

const QString beforeKey = "before"; // in what is left without saving: what was changed in it

AdvanceTemplate toBeEdited(const Shared<AdvanceTemplate> &given) {
    return given ? withIds(*given) : newAdvanceTemplate();
}

QString draftOf(Scope &scope) {
    const auto given = scope.read(advanceTemplateEditorDataProvider);
    return "advance template/" + scope.read(targetUserIdProvider) + '/' + (given ? given->id : QString());
}

JsonObject contentOf(AdvanceTemplate form) {
    form.id.clear();
    return form.toMap();
}

} // namespace

AdvanceTemplateEditorScreen::AdvanceTemplateEditorScreen(Scope &scope)
    : scope(scope),
      draft(draftOf(scope)),
      form(toBeEdited(scope.read(advanceTemplateEditorDataProvider))),
      before(form),
      cards(new RecordCards<AdvanceSectionCard>(Space::l)) {
    auto *add = new Button("Add New Section", {.kind = ButtonKind::outlined, .icon = AppIcon::add});
    connect(add, &Button::clicked, this, [this] { (void)askSection({}); });
    auto *content = new QWidget;
    auto *inside = columnIn(content, Space::l);
    inside->setContentsMargins(Space::page, Space::s, Space::page, 80); // for what floats above it
    inside->addWidget(makeNameCard());
    inside->addWidget(cards);
    inside->addWidget(add);
    inside->addStretch();
    auto *page = new QWidget;
    auto *column = columnIn(page);
    column->addWidget(makeHeader());
    column->addWidget(new ScrollView(content), 1);
    setLayout(inPageWidth(page, 1160));
    const auto given = scope.read(advanceTemplateEditorDataProvider);
    offerToGoOn(
        scope, this, advanceTemplateEditorVisibleProvider,
        {.form = draft, .whenLeft = "Your changes to the template have not been saved.", .open = [&scope, given] {
             scope.write(advanceTemplateEditorDataProvider, given);
             scope.write(advanceTemplateEditorVisibleProvider, true);
         }});
    if (auto unsaved = scope.notifier(unsavedWorkProvider).find<AdvanceTemplate>(draft)) {
        offerToDiscard(this, [this] { showWhole(before); });
        const Json known = unsaved->others[beforeKey]; // older versions kept none
        if (known.isMap()) before = AdvanceTemplate::fromMap(known);
        unsaved->others.remove(beforeKey);
        showWhole(*unsaved);
        takeNews();
    } else {
        edit(form);
    }
}

void AdvanceTemplateEditorScreen::showWhole(const AdvanceTemplate &whole) {
    name->setText(whole.name);
    edit(whole);
}

void AdvanceTemplateEditorScreen::takeNews() {
    const auto latest = stored();
    if (!latest) return;
    const Json joined = joinFields({Json(before.toMap()), edited().toMap(), latest->toMap()});
    before = *latest;
    showWhole(AdvanceTemplate::fromMap(joined));
}

QWidget *AdvanceTemplateEditorScreen::makeHeader() {
    auto *save = new Button("Save Template",
                            {.kind = ButtonKind::filled, .icon = AppIcon::save, .minimumHeight = ButtonHeight::bar});
    connect(save, &Button::clicked, this, [this, save] { (void)save->busyWhile(this->save()); });
    const PageHeader header =
        makePageHeader(stored() ? "Edit Advance Template" : "Create Advance Template", {save}, [this] { close(); });
    badge = header.badge;
    return header.widget;
}

QWidget *AdvanceTemplateEditorScreen::makeNameCard() {
    name = new TextField(
        {.label = "Template Name", .hint = "e.g. Standard Show, Festival Set, Club Tour", .text = form.name});
    connect(name, &TextField::textEdited, this, [this] { keepUnsaved(); });
    summary = new Pill;
    auto *card = new Card;
    auto *column = columnIn(card, Space::m);
    column->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    column->addWidget(name);
    column->addWidget(summary, 0, Qt::AlignLeft);
    return card;
}

AdvanceSectionCard *AdvanceTemplateEditorScreen::makeCard() {
    return new AdvanceSectionCard({
        .edit = [this](const AdvanceSection &section) { (void)askSection(section); },
        .remove =
            [this](const AdvanceSection &section) {
                const auto isIt = [&section](const auto &each) { return each->id == section.id; };
                const auto place = std::ranges::find_if(form.sections, isIt) - form.sections.begin();
                remove(withoutSection(form, section.id), "Section \"" + section.title + "\" removed.",
                       [section, place](const AdvanceTemplate &latest) { return withSection(latest, section, place); });
            },
        .addField = [this](const AdvanceSection &section) { (void)askField(section.id, {}); },
        .editField = [this](const AdvanceSection &section,
                            const AdvanceField &field) { (void)askField(section.id, field); },
        .removeField =
            [this](const AdvanceSection &section, const AdvanceField &field) {
                const auto isIt = [&field](const auto &each) { return each->id == field.id; };
                const auto place = std::ranges::find_if(section.fields, isIt) - section.fields.begin();
                remove(withoutField(form, section.id, field.id), "Field \"" + field.label + "\" removed.",
                       [id = section.id, field, place](const AdvanceTemplate &latest) {
                           return withField(latest, id, field, place);
                       });
            },
    });
}

void AdvanceTemplateEditorScreen::edit(AdvanceTemplate next) {
    form = std::move(next);
    const qsizetype sections = form.sections.size();
    badge->setText(counted(sections, "Section"));
    summary->setText(QString("%1 Sections • %2 Fields").arg(sections).arg(form.allFields().size()));
    cards->show(form.sections, [this](const auto &) { return makeCard(); });
    cards->setVisible(sections > 0);
    keepUnsaved();
}

void AdvanceTemplateEditorScreen::remove(const AdvanceTemplate &without, const QString &what,
                                         const std::function<AdvanceTemplate(AdvanceTemplate)> &putBack) {
    edit(without);
    showSnackBar({.text = what,
                  .action = "Undo",
                  .onAction =
                      [screen = QPointer(this), putBack] {
                          if (screen) screen->edit(putBack(screen->form));
                      },
                  .context = this});
}

Task<> AdvanceTemplateEditorScreen::askSection(std::optional<AdvanceSection> section) {
    if (const auto answer = co_await askForSection(this, section)) edit(withSection(form, *answer));
}

Task<> AdvanceTemplateEditorScreen::askField(QString sectionId, std::optional<AdvanceField> field) {
    if (const auto answer = co_await askForField(this, field)) edit(withField(form, sectionId, *answer));
}

// ---- storing

Shared<AdvanceTemplate> AdvanceTemplateEditorScreen::stored() const {
    const auto forms = scope.read(settingsProvider).value().advanceTemplates;
    const auto known = std::ranges::find(forms, form.id, [](const auto &each) { return each->id; });
    return known == forms.end() ? nullptr : *known;
}

AdvanceTemplate AdvanceTemplateEditorScreen::edited() const {
    AdvanceTemplate result = form;
    result.name = name->text().trimmed();
    return result;
}

void AdvanceTemplateEditorScreen::keepUnsaved() {
    AdvanceTemplate now = edited();
    const bool isEdited = contentOf(now) != contentOf(before);
    now.others.set(beforeKey, before.toMap());
    scope.notifier(unsavedWorkProvider).keep(draft, isEdited ? Json(now.toMap()) : Json());
}

Task<> AdvanceTemplateEditorScreen::save() {
    if (stored()) co_await scope.notifier(settingsProvider).fetchNews();
    takeNews();
    const AdvanceTemplate finished = edited();
    if (const QString problem = problemIn(finished); !problem.isEmpty())
        co_return showSnackBar({.text = problem, .context = this});
    SettingsNotifier &settings = scope.notifier(settingsProvider);
    const auto change = stored() ? settings.updateAdvanceTemplate(finished) : settings.addAdvanceTemplate(finished);
    if (!co_await tellFailure(this, settings.kept(change), "The template could not be saved: ")) co_return;
    scope.notifier(unsavedWorkProvider).keep(draft, {});
    if (!topLayer(window())) close(); // else the user is already adding something
}

void AdvanceTemplateEditorScreen::close() {
    scope.write(advanceTemplateEditorVisibleProvider, false);
    scope.write(advanceTemplateEditorDataProvider, {});
}
