#pragma once
// The top of a page that lies over the workspace: the way back, its name with a badge, and what it is for.
//     const PageHeader header = makePageHeader("Advance Templates", {newTemplate}, [&scope] { close(scope); });
#include <QList>
#include <QString>

#include <functional>

class Pill;
class QWidget;
class TextLabel;

struct PageHeader {
    QWidget *widget;
    TextLabel *title;
    Pill *badge;
};
PageHeader makePageHeader(const QString &title, const QList<QWidget *> &actions, std::function<void()> goBack);
