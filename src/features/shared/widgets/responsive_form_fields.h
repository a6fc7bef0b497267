#pragma once
#include <QWidget>

struct FormFieldsLayout {
    int maxColumns = 2;
    int minFieldWidth = 260; // grows with the user's text
    int spacing = 16;
    int runSpacing = 16; // between rows
};

// Fields side by side where there is room, else below each other.
class ResponsiveFormFields : public QWidget {
    Q_OBJECT
public:
    explicit ResponsiveFormFields(const QList<QWidget *> &fields, FormFieldsLayout layout = {},
                                  QWidget *parent = nullptr);
};
