#include "features/shared/widgets/email_template_section.h"

#include "core/widgets/button.h"
#include "features/shared/providers/template_saving_provider.h"
#include "features/shared/widgets/text_controller.h"
#include "support/run_loop.h"
#include "support/screenshot.h"

#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

TEST(EmailTemplateSection, WaitsWhileTheDefaultTemplatesAreSaved) {
    Scope scope;
    TextController text("<p>Hi Contact Name,<br/><br/>we'd love to play at Venue Name.</p>");
    QWidget page;
    auto *column = new QVBoxLayout(&page);
    column->setContentsMargins(24, 24, 24, 24);
    column->addWidget(new EmailTemplateSection(scope, text,
                                               {.title = "Venue email",
                                                .description = "Sent to each venue that you ask for a date.",
                                                .variables = {"Contact Name", "Venue Name"},
                                                .onReset = [&] { text.setText("The default"); }}));
    column->addStretch();
    page.resize(800, 600);
    page.show();
    runPending();
    screenshot("template-section", page, {{800, 600}, {400, 600}});

    auto *edit = page.findChild<QTextEdit *>();
    const auto reset = [&] {
        for (auto *button : page.findChildren<Button *>())
            if (button->text() == "Reset to Default") return button;
        return static_cast<Button *>(nullptr);
    };
    scope.write(globalTemplateSavingProvider, true);
    runPending();
    EXPECT_TRUE(edit->isReadOnly());
    EXPECT_FALSE(reset()->isEnabled());
    const QPoint inEditor = edit->mapTo(&page, edit->rect().center());
    QTest::mouseClick(page.childAt(inEditor), Qt::LeftButton);
    bool isTold = false;
    for (auto *label : page.findChildren<QLabel *>()) isTold |= label->text() == "Editing templates... Please wait.";
    EXPECT_TRUE(isTold);

    scope.write(globalTemplateSavingProvider, false);
    runPending();
    EXPECT_FALSE(edit->isReadOnly());
    reset()->click();
    EXPECT_EQ(edit->toPlainText(), "The default");
}

} // namespace
