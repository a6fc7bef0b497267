#pragma once
// The page behind the Contracts and the Invoices tab: figures, a switch between views, and in the first view the papers
// in groups by client, with search and filters, or the creator in their place.
//
//     new PapersPage(scope, tourId, {
//         .kind = DocumentKind::invoice,
//         .views = {{"Invoices", AppIcon::document}, {"Show pricing", AppIcon::money, [this] { return makePricing(); }}},
//         .read = [](const Tour &tour) { return invoicesOf(tour); },
//         .makeCard = [this](const PaperKey &invoice) { return new InvoiceCard(scope, tourId, invoice); }, ...});
//
// A card is told its key and follows the tour by itself. Cards and views are built when they come into sight.
#include "core/state/scope.h"
#include "features/papers/domain/paper_list.h"
#include "features/shared/widgets/search_bar.h"
#include "features/shared/widgets/workspace_metrics.h"

struct PapersView {
    QString label;
    AppIcon icon;
    std::function<QWidget *()> make = {}; // none for the first
};

struct PapersShown { // of a tour
    PaperEntries papers;
    QList<WorkspaceMetric> metrics;
    bool hasMailable = false; // "Email All" has something to do
};

struct EmptyPapers {
    AppIcon icon;
    QString title, text, button; // before the first one
    QString noMatch;             // "No matching invoices found"
};

struct PapersPageSpec {
    DocumentKind kind = DocumentKind::contract;
    QList<PapersView> views;
    QList<SearchFilter> filters; // after "All"; see PaperEntry::filters
    QString searchHint;
    QString mailAll, newPaper; // the labels of the two actions
    EmptyPapers empty;
    std::function<PapersShown(const Tour &tour)> read;
    std::function<QWidget *(const PaperKey &paper)> makeCard;
    std::function<QWidget *()> makeCreator; // once; it is hidden while it is closed
    std::function<void()> onMailAll;
};

class PapersPage : public QWidget {
public:
    PapersPage(Scope &scope, const QString &tourId, PapersPageSpec spec, QWidget *parent = nullptr);
    ~PapersPage() override;
    void showView(int view);
    void openCreator(); // in the first view
    void closeCreator();

private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};
