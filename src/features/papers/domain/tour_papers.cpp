#include "features/papers/domain/tour_papers.h"

#include "features/tours/domain/split_contracts.h"

#include <QHash>

namespace {

template<class Paper>
Tour withChange(Tour tour, Records<Paper> Tour::*papers, const PaperKey &key,
                const std::function<void(Paper &)> &change) {
    const qsizetype place = placeOf(tour.*papers, key);
    if (place < 0) return tour;
    Paper changed = *(tour.*papers)[place];
    change(changed);
    if (changed != *(tour.*papers)[place]) (tour.*papers)[place] = shared(std::move(changed));
    return tour;
}

template<class Paper> void remove(Records<Paper> &papers, const PaperKey &key) {
    if (const qsizetype place = placeOf(papers, key); place >= 0) papers.removeAt(place);
}

template<class Paper> Shared<Paper> withFreeId(Paper paper, const Records<Paper> &papers) {
    while (std::ranges::any_of(papers, [&paper](const auto &each) { return each->id == paper.id; })) ++paper.id;
    return shared(std::move(paper));
}

} // namespace

QString PaperKey::text() const { return QStringList{QString::number(int(kind)), id, client, time.toIso()}.join('/'); }

size_t qHash(const PaperKey &key, size_t seed) { return qHashMulti(seed, int(key.kind), key.id, key.client); }

PaperKey keyOf(const SavedDocument &contract) {
    return {.kind = DocumentKind::contract,
            .id = QString::number(contract.id),
            .client = contract.clientId.value_or(contract.clientName.value_or(QString())),
            .time = contract.createdAt};
}
PaperKey keyOf(const Invoice &invoice) {
    return {.kind = DocumentKind::invoice,
            .id = invoice.invoiceNumber,
            .client = invoice.client(),
            .time = invoice.timestamp};
}
PaperKey keyOf(const SavedPressRelease &release) {
    return {.kind = DocumentKind::pressRelease,
            .id = QString::number(release.id),
            .client = release.clientId.value_or(QString()),
            .time = release.createdAt};
}

QString mailKeyOf(const Tour &tour, const PaperKey &paper) {
    const auto contract = paper.kind == DocumentKind::contract ? paperIn(tour.documents, paper) : nullptr;
    if (!contract) return paper.text();
    const QString words = QString(contract->content).replace("&amp;", "&"); // which a web service may have written
    const QString text = QString::number(idOfSecondContract(contract->id, words));
    return paper.text() + '/' + text + (contract->isSigned ? "/signed" : "");
}

Tour withContract(Tour tour, const PaperKey &key, const std::function<void(SavedDocument &)> &change) {
    return withChange(std::move(tour), &Tour::documents, key, change);
}
Tour withInvoice(Tour tour, const PaperKey &key, const std::function<void(Invoice &)> &change) {
    return withChange(std::move(tour), &Tour::invoices, key, change);
}
Tour withRelease(Tour tour, const PaperKey &key, const std::function<void(SavedPressRelease &)> &change) {
    return withChange(std::move(tour), &Tour::savedPressReleases, key, change);
}

Tour withoutPaper(Tour tour, const PaperKey &key) {
    if (key.kind == DocumentKind::contract) remove(tour.documents, key);
    if (key.kind == DocumentKind::invoice) remove(tour.invoices, key);
    if (key.kind == DocumentKind::pressRelease) remove(tour.savedPressReleases, key);
    return tour;
}

Tour withNewContract(Tour tour, SavedDocument contract) {
    tour.documents << withFreeId(std::move(contract), tour.documents);
    return tour;
}
Tour withNewRelease(Tour tour, SavedPressRelease release) {
    tour.savedPressReleases.prepend(withFreeId(std::move(release), tour.savedPressReleases));
    return tour;
}
