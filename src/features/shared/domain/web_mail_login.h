#pragma once
// Signing in to web mail in the embedded browser: where it begins, and which pages show that it is done.
#include "core/platform/installation.h"

enum class WebMail { Outlook, Yahoo };

QUrl loginPage(WebMail mail, const Installation &installation);
bool isBehindLogin(const QUrl &page, WebMail mail, const Installation &installation);
