#pragma once
#include "core/utils/date_format.h"

#include <optional>

// "Jun 2025 - Aug 2025"; once when both dates read alike; says so when a date is missing.
QString formatTourDateRange(const std::optional<DateTime> &start, const std::optional<DateTime> &end,
                            const DateFormat &format);

// "1 venue", "3 venues"; with another plural: counted(3, "city", "cities")
QString counted(qsizetype number, const QString &one, const QString &many = {});

QString abridged(const QStringList &names, qsizetype most = 3); // "Leeds, York, Hull and 4 more"
QString inOneLine(const QStringList &names);                    // "doors, stage and bar"

QString tourInitials(const QString &name); // "NO" for " Northern Lights"
