#pragma once
// Shows the text of a contract template, its placeholders in plain words. The user's own can be edited and deleted from
// here.
#include "core/async/task.h"
#include "features/contracts/domain/contract_catalogue.h"

class QWidget;

enum class TemplateWish { Edit, Delete };

Task<std::optional<TemplateWish>> showTemplatePreview(QWidget *context, ContractTemplate document);
