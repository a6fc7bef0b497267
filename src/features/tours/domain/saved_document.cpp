#include "features/tours/domain/saved_document.h"

#include "core/values/creation_time.h"
#include "core/values/fields.h"

namespace {

const Fields<SavedDocument> document{
    {"id", &SavedDocument::id, as::wholeNumberInText},
    {"documentName", &SavedDocument::documentName, as::strictText},
    {"category", &SavedDocument::category, as::strictText},
    {"createdAt", &SavedDocument::createdAt, createdAtIn},
    {"content", &SavedDocument::content, as::strictText},
    {"formData", &SavedDocument::formData, as::map},
    {"clientId", &SavedDocument::clientId, as::strictText},
    {"clientName", &SavedDocument::clientName, as::strictText},
    {"clientType", &SavedDocument::clientType, as::strictText},
    {"uploadedFilePath", &SavedDocument::uploadedFilePath, as::strictText},
    {"fileUrl", &SavedDocument::fileUrl, as::strictText},
    {"isSigned", &SavedDocument::isSigned, as::flag},
    {"signedAt", &SavedDocument::signedAt, as::date, WhenAbsent::LeftOut},
    {"issuedStatus", &SavedDocument::issuedStatus, as::strictText},
};

} // namespace

SavedDocument SavedDocument::fromMap(const Json &map) { return document.read(map); }
JsonObject SavedDocument::toMap() const { return document.write(*this); }

QString nameWithClient(const SavedDocument &contract) {
    const QString client = contract.clientName.value_or(QString());
    const bool isTold = client.isEmpty() || contract.documentName.contains(client);
    return '"' + contract.documentName + '"' + (isTold ? QString() : " for " + client);
}
