#include "features/shows/domain/sheet_list.h"

#include "core/values/fields.h"
#include "features/shows/domain/stage_plot.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/show_sheets.h"

namespace {

QString textOf(const QString &text) { return text; }
QString textOf(const std::optional<QString> &text) { return text.value_or(QString()); }
QString textOf(qint64 number) { return number == 0 ? QString() : QString::number(number); }
QString textOf(PressCredentialType type) { return namesOf(type)[size_t(type)]; }

void put(const QString &text, QString &field) { field = text; }
void put(const QString &text, std::optional<QString> &field) {
    field = text.isEmpty() ? std::optional<QString>() : text;
}
void put(const QString &text, qint64 &field) { field = text.toLongLong(); }
void put(const QString &text, PressCredentialType &field) {
    field = as::name<PressCredentialType>(text).value_or(PressCredentialType::Both);
}

// ---- what a list consists of ----

template<class Record, class... Fields> struct RecordKind {
    using Element = Shared<Record>;
    static constexpr bool hasIds = requires(Record record) { record.id; };
    std::tuple<Fields Record::*...> fields;

    SheetRow row(const Element &record) const {
        SheetRow row{
            .cells = std::apply([&record](auto... field) { return QStringList{textOf((*record).*field)...}; }, fields)};
        if constexpr (hasIds) row.id = record->id;
        return row;
    }
    Element made(const ShowSchedule &show, const SheetRow &row) const {
        Record record;
        if constexpr (hasIds) record.id = row.id;
        if constexpr (std::is_same_v<Record, InputListChannel>)
            for (const auto &channel : show.inputList)
                record.channelNumber = std::max(record.channelNumber, channel->channelNumber + 1);
        return shared(std::move(record));
    }
    Element edited(const Element &former, const QStringList &before, const QStringList &after) const {
        Record record = *former;
        qsizetype column = -1;
        const auto write = [&](auto field) {
            if (++column; before.value(column) != after.value(column)) put(after.value(column), record.*field);
        };
        std::apply([&](auto... field) { (write(field), ...); }, fields);
        return shared(std::move(record));
    }
};

struct TextKind {
    using Element = QString;
    static constexpr bool hasIds = false;
    SheetRow row(const QString &line) const { return {.cells = {line}}; }
    QString made(const ShowSchedule &, const SheetRow &) const { return {}; }
    QString edited(const QString &, const QStringList &, const QStringList &after) const { return after.value(0); }
};

template<class Kind> class ListOf final : public SheetList {
    using Elements = QList<typename Kind::Element>;

public:
    ListOf(Elements ShowSchedule::*list, Kind kind) : list(list), kind(kind) {}

    QList<SheetRow> rows(const ShowSchedule &show) const override {
        QList<SheetRow> rows;
        QHash<QStringList, int> equal;
        for (const auto &element : show.*list) {
            rows << kind.row(element);
            if (!Kind::hasIds) rows.last().twin = equal[rows.last().cells]++;
        }
        return rows;
    }
    bool areSame(const SheetRow &row, const SheetRow &other) const override {
        return Kind::hasIds ? row.id == other.id : row.cells == other.cells;
    }
    void write(ShowSchedule &show, const SheetRow &row, const QStringList &cells) const override {
        const auto edit = [&](ShowSchedule &show) {
            const qsizetype place = placeOf(show, row);
            Elements &elements = show.*list;
            if (place < 0)
                elements << kind.edited(kind.made(show, row), {}, cells);
            else
                elements[place] = kind.edited(elements[place], row.cells, cells);
        };
        if constexpr (std::is_same_v<typename Kind::Element, Shared<InputListChannel>>)
            changeChannels(show, edit);
        else
            edit(show);
    }
    void remove(ShowSchedule &show, const SheetRow &row) const override {
        if (const qsizetype place = placeOf(show, row); place >= 0) (show.*list).removeAt(place);
    }
    void move(ShowSchedule &show, const SheetRow &row, const SheetRow &target) const override {
        const qsizetype from = placeOf(show, row), to = placeOf(show, target);
        if (from >= 0 && to >= 0) (show.*list).move(from, to);
    }
    ShowEdit restoring(const ShowSchedule &show, const SheetRow &row) const override {
        const qsizetype place = placeOf(show, row);
        if (place < 0) return [](ShowSchedule &) {};
        return [this, row, place, element = (show.*list)[place]](ShowSchedule &show) {
            Elements &elements = show.*list;
            if (!Kind::hasIds || placeOf(show, row) < 0) elements.insert(std::min(place, elements.size()), element);
        };
    }

private:
    qsizetype placeOf(const ShowSchedule &show, const SheetRow &row) const {
        const auto all = rows(show);
        qsizetype first = -1;
        for (qsizetype place = 0; place < all.size(); ++place) {
            if (!areSame(all[place], row)) continue;
            if (all[place].twin == row.twin) return place;
            if (first < 0) first = place;
        }
        return first;
    }

    Elements ShowSchedule::*const list;
    const Kind kind;
};

template<class Record, class... Fields>
auto listOf(QList<Shared<Record>> ShowSchedule::*list, Fields Record::*...fields) {
    return ListOf(list, RecordKind<Record, Fields...>{{fields...}});
}

const auto guestList = listOf(&ShowSchedule::guestList, &GuestEntry::name, &GuestEntry::plusOnes, &GuestEntry::notes);
const auto crewSheet =
    listOf(&ShowSchedule::crewSheet, &CrewMember::name, &CrewMember::role, &CrewMember::callTime, &CrewMember::notes);
const auto pressList = listOf(&ShowSchedule::pressCredentials, &PressCredential::name, &PressCredential::outlet,
                              &PressCredential::type, &PressCredential::notes);
const auto merchItems =
    listOf(&ShowSchedule::merchItems, &MerchItem::name, &MerchItem::price, &MerchItem::stock, &MerchItem::notes);
const ListOf technical(&ShowSchedule::riderTechnical, TextKind());
const ListOf hospitality(&ShowSchedule::riderHospitality, TextKind());
const auto setlist = listOf(&ShowSchedule::setlist, &SetlistSong::title, &SetlistSong::duration, &SetlistSong::notes);
const auto inputList = listOf(&ShowSchedule::inputList, &InputListChannel::channelNumber, &InputListChannel::instrument,
                              &InputListChannel::artist, &InputListChannel::micOrDI, &InputListChannel::notes);
const auto ticketLinks = listOf(&ShowSchedule::ticketLinks, &TicketLink::provider, &TicketLink::url);

} // namespace

const SheetList &ShowLists::guests = guestList;
const SheetList &ShowLists::crew = crewSheet;
const SheetList &ShowLists::press = pressList;
const SheetList &ShowLists::merchandise = merchItems;
const SheetList &ShowLists::technicalRider = technical;
const SheetList &ShowLists::hospitalityRider = hospitality;
const SheetList &ShowLists::songs = setlist;
const SheetList &ShowLists::channels = inputList;
const SheetList &ShowLists::ticketOutlets = ticketLinks;
