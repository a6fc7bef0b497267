#pragma once
#include <QWidget>

class QCheckBox;

enum class AppControlTileType { checkbox };

// A check box with its label and an explanation behind an info icon. A click anywhere on the row changes it.
class AppControlTile : public QWidget {
    Q_OBJECT
public:
    AppControlTile(const QString &label, bool value, const QString &toolTip,
                   AppControlTileType type = AppControlTileType::checkbox, QWidget *parent = nullptr);

    bool value() const;

Q_SIGNALS:
    void changed(bool value); // by the user

private:
    QCheckBox *box;
};
