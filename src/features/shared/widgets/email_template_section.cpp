#include "features/shared/widgets/email_template_section.h"

#include "core/theme/app_colors.h"
#include "core/widgets/button.h"
#include "features/shared/providers/template_saving_provider.h"
#include "features/shared/widgets/email_template_input.h"
#include "features/shared/widgets/toasts.h"

#include <QGridLayout>
#include <QVBoxLayout>

namespace {

// Lies over the editor and tells why it takes no clicks.
class WaitingCover : public QWidget {
protected:
    void mousePressEvent(QMouseEvent *) override {
        showSnackBar({.text = "Editing templates... Please wait.",
                      .background = &AppTheme::primary,
                      .foreground = &AppTheme::onPrimary,
                      .duration = std::chrono::seconds(2),
                      .context = this});
    }
};

QWidget *makeContent(Scope &scope, TextController &controller, const EmailTemplateSectionSpec &spec) {
    auto *content = new QWidget;
    auto *column = new QVBoxLayout(content);
    if (spec.header) {
        column->addWidget(spec.header);
        column->addSpacing(Space::m);
    }
    auto *input =
        new EmailTemplateInput(scope, controller, {.variables = spec.variables, .onFocusLost = spec.onFocusLost});
    auto *cover = new WaitingCover;
    auto *place = new QGridLayout;
    place->addWidget(input, 0, 0);
    place->addWidget(cover, 0, 0);
    column->addLayout(place);
    if (spec.footer) {
        column->addSpacing(Space::l);
        column->addWidget(spec.footer);
    }
    Button *reset = nullptr;
    if (spec.onReset && !spec.readOnly) {
        reset = new Button("Reset to Default", {.kind = ButtonKind::text,
                                                .icon = AppIcon::restore,
                                                .foreground = AppColors::errorText,
                                                .padding = QSize(8, 4),
                                                .minimumHeight = ButtonHeight::row});
        column->addSpacing(Space::m);
        column->addWidget(reset, 0, Qt::AlignRight);
        QObject::connect(reset, &Button::clicked, content, spec.onReset);
    }
    scope.watch(globalTemplateSavingProvider, content, [=, readOnly = spec.readOnly](bool saving) {
        input->setReadOnly(readOnly || saving);
        cover->setVisible(saving);
        if (reset) reset->setEnabled(!saving);
    });
    return content;
}

} // namespace

EmailTemplateSection::EmailTemplateSection(Scope &scope, TextController &controller,
                                           const EmailTemplateSectionSpec &spec, QWidget *parent)
    : ExpandableSection({.title = spec.title,
                         .subtitle = spec.description,
                         .child = makeContent(scope, controller, spec),
                         .initiallyExpanded = true},
                        parent) {}
