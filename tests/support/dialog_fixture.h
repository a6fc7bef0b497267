#pragma once
// A window in which a signed-in user works with dialogs:
//     signIn(ownerEmail);
//     const auto closed = showArtistManagementDialog(scope, &window);
//     button("Add Artist")->click();
#include "core/widgets/button.h"
#include "core/widgets/text_field.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/workspace_providers.h"
#include "support/scope_fixture.h"
#include "support/screenshot.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>

inline const QList<QSize> dialogSizes{{1000, 700}, {400, 700}};

class DialogFixture : public ScopeFixture {
protected:
    DialogFixture();

    Button *button(const QString &name) const;
    QWidget *field(const QString &name) const;
    bool says(const QString &text) const;
    void press(const QString &name);
    void pressTwice(const QString &name); // a double click, as the window gets it
    void type(const QString &name, const QString &text); // in place of what is there

    AppWindow window;
};
