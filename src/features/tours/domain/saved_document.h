#pragma once
#include "core/values/date_time.h"
#include "core/values/json.h"

// A contract or legal document of a tour.
struct SavedDocument {
    qint64 id = 0; // when it was made, in milliseconds
    QString documentName;
    QString category;
    DateTime createdAt = DateTime::now();
    QString content;
    JsonObject formData;             // what was entered into the template's form, by field key
    std::optional<QString> clientId; // a venue's key or an outlet's name
    std::optional<QString> clientName;
    std::optional<QString> clientType; // "venue", "media" or "manual"
    std::optional<QString> uploadedFilePath;
    std::optional<QString> fileUrl;      // from which a restore fetches that file again
    bool isSigned = false;               // the user's signature is in it
    std::optional<DateTime> signedAt;    // older ones don't know it
    QString issuedStatus = "not_issued"; // or "issued" or "signed"
    JsonObject others;

    static SavedDocument fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const SavedDocument &) const = default;
};

QString nameWithClient(const SavedDocument &contract); // "Deal" for Hall
