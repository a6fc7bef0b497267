#pragma once
// Before contracts are saved or mailed: one that counts as signed may still leave without the user's signature, because
// only somebody else signed it or because there is no picture. He is asked once for all of them.
//     if (!co_await askAboutSignatures(scope, this, tourId, {contract})) co_return; // he keeps them
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/values/records.h"

class QWidget;
struct SavedDocument;

Task<bool> askAboutSignatures(Scope &scope, QWidget *context, QString tourId, QList<Shared<SavedDocument>> contracts);
