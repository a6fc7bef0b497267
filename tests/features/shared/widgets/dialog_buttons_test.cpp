#include "features/shared/widgets/dialog_buttons.h"

#include "core/widgets/button.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

namespace {

TEST(DialogButtons, AreCutOnlyWhereOneAloneIsTooWide) {
    QWidget dialog;
    auto *cancel = new Button("Cancel"), *save = new Button("Save Changes"),
         *send = new Button("Send to all sixty venues");
    dialog.setLayout(dialogButtons({cancel, save, send}));
    dialog.resize(save->sizeHint().width(), 400);
    dialog.show();
    runPending();
    EXPECT_EQ(cancel->size(), cancel->sizeHint());
    EXPECT_EQ(save->size(), save->sizeHint());
    EXPECT_EQ(send->width(), dialog.width());
}

} // namespace
