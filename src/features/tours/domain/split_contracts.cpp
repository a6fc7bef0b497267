#include "features/tours/domain/split_contracts.h"

#include "features/tours/domain/saved_document.h"

#include <QCryptographicHash>
#include <QSet>

namespace {

QSet<qint64> idsOf(const Tour &tour) {
    QSet<qint64> ids;
    for (const auto &contract : tour.documents) ids << contract->id;
    return ids;
}

QString wordsOf(const QString &text) { return text.normalized(QString::NormalizationForm_C).simplified(); }

} // namespace

bool sameWords(const QString &text, const QString &other) { return wordsOf(text) == wordsOf(other); }

qint64 idOfSecondContract(qint64 id, const QString &agreedText) {
    const QByteArray text = QByteArray::number(id) + '\n' + wordsOf(agreedText).toUtf8();
    const QByteArray hash = QCryptographicHash::hash(text, QCryptographicHash::Sha256);
    return hash.first(6).toHex().toLongLong(nullptr, 16); // exact in every program that reads numbers as real ones
}

QStringList splitContracts(const Tour &before, const Tour &now) {
    const QSet<qint64> known = idsOf(before), made = idsOf(now) - known;
    QStringList names;
    if (made.isEmpty()) return names; // after nearly every change
    for (const auto &contract : now.documents) {
        qint64 second = idOfSecondContract(contract->id, contract->content);
        while (known.contains(second)) ++second;
        if (made.contains(second)) names << nameWithClient(*contract);
    }
    return names;
}
