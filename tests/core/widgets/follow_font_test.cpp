#include "core/widgets/follow_font.h"

#include "core/theme/apply_theme.h"
#include "support/run_loop.h"
#include "support/shown.h"

#include <QLineEdit>
#include <QScopeGuard>
#include <gtest/gtest.h>

namespace {

TEST(FollowFont, AFieldWithAFontOfItsOwnTakesANewTextSizeAtOnce) {
    QWidget page;
    auto *title = new QLineEdit(&page);
    followFont(&page, [title] { title->setFont(textStyle(TextRole::titleMedium).font()); });
    showActive(page);
    const int before = title->fontInfo().pixelSize();

    const AppTheme usual = AppTheme::current();
    const auto restored = qScopeGuard([&] { applyTheme(usual); });
    AppTheme larger = usual;
    larger.textScale = 1.5 * usual.textScale;
    applyTheme(larger);
    runPending();
    EXPECT_GT(title->fontInfo().pixelSize(), before);
}

} // namespace
