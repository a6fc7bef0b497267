#include "features/settings/providers/signature_provider.h"

#include "core/platform/folders.h"
#include "features/settings/providers/settings_notifier.h"

#include <QFileInfo>

QString signaturesFolder(Scope &scope) { return scope.read(foldersProvider).documents + "/signatures"; }

bool isSignatureFile(const QString &path, const QString &folder) {
    return QFileInfo(path).isAbsolute() && QFileInfo(path).path() == folder && !QFileInfo(path).isSymLink();
}

QString signatureIn(Ref &ref) {
    const QString stored = ref.watch(settingsProvider).value().signaturePath.value_or(QString());
    return isPictureAddress(stored) || isSignatureFile(stored, signaturesFolder(ref.scope)) ? stored : QString();
}
