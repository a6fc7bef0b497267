#pragma once
// Short messages above everything that a window shows. They go by themselves.
//     showSnackBar({.text = "Tour saved"});
//     showSnackBar({.text = "Tour deleted", .action = "Undo", .onAction = [this] { restore(); }});
#include "core/theme/app_theme.h"

#include <chrono>
#include <functional>
#include <optional>

class QWidget;

struct SnackBar {
    QString text;
    ThemeColor background = &AppTheme::snackBar;
    std::optional<ThemeColor> foreground = {};                    // else as it can be read on the background
    std::chrono::milliseconds duration = std::chrono::seconds(4); // twice as long where there is something to press
    QString topic = {}; // the next message about it takes its place; without an action the text is its topic
    QString action = {};
    std::function<void()> onAction = {};
    const QWidget *context = nullptr; // shown in its window; without one in that which the user works in
};
void showSnackBar(SnackBar bar);
void hideSnackBars(const QWidget *context = nullptr, const QString &topic = {}); // all, or those about it

inline const QColor successColor = 0xFF10B981; // of messages that something has worked
inline const QColor warningColor = 0xFFF59E0B;

void showOverlayToast(const QWidget *context, const QString &message); // green, 2 seconds

struct ToastHelper {
    static void showErrorToast(const QWidget *context, const QString &message);
};
