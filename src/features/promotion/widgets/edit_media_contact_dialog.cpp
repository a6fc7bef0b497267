#include "features/promotion/widgets/edit_media_contact_dialog.h"

#include "core/utils/validators.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/text_field.h"
#include "features/promotion/domain/media_outlets.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/dialog_buttons.h"
#include "features/shared/widgets/responsive_form_fields.h"
#include "features/tours/domain/venue_findings.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/work/widgets/kept_input.h"

namespace {

using Close = CustomAppDialog::Closer<bool>;

class MediaContactForm : public QWidget {
public:
    MediaContactForm(Scope &scope, const QString &tourId, const MediaOutlet &outlet, Close close)
        : tour(TourNotifier::keep(scope, tourId)),
          key(keyOf(outlet)),
          close(std::move(close)),
          firstName(makeField("First Name", outlet.contactFirstName, AppIcon::person)),
          lastName(makeField("Last Name", outlet.contactLastName, AppIcon::person)),
          email(makeField("Email Address", outlet.email, AppIcon::mail)) {
        auto *cancel = new Button("Cancel", {.kind = ButtonKind::outlined});
        auto *save = new Button("Save Changes", {.kind = ButtonKind::filled});
        save->setDefault(true);
        auto *column = columnIn(this, Space::m);
        column->addWidget(
            new ResponsiveFormFields({firstName.field, lastName.field}, {.minFieldWidth = 150, .spacing = Space::m}));
        column->addWidget(email.field);
        column->addSpacing(Space::xs);
        column->addLayout(dialogButtons({cancel, save}));
        this->close.holdsInput([this] { return edits() != OutletContact(); });
        keepInput(scope, this->close, this, "media contact/" + tourId + '/' + key.type + '/' + key.name,
                  {firstName.field, lastName.field, email.field});
        connect(email.field, &TextField::textEdited, this, [this] { judge(); });
        connect(cancel, &Button::clicked, this, [this] { this->close(); });
        connect(save, &Button::clicked, this, [this, save] { (void)save->busyWhile(store()); });
    }

private:
    struct Entry {
        TextField *field;
        QString before;
        std::optional<QString> edit() const {
            const QString text = field->text().trimmed();
            return text == before ? std::nullopt : std::optional(text);
        }
    };
    static Entry makeField(const QString &label, const std::optional<QString> &stored, AppIcon icon) {
        const QString known = isKnown(stored) ? stored->trimmed() : QString(); // "N/A" is no text to edit
        return {new TextField({.label = label, .text = known, .icon = icon}), known};
    }
    OutletContact edits() const { return {email.edit(), firstName.edit(), lastName.edit()}; }

    bool judge() {
        const QString problem = validateEmail(email.field->text().trimmed());
        email.field->setError(problem);
        return problem.isEmpty();
    }
    Task<> store() {
        if (!judge()) co_return email.field->setFocus();
        const OutletContact edits = this->edits();
        if (edits == OutletContact()) co_return close();
        if (co_await tellProblem(this, tour->change([key = key, edits](Tour latest) {
                return withOutletContact(std::move(latest), key, edits);
            })))
            close(true);
    }

    const std::shared_ptr<TourNotifier> tour;
    const OutletKey key;
    const Close close;
    const Entry firstName, lastName, email;
};

} // namespace

Task<> showEditMediaContactDialog(Scope &scope, QWidget *context, QString tourId, Shared<MediaOutlet> outlet) {
    const AppDialogOptions options{
        .badge = AppIcon::contactBook, .title = "Edit Media Contact", .subtitle = outlet->name, .maxWidth = 400};
    co_await CustomAppDialog::show<bool>(
        context, options, [&](const Close &close) { return new MediaContactForm(scope, tourId, *outlet, close); });
}
