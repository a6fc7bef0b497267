#pragma once
// What both dropdowns are made of: the field that shows the choice, and the list that opens at it. The focus stays in
// the field; it steers the list with the arrow keys, Enter, Escape and the first letters of an option.
#include "core/theme/icons.h"
#include "core/widgets/anchored_popup.h"
#include "core/widgets/text_label.h"

#include <QAbstractButton>
#include <QListWidget>
#include <QPointer>

struct DropdownOption {
    QString label;
    bool chosen = false, disabled = false;
};

struct DropdownLook {
    std::optional<AppIcon> prefixIcon;
    std::optional<TextLook> hintStyle; // the theme's when absent
    QSize contentPadding = {16, 16};   // at the sides, above and below
    bool joined = false;               // the list goes on where the field ends
    bool checkable = false;            // the list stays open, with a check box before each option
    int maxListHeight = 180;
};

class DropdownField : public QAbstractButton {
    Q_OBJECT
public:
    ~DropdownField() override;
    bool isOpen() const { return popup; }
    void open();
    void close();
    void setErrorText(const QString &message);
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;
    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int width) const override;

protected:
    explicit DropdownField(DropdownLook look, QWidget *parent);

    void showText(const QString &text, bool isHint);
    void refreshList(); // after a change of the options
    virtual QList<DropdownOption> options() const = 0;
    virtual void picked(int option) = 0;
    virtual QWidget *makeRow(int) { return nullptr; } // in place of the usual one
    virtual QWidget *makeHeader() { return nullptr; }
    virtual QWidget *makeFooter() { return nullptr; }

    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    bool hitButton(const QPoint &position) const override;
    void changeEvent(QEvent *event) override;

private:
    QRect box() const; // without the error below it
    QRect textPlace() const;
    TextStyle shownStyle() const; // of the text
    QWidget *makeList();
    void fillList();
    void pick(int row);

    DropdownLook look;
    QString text;
    bool isHint = true;
    TextLabel *const error;
    QPointer<AnchoredPopup> popup;
    QPointer<QListWidget> list;
    QPointer<QWidget> header;
};
