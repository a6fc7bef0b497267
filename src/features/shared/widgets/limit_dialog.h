#pragma once
// Keeps the dialog around its content to a part of the window, also when the window gets another size:
//     limitDialog(page, [](QSize window) { return QSize(800, window.height() * 85 / 100); });
#include <QSize>

#include <functional>

class QWidget;

void limitDialog(QWidget *content, std::function<QSize(QSize window)> largest);
