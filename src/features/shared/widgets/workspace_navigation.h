#pragma once
// The switch between the views of a workspace page.
#include "core/theme/icons.h"

#include <QWidget>

#include <optional>

struct WorkspaceDestination {
    QString label;
    AppIcon icon;
    std::optional<int> count = {};
    bool operator==(const WorkspaceDestination &) const = default;
};

class WorkspaceNavigation : public QWidget {
    Q_OBJECT
public:
    explicit WorkspaceNavigation(const QList<WorkspaceDestination> &destinations, int selected = 0,
                                 QWidget *parent = nullptr);

    void setDestinations(const QList<WorkspaceDestination> &destinations); // other counts, other views
    void setSelected(int index);                                           // announces nothing
    void setCompact(bool on); // all buttons equally wide; follows the window by itself

Q_SIGNALS:
    void selected(int index); // by the user, also when it is shown already

protected:
    void paintEvent(QPaintEvent *event) override;
    bool event(QEvent *event) override;

private:
    void fitButtons();

    QList<class DestinationButton *> buttons;
    class QHBoxLayout *row;
    int current;
    bool compact = false;
};
