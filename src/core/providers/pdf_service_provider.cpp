#include "core/providers/pdf_service_provider.h"

#include "features/settings/providers/date_format_provider.h"

std::shared_ptr<PdfService> makePdfService(Ref &ref) {
    return std::make_shared<PdfService>(ref.watch(dateFormatProvider),
                                        PdfService::Needs{.clock = ref.read(clockProvider),
                                                          .dialogs = ref.read(fileDialogsProvider),
                                                          .outgoing = ref.read(outgoingFilesProvider),
                                                          .printing = ref.read(printingProvider),
                                                          .sharing = ref.read(sharingProvider)});
}
