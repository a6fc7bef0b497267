#pragma once
#include "core/typesetting/typeset_document.h"
#include "core/utils/date_format.h"

struct Invoice;

TypesetDocument invoicePages(const Invoice &invoice, const DateFormat &dateFormat);
