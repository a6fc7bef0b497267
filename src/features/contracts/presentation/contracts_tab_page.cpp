#include "features/contracts/presentation/contracts_tab_page.h"

#include "core/widgets/column.h"
#include "features/contracts/domain/contract_list.h"
#include "features/contracts/domain/contract_mail.h"
#include "features/contracts/providers/contract_draft_notifier.h"
#include "features/contracts/widgets/contract_actions.h"
#include "features/contracts/widgets/contract_card.h"
#include "features/contracts/widgets/contract_creator.h"
#include "features/contracts/widgets/contract_library.h"
#include "features/mail/widgets/tour_template_section.h"
#include "features/settings/presentation/signature_settings_section.h"
#include "features/tours/providers/tour_rights_provider.h"

namespace {

PapersShown shownContracts(const Tour &tour) {
    PapersShown shown{.papers = contractEntries(tour), .hasMailable = !mailableContracts(tour).isEmpty()};
    const auto count = [&shown](const QString &filter) {
        return QString::number(std::ranges::count_if(
            shown.papers, [&filter](const PaperEntry &each) { return each.filters.contains(filter); }));
    };
    shown.metrics = {{"Total Contracts", QString::number(shown.papers.size()), "All documents", AppIcon::document},
                     {"Signed", count(ContractFilter::isSigned), "Executed agreements", AppIcon::checkCircle},
                     {"Awaiting signature", count(ContractFilter::isAwaited), "Awaiting signature", AppIcon::signature},
                     {"Drafts", count(ContractFilter::isDraft), "Not issued", AppIcon::edit}};
    return shown;
}

QWidget *makeTemplateView(Scope &scope, const QString &tourId) {
    auto *signature = new SignatureSettingsSection(scope, {.initiallyExpanded = true});
    scope.watch(tourRightsProvider(tourId), signature,
                [signature](const TourRights &rights) { signature->setReadOnly(rights.isReadOnly); });
    auto *view = new QWidget;
    auto *column = columnIn(view, Space::l);
    column->addWidget(new TourTemplateSection(scope, tourId,
                                              {.kind = EmailKind::Contract,
                                               .title = "Contract Email Template",
                                               .description = "Configure the email template for sending documents.",
                                               .variables = contractVariables()}));
    column->addWidget(signature);
    return view;
}

} // namespace

ContractsTabPage::ContractsTabPage(Scope &scope, const QString &tourId, QWidget *parent)
    : PapersPage(
          scope, tourId,
          {.kind = DocumentKind::contract,
           .views = {{"Documents", AppIcon::document},
                     {"Contract Library", AppIcon::listView, [&scope] { return new ContractLibrary(scope); }},
                     {"Template", AppIcon::mail, [&scope, tourId] { return makeTemplateView(scope, tourId); }}},
           .filters = {{ContractFilter::isSigned, "Signed"},
                       {ContractFilter::isAwaited, "Awaiting signature"},
                       {ContractFilter::isDraft, "Drafts"}},
           .texts = {.searchHint = "Search contracts…",
                     .noMatch = "No matching documents found",
                     .none = "No contracts generated yet",
                     .invitation = "Generate legally formatted performance agreements and contracts for your tour.",
                     .first = "Generate First Contract",
                     .newPaper = "New Contract",
                     .mailAll = "Email All Documents"},
           .read = &shownContracts,
           .makeCard = [&scope, tourId](const PaperKey &key) { return new ContractCard(scope, tourId, key); },
           .makeCreator = [this, &scope,
                           tourId] { return new ContractCreator(scope, tourId, [this] { closeCreator(); }); },
           .onMailAll = [this, &scope, tourId] { (void)emailAllContracts(scope, this, tourId); }},
          parent) {
    if (!scope.read(contractDraftProvider(tourId)).recipients.isEmpty()) openCreator(); // begun before another tour
}
