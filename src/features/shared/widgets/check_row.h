#pragma once
#include <QWidget>

class QCheckBox;
class TextLabel;

// A check box whose text may be long: it wraps, and a click on it changes the box.
class CheckRow : public QWidget {
    Q_OBJECT
public:
    explicit CheckRow(const QString &text, const QString &detail = {}, QWidget *parent = nullptr);
    void setText(const QString &text);
    bool isChecked() const;
    void setChecked(bool on); // announces nothing

Q_SIGNALS:
    void changed(bool on); // by the user

private:
    QCheckBox *const box;
    TextLabel *const label;
};
