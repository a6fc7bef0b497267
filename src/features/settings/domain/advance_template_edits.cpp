#include "features/settings/domain/advance_template_edits.h"

#include "core/values/ids.h"

namespace {

template<class Record> void put(QList<Shared<Record>> &records, const Record &edited, qsizetype place) {
    const auto known = std::ranges::find(records, edited.id, [](const auto &each) { return each->id; });
    if (known != records.end())
        *known = shared(edited);
    else
        records.insert(place < 0 ? records.size() : std::min(place, records.size()), shared(edited));
}

template<class Record> void remove(QList<Shared<Record>> &records, const QString &id) {
    const auto known = std::ranges::find(records, id, [](const auto &each) { return each->id; });
    if (known != records.end()) records.erase(known);
}

template<class Edit> AdvanceTemplate withEditedSection(AdvanceTemplate form, const QString &sectionId, Edit edit) {
    for (auto &section : form.sections) {
        if (section->id != sectionId) continue;
        AdvanceSection edited = *section;
        edit(edited);
        section = shared(edited);
        break;
    }
    return form;
}

void giveId(QString &id) {
    if (id.isEmpty()) id = randomUuid();
}

} // namespace

AdvanceTemplate newAdvanceTemplate() {
    return AdvanceTemplate::create({}, AdvanceTemplate::defaultTemplate().sections);
}

AdvanceTemplate duplicateOf(const AdvanceTemplate &form) {
    AdvanceTemplate copy = withIds(form);
    copy.id = randomUuid();
    copy.name += " (Copy)";
    return copy;
}

AdvanceTemplate withIds(AdvanceTemplate form) {
    giveId(form.id);
    for (auto &section : form.sections) {
        AdvanceSection identified = *section;
        giveId(identified.id);
        for (auto &field : identified.fields) {
            if (!field->id.isEmpty()) continue;
            AdvanceField named = *field;
            giveId(named.id);
            field = shared(named);
        }
        section = shared(identified);
    }
    return form;
}

bool hasAllIds(const QList<Shared<AdvanceTemplate>> &forms) {
    return std::ranges::all_of(forms, [](const auto &form) {
        return !form->id.isEmpty() && std::ranges::all_of(form->sections, [](const auto &section) {
            return !section->id.isEmpty() &&
                   std::ranges::all_of(section->fields, [](const auto &field) { return !field->id.isEmpty(); });
        });
    });
}

QString problemIn(const AdvanceTemplate &form) {
    if (form.name.trimmed().isEmpty()) return "Please enter a template name";
    return form.allFields().isEmpty() ? "Please add at least one field" : QString();
}

AdvanceTemplate withSection(AdvanceTemplate form, const AdvanceSection &section, qsizetype place) {
    put(form.sections, section, place);
    return form;
}

AdvanceTemplate withoutSection(AdvanceTemplate form, const QString &sectionId) {
    remove(form.sections, sectionId);
    return form;
}

AdvanceTemplate withField(AdvanceTemplate form, const QString &sectionId, const AdvanceField &field, qsizetype place) {
    return withEditedSection(std::move(form), sectionId,
                             [&](AdvanceSection &section) { put(section.fields, field, place); });
}

AdvanceTemplate withoutField(AdvanceTemplate form, const QString &sectionId, const QString &fieldId) {
    return withEditedSection(std::move(form), sectionId,
                             [&](AdvanceSection &section) { remove(section.fields, fieldId); });
}
