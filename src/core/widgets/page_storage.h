#pragma once
// Small values that a page keeps for its parts, so that one that is built anew looks as it was left. A page is what
// markAsPage() was called for, or else the window.
#include <QVariant>

class QWidget;

void markAsPage(QWidget *page);
QVariant storedOnPage(const QWidget *part, const QString &key);
void storeOnPage(const QWidget *part, const QString &key, const QVariant &value);
