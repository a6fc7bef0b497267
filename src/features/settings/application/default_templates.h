#pragma once
// The e-mail templates with which all tours of a user begin. Each tour may keep its own ones as notes.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/settings/domain/email_templates.h"

enum class OlderTemplates { Replaced, Kept }; // of the tours

struct TemplateWriting {
    int count = 0;      // of the tours that were changed
    QStringList failed; // names of those that could not be
};

class DefaultTemplates : public QObject {
public:
    explicit DefaultTemplates(Scope &scope) : scope(scope) {}

    // Makes these the user's own templates of a role. His tours take them, too, or keep the words that they have had so
    // far. Gives the names of tours that could not be written. Fails when the settings can't be stored.
    Task<QStringList> save(EmailTemplates templates, bool isArtist, OlderTemplates older);

    // Writes templates into all tours of the user; those on which he works as a guest are left alone.
    Task<TemplateWriting> write(EmailTemplates templates, OlderTemplates older);

private:
    Task<QStringList> saveInTurn(EmailTemplates templates, bool isArtist, OlderTemplates older);
    Task<bool> writeInto(QString userId, QString tourId, EmailTemplates templates, OlderTemplates older);
    Scope &scope;
};

std::shared_ptr<DefaultTemplates> makeDefaultTemplates(Ref &ref);
inline constexpr Service<DefaultTemplates> defaultTemplatesProvider{&makeDefaultTemplates};
