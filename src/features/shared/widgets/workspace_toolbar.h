#pragma once
#include <QWidget>

class QBoxLayout;
class WrapLayout;

// The top of a workspace page: its navigation and its actions side by side, or below each other in a narrow window.
class WorkspaceToolbar : public QWidget {
    Q_OBJECT
public:
    explicit WorkspaceToolbar(QWidget *navigation, const QList<QWidget *> &actions = {}, QWidget *parent = nullptr);
    void setCompact(bool on); // it follows the window by itself

protected:
    bool eventFilter(QObject *action, QEvent *event) override;

private:
    QBoxLayout *layout;
    const QList<QWidget *> actions;
    QWidget *actionRow = nullptr; // takes no room while all its actions are hidden
};
