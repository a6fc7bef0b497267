#include "features/papers/widgets/signature_question.h"

#include "core/providers/pdf_service_provider.h"
#include "features/settings/providers/signature_provider.h"
#include "features/shared/widgets/confirmation_dialog.h"

#include <QPointer>
#include <QWidget>

Task<bool> askAboutSignature(Scope &scope, QWidget *context) {
    const QPointer<QWidget> screen = context;
    const QString signature = scope.read(signatureProvider);
    if (!signature.isEmpty() && co_await scope.read(pdfServiceProvider)->isSignatureReadable(signature)) co_return true;
    if (!screen) co_return false;
    co_return co_await showConfirmationDialog(screen, "Signature Missing",
                                              "The picture of your signature can't be read. Choose it again in the "
                                              "settings, or go on without it: the document "
                                              "will then look unsigned.",
                                              "Continue Unsigned");
}
