#pragma once
#include "core/values/date_time.h"
#include "core/values/json.h"

// What the user himself has signed. The tours can't tell: whoever works on one may call a contract of it signed.
struct SignedContract {
    QString id;                       // see signatory.h
    std::optional<DateTime> signedAt; // older ones don't know it
    std::optional<QString> signer;    // the name below the signature; older ones get it from keepSigners()
    JsonObject others;

    static SignedContract fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const SignedContract &) const = default;
};
