#pragma once
// Picks one value. The list leaves out the one that is chosen already.
//     new CustomDropdown<int>({.label = "Frequency", .value = 1, .items = {{1, "Every Week"}, {2, "Every 2 Weeks"}},
//                              .onChanged = [this](int weeks) { setFrequency(weeks); }})
#include "features/shared/widgets/dropdown_field.h"

template<class T> struct DropdownItem {
    T value;
    QString label;
};

template<class T> struct CustomDropdownSpec {
    QString label; // shown while nothing is chosen, unless there is a hint
    std::optional<T> value;
    QList<DropdownItem<T>> items;
    std::function<void(const T &)> onChanged;
    QString hint;
    bool disabled = false;
    std::optional<AppIcon> prefixIcon;
    std::optional<TextLook> hintStyle;
    QSize contentPadding = {16, 16};
    QString errorText;
    QString displayText; // in place of the chosen item or the hint
};

template<class T> class CustomDropdown : public DropdownField {
public:
    explicit CustomDropdown(CustomDropdownSpec<T> spec, QWidget *parent = nullptr)
        : DropdownField({.prefixIcon = spec.prefixIcon,
                         .hintStyle = spec.hintStyle,
                         .contentPadding = spec.contentPadding,
                         .joined = true},
                        parent),
          spec(std::move(spec)) {
        setAccessibleName(this->spec.label.isEmpty() ? this->spec.hint : this->spec.label);
        setEnabled(!this->spec.disabled);
        setErrorText(this->spec.errorText);
        refresh();
    }

    const std::optional<T> &value() const { return spec.value; }
    void setValue(std::optional<T> value) { // announces nothing
        spec.value = std::move(value);
        refresh();
    }
    void setItems(QList<DropdownItem<T>> items) {
        spec.items = std::move(items);
        refresh();
    }
    void setDisplayText(const QString &text) {
        spec.displayText = text;
        refresh();
    }

protected:
    QList<DropdownOption> options() const override {
        QList<DropdownOption> options;
        for (const auto &item : others()) options.append({.label = item.label});
        return options;
    }
    void picked(int option) override {
        const T value = others()[option].value;
        setValue(value);
        if (spec.onChanged) spec.onChanged(value);
    }

private:
    QList<DropdownItem<T>> others() const {
        QList<DropdownItem<T>> others = spec.items;
        others.removeIf([this](const auto &item) { return item.value == spec.value; });
        return others;
    }
    void refresh() {
        const auto chosen =
            std::ranges::find_if(spec.items, [this](const auto &item) { return item.value == spec.value; });
        if (!spec.displayText.isEmpty())
            showText(spec.displayText, false);
        else if (chosen != spec.items.end())
            showText(chosen->label, false);
        else
            showText(spec.hint.isEmpty() ? spec.label : spec.hint, true);
        refreshList();
    }

    CustomDropdownSpec<T> spec;
};
