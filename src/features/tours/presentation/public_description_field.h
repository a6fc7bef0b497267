#pragma once
// What the public page says about a tour. It is stored whenever the user pauses, and at the latest when the field goes.
#include "core/async/clock.h"
#include "core/widgets/text_field.h"
#include "features/tours/domain/tour.h"

class PublicDescriptionField : public TextField {
public:
    PublicDescriptionField(Scope &scope, const Tour &tour);
    ~PublicDescriptionField() override;

private:
    Task<> storeAfterPause(int edit);
    void store();

    Scope &scope;
    const std::shared_ptr<Clock> clock;
    const QString userId, tourId;
    std::optional<QString> unstored;
    int edits = 0;
};
