#pragma once
#include <QString>

namespace local_service {

// A language model writes JSON for people, each time a little differently: with talk around it, comments, a comma too many,
// numbers as texts, towns and names in its own way. The same prompt gets the same answer.
QString asModelsWrite(const QString &answer, const QString &prompt);

} // namespace local_service
