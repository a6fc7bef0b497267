#pragma once
// The texts of labels and buttons that have less room than they need, as when a window is narrow or the text is large:
// EXPECT_EQ(cutControls(page), QStringList());
#include <QStringList>

class QWidget;

QStringList cutControls(const QWidget &page);
