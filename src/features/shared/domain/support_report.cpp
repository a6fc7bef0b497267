#include "features/shared/domain/support_report.h"

namespace {

QString known(const QString &text) { return text.isEmpty() ? "Unknown" : text; }

} // namespace

QString supportReport(const std::optional<AppUser> &user, const QString &description) {
    return QStringList{"User Issue Report:",
                       "",
                       description,
                       "",
                       QString(40, '-'),
                       "User ID: " + known(user ? user->id : QString()),
                       "User Email: " + known(user ? user->email : QString()),
                       "System Logs Attached.",
                       "App Version: v" APP_VERSION}
        .join('\n');
}
