#pragma once
// What a user finds on a page, by the text that they read, hover or hear:
//     findShown<Button>(window, "Save")->click();
//     EXPECT_TRUE(findShown<QLabel>(window, "Saved"));
#include "core/widgets/tab_order.h"

#include <QWidget>

#include <functional>

struct AppWindow : QWidget { // with the keyboard as in the application's own
    bool focusNextPrevChild(bool next) override { return moveFocusWithin(this, next); }
};

void showActive(QWidget &window); // on top, with the focus

// The last one lies topmost.
template<class W>
W *findShown(const QWidget &page, const std::function<bool(const W &)> &isMeant = [](const W &) { return true; }) {
    W *found = nullptr;
    for (QWidget *each : page.findChildren<QWidget *>())
        if (auto *match = dynamic_cast<W *>(each); match && match->isVisible() && isMeant(*match)) found = match;
    return found;
}

bool isInReach(QWidget &control); // whole, after scrolling up or down to it

QString toolTipOf(QWidget &control); // what comes when the pointer rests on it

bool isNamed(const QWidget &control, const QString &name);

template<class W> W *findShown(const QWidget &page, const QString &name) {
    return findShown<W>(page, [&name](const W &each) { return isNamed(each, name); });
}
