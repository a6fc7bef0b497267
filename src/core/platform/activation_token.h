#pragma once
#include <QByteArray>

// Under Wayland a window comes to the front only with a token from the program that the user has just worked with: the
// one that started this one, or that showed him a notification. Qt takes it from here when a window is next activated.
inline void keepActivationToken(const QByteArray &token) {
    if (!token.isEmpty()) qputenv("XDG_ACTIVATION_TOKEN", token);
}
