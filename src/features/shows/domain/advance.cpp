#include "features/shows/domain/advance.h"

#include "core/values/fields.h"

namespace {

using Text = std::variant<QString ShowSchedule::*, std::optional<QString> ShowSchedule::*>;

const QHash<QString, Text> &standardFields() {
    static const QHash<QString, Text> fields{
        {"loadInTime", &ShowSchedule::loadInTime},
        {"soundcheckTime", &ShowSchedule::soundcheckTime},
        {"doorsTime", &ShowSchedule::doorsTime},
        {"supportTime", &ShowSchedule::supportTime},
        {"headlinerTime", &ShowSchedule::headlinerTime},
        {"curfewTime", &ShowSchedule::curfewTime},
        {"venueContactName", &ShowSchedule::venueContactName},
        {"venueContactPhone", &ShowSchedule::venueContactPhone},
        {"productionContactName", &ShowSchedule::productionContactName},
        {"productionContactPhone", &ShowSchedule::productionContactPhone},
        {"parkingInfo", &ShowSchedule::parkingInfo},
        {"technicalNotes", &ShowSchedule::technicalNotes},
        {"notes", &ShowSchedule::notes},
    };
    return fields;
}

AdvanceSection timesOfDay() {
    AdvanceSection times{.id = "times_section", .title = "Times", .columns = 3, .iconName = "clock"};
    for (const auto &[id, label] : {std::pair("loadInTime", "Load-in"), std::pair("soundcheckTime", "Soundcheck"),
                                    std::pair("doorsTime", "Doors"), std::pair("supportTime", "Support"),
                                    std::pair("headlinerTime", "Headliner"), std::pair("curfewTime", "Curfew")})
        times.fields << shared(AdvanceField{.id = id, .label = label, .type = "time"});
    return times;
}

QString standardValue(const ShowSchedule &show, const QString &id) {
    const auto field = standardFields().constFind(id);
    if (field == standardFields().cend()) return {};
    if (const auto *text = std::get_if<QString ShowSchedule::*>(&*field)) return show.**text;
    return (show.*std::get<std::optional<QString> ShowSchedule::*>(*field)).value_or(QString());
}

void setStandardValue(ShowSchedule &show, const QString &id, const QString &value) {
    const auto field = standardFields().constFind(id);
    if (field == standardFields().cend()) return;
    if (const auto *text = std::get_if<QString ShowSchedule::*>(&*field))
        show.**text = value;
    else
        show.*std::get<std::optional<QString> ShowSchedule::*>(*field) =
            value.isEmpty() ? std::optional<QString>() : value;
}

bool isBlank(const QString &text) { return text.trimmed().isEmpty(); }

QHash<QString, QString> labelsOf(const AdvanceTemplate &form) {
    QHash<QString, QString> labels;
    for (const auto &field : form.allFields()) labels.insert(field->id, field->label);
    return labels;
}

// The plan tells them, also where a template doesn't ask for any.
AdvanceTemplate withTimes(AdvanceTemplate form) {
    static const Shared<AdvanceSection> times = shared(timesOfDay());
    const auto asked = labelsOf(form);
    if (std::ranges::none_of(times->fields, [&asked](const auto &time) { return asked.contains(time->id); }))
        form.sections.prepend(times);
    return form;
}

AdvanceTemplate standardForm() { return withTimes(AdvanceTemplate::defaultTemplate()); }

} // namespace

AdvanceState advanceState(const ShowSchedule &show) {
    return as::name<AdvanceState>(show.status).value_or(AdvanceState::Draft);
}

void setAdvanceState(ShowSchedule &show, AdvanceState state) {
    show.status = namesOf(state)[size_t(state)];
    show.isReopened.reset();
}

AdvanceTemplate advanceForm(const ShowSchedule &show) {
    return show.activeAdvanceTemplate ? withTimes(*show.activeAdvanceTemplate) : standardForm();
}

QString advanceValue(const ShowSchedule &show, const QString &fieldId) {
    const QString value = standardValue(show, fieldId);
    return isBlank(value) && show.advanceData ? (*show.advanceData)[fieldId].toString(value) : value;
}

void setAdvanceValue(ShowSchedule &show, const QString &fieldId, const QString &text) {
    setStandardValue(show, fieldId, text);
    if (!show.activeAdvanceTemplate) return;
    if (!show.advanceData) show.advanceData.emplace();
    show.advanceData->set(fieldId, text);
}

void chooseAdvanceTemplate(ShowSchedule &show, const Shared<AdvanceTemplate> &chosen) {
    show.activeAdvanceTemplate = chosen;
    if (!chosen) show.advanceData.reset();
}

QStringList lostWithTemplate(const ShowSchedule &show) {
    QStringList lost;
    const auto labels = labelsOf(advanceForm(show));
    for (const auto &[id, value] : show.advanceData.value_or(JsonObject()))
        if (!standardFields().contains(id) && !isBlank(value.toString())) lost << labels.value(id, "a former field");
    return lost;
}

QTime timeIn(const QString &text) {
    for (const char *format : {"H:mm", "h:mm AP", "h:mmAP", "h AP", "hAP", "H.mm"})
        if (const QTime time = QTime::fromString(text.trimmed(), format); time.isValid()) return time;
    return {};
}

bool AdvanceAnswer::isTaken() const {
    const QTime time = timeIn(theirs);
    return mine.trimmed() == theirs.trimmed() || (time.isValid() && time == timeIn(mine));
}

QList<AdvanceAnswer> advanceAnswers(const ShowSchedule &show) {
    QList<AdvanceAnswer> answers;
    JsonObject left = show.venueSubmission.value_or(JsonObject());
    const auto take = [&](const QString &id, const QString &label, bool isAskedFor) {
        const QString theirs = left[id].toString().replace("\r\n", "\n"); // as browsers send a text of several lines
        left.remove(id);
        if (!isBlank(theirs)) answers << AdvanceAnswer{id, label, advanceValue(show, id), theirs, isAskedFor};
    };
    for (const auto &field : advanceForm(show).allFields()) take(field->id, field->label, true);
    const auto standard = labelsOf(standardForm());
    for (const auto &answer : JsonObject(left))
        take(answer.key, standard.value(answer.key, "A former question"), standard.contains(answer.key));
    return answers;
}

QList<AdvanceAnswer> openAnswers(const ShowSchedule &show) {
    QList<AdvanceAnswer> answers = advanceAnswers(show);
    answers.removeIf([](const AdvanceAnswer &answer) { return answer.isTaken() || !answer.isAskedFor; });
    return answers;
}
