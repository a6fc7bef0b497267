#pragma once
// Picks any number of values. The list stays open while the user ticks.
//     new MultiSelectDropdown<QString>({.label = "Countries", .items = {{"DE", "Germany"}, {"DK", "Denmark"}},
//                                       .onChanged = [this](const QStringList &codes) { filter(codes); },
//                                       .allSelectedText = "All Countries", .countNoun = "Countries"})
#include "features/shared/widgets/dropdown_field.h"

template<class T> struct MultiSelectDropdownItem {
    T value;
    QString label;
    MultiSelectDropdownItem(T value, QString label) : value(std::move(value)), label(std::move(label)) {}
    MultiSelectDropdownItem(T value) : value(value), label(QVariant::fromValue(value).toString()) {}
};

// What a control above or below the list can do.
template<class T> struct MultiSelectActions {
    std::function<void()> close;
    QList<T> selected;
    std::function<void(QList<T>)> select; // replaces the whole choice
};

template<class T> struct MultiSelectDropdownSpec {
    QString label;
    QList<MultiSelectDropdownItem<T>> items;
    QList<T> selected;
    std::function<void(const QList<T> &)> onChanged;
    std::function<void(const T &)> onItemToggled; // after onChanged
    QString hint;                                 // shown in place of the label while nothing is chosen
    QString allSelectedText;
    QString countNoun; // "Countries", as in 3 Countries
    bool disabled = false;
    QSize contentPadding = {12, 9};
    std::function<bool(const T &)> isItemDisabled;
    std::function<QWidget *(const MultiSelectActions<T> &)> headerBuilder;
    std::function<QWidget *(const MultiSelectActions<T> &)> footerBuilder;
    std::function<QWidget *(const MultiSelectDropdownItem<T> &item, bool selected)> itemBuilder;
};

struct MultiSelectSummary {
    qsizetype chosen, all;
    QString nothing, only, everything, noun; // "only" is the label of the one that is chosen
    QString text() const;
};

template<class T> class MultiSelectDropdown : public DropdownField {
public:
    explicit MultiSelectDropdown(MultiSelectDropdownSpec<T> spec, QWidget *parent = nullptr)
        : DropdownField({.contentPadding = spec.contentPadding, .checkable = true, .maxListHeight = 300}, parent),
          spec(std::move(spec)) {
        setAccessibleName(this->spec.label.isEmpty() ? this->spec.hint : this->spec.label);
        setEnabled(!this->spec.disabled);
        refresh();
    }

    const QList<T> &selected() const { return spec.selected; }
    void setSelected(QList<T> values) { // announces nothing
        spec.selected = std::move(values);
        refresh();
    }
    void setItems(QList<MultiSelectDropdownItem<T>> items) {
        spec.items = std::move(items);
        refresh();
    }

protected:
    QList<DropdownOption> options() const override {
        QList<DropdownOption> options;
        for (const auto &item : spec.items)
            options.append({.label = item.label,
                            .chosen = spec.selected.contains(item.value),
                            .disabled = spec.isItemDisabled && spec.isItemDisabled(item.value)});
        return options;
    }
    void picked(int option) override {
        const T value = spec.items[option].value;
        if (!spec.selected.removeOne(value)) spec.selected.append(value);
        refresh();
        if (spec.onChanged) spec.onChanged(spec.selected);
        if (spec.onItemToggled) spec.onItemToggled(value);
    }
    QWidget *makeRow(int option) override {
        const auto &item = spec.items[option];
        return spec.itemBuilder ? spec.itemBuilder(item, spec.selected.contains(item.value)) : nullptr;
    }
    QWidget *makeHeader() override { return spec.headerBuilder ? spec.headerBuilder(actions()) : nullptr; }
    QWidget *makeFooter() override { return spec.footerBuilder ? spec.footerBuilder(actions()) : nullptr; }

private:
    MultiSelectActions<T> actions() {
        return {.close = [this] { close(); },
                .selected = spec.selected,
                .select =
                    [this](QList<T> values) {
                        setSelected(std::move(values));
                        if (spec.onChanged) spec.onChanged(spec.selected);
                    }};
    }
    void refresh() {
        const auto &chosen = spec.selected;
        const auto labelOf = [&](const T &value) {
            const auto item = std::ranges::find_if(spec.items, [&](const auto &each) { return each.value == value; });
            return item != spec.items.end() ? item->label : MultiSelectDropdownItem<T>(value).label;
        };
        const MultiSelectSummary summary{.chosen = chosen.size(),
                                         .all = spec.items.size(),
                                         .nothing = spec.hint.isEmpty() ? spec.label : spec.hint,
                                         .only = chosen.size() == 1 ? labelOf(chosen.first()) : QString(),
                                         .everything = spec.allSelectedText,
                                         .noun = spec.countNoun};
        showText(summary.text(), chosen.isEmpty());
        refreshList();
    }

    MultiSelectDropdownSpec<T> spec;
};
