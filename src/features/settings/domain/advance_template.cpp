#include "features/settings/domain/advance_template.h"

#include "core/values/fields.h"
#include "core/values/ids.h"

namespace {

const Fields<AdvanceField> field{
    {"id", &AdvanceField::id, as::strictText},
    {"label", &AdvanceField::label, as::strictText},
    {"type", &AdvanceField::type, as::strictText},
};

const Fields<AdvanceSection> section{
    {"id", &AdvanceSection::id, as::strictText},
    {"title", &AdvanceSection::title, as::strictText},
    {"columns", &AdvanceSection::columns, as::wholeNumber},
    {"fields", &AdvanceSection::fields, as::strictRecords<AdvanceField>},
    {"iconName", &AdvanceSection::iconName, as::strictText, WhenAbsent::LeftOut},
};

// Older templates have one list of fields and no sections.
QList<Shared<AdvanceSection>> sections(const JsonObject &map) {
    if (map.contains(u"fields") && !map.contains(u"sections"))
        return {as::record<AdvanceSection>(
            JsonObject{{"id", "migrated_section"}, {"title", "General"}, {"fields", map[u"fields"]}})};
    const Json &sections = map[u"sections"];
    return sections.isNull() ? QList<Shared<AdvanceSection>>() : as::strictRecords<AdvanceSection>(sections);
}

const Fields<AdvanceTemplate> form{
    {"id", &AdvanceTemplate::id, as::strictText},
    {"name", &AdvanceTemplate::name, as::strictText},
    {{"sections", "fields"}, &AdvanceTemplate::sections, sections},
};

} // namespace

AdvanceField AdvanceField::create(const QString &label, const QString &type) { return {randomUuid(), label, type}; }
AdvanceField AdvanceField::fromMap(const Json &map) { return field.read(map); }
JsonObject AdvanceField::toMap() const { return field.write(*this); }

AdvanceSection AdvanceSection::create(const QString &title) { return {.id = randomUuid(), .title = title}; }
AdvanceSection AdvanceSection::fromMap(const Json &map) { return section.read(map); }
JsonObject AdvanceSection::toMap() const { return section.write(*this); }

AdvanceTemplate AdvanceTemplate::create(const QString &name, const QList<Shared<AdvanceSection>> &sections) {
    return {randomUuid(), name, sections};
}
AdvanceTemplate AdvanceTemplate::fromMap(const Json &map) { return form.read(map); }
JsonObject AdvanceTemplate::toMap() const { return form.write(*this); }

QList<Shared<AdvanceField>> AdvanceTemplate::allFields() const {
    QList<Shared<AdvanceField>> fields;
    for (const auto &section : sections) fields += section->fields;
    return fields;
}

AdvanceTemplate AdvanceTemplate::defaultTemplate() {
    static const AdvanceTemplate standard{
        "default_template",
        "Standard Advance",
        {
            shared(AdvanceSection{"contacts_section",
                                  "Contacts",
                                  2,
                                  {
                                      shared(AdvanceField{"venueContactName", "Venue Contact Name"}),
                                      shared(AdvanceField{"venueContactPhone", "Venue Contact Phone"}),
                                      shared(AdvanceField{"productionContactName", "Production Contact Name"}),
                                      shared(AdvanceField{"productionContactPhone", "Production Contact Phone"}),
                                  },
                                  "users"}),
            shared(AdvanceSection{
                "logistics_section",
                "Logistics",
                1,
                {
                    shared(AdvanceField{"parkingInfo", "Parking / Load-in Instructions", "multiline"}),
                    shared(AdvanceField{"technicalNotes", "Technical Details (PA, Power, etc)", "multiline"}),
                },
                "truck"}),
        },
    };
    return standard;
}
