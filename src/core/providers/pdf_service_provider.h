#pragma once
#include "core/services/pdf_service.h"

// Made anew when the user chooses another format for dates.
std::shared_ptr<PdfService> makePdfService(Ref &ref);
inline constexpr Service<PdfService> pdfServiceProvider{&makePdfService};
