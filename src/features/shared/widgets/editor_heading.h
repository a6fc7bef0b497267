#pragma once
#include "core/theme/icons.h"

#include <QWidget>

#include <optional>

class TextLabel;

struct EditorHeadingSpec {
    QString title;
    QString subtitle = {};
    std::optional<AppIcon> icon = {};
    bool closable = false; // ends in a close button, which asks with closeRequested
    QString closeToolTip = "Close editor";
};

// Heads an editor that fills its page.
class EditorHeading : public QWidget {
    Q_OBJECT
public:
    explicit EditorHeading(EditorHeadingSpec spec, QWidget *parent = nullptr);
    void setTitle(const QString &title);

Q_SIGNALS:
    void closeRequested();

private:
    TextLabel *title;
};
