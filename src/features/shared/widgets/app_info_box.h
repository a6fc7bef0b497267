#pragma once
#include "core/widgets/card.h"

enum class AppInfoBoxVariant { info, success };

// A tinted box with a hint for the user.
class AppInfoBox : public Card {
    Q_OBJECT
public:
    explicit AppInfoBox(const QString &message, AppInfoBoxVariant variant = AppInfoBoxVariant::info,
                        QWidget *parent = nullptr);
    void setMessage(const QString &message, AppInfoBoxVariant variant);
    void addBelow(QWidget *widget); // its text

private:
    class IconLabel *const icon;
    class TextLabel *const text;
    class QVBoxLayout *const column;
};
