#pragma once
// The signature that the user has drawn: the path of its file in the signatures folder, or the picture itself as
// "data:image/...". Empty when there is none. No other file is ever shown, sent or deleted as a signature.
#include "core/state/scope.h"

#include <QString>

QString signatureIn(Ref &ref);
inline constexpr Derived<QString> signatureProvider{&signatureIn};

QString signaturesFolder(Scope &scope);
bool isSignatureFile(const QString &path, const QString &folder);
inline bool isPictureAddress(const QString &signature) { return signature.startsWith("data:image"); }
