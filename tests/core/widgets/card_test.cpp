#include "core/widgets/card.h"

#include <QBoxLayout>
#include <QCoreApplication>
#include <gtest/gtest.h>

namespace {

bool isShaded(QWidget &page, QPoint place) {
    return page.grab().toImage().pixelColor(place) != AppTheme::current().scaffoldBackground;
}

TEST(Card, castsItsShadowPastWhatWrapsItAndTakesItAlong) {
    QWidget page;
    page.resize(400, 300);
    auto *wrapper = new QWidget(&page); // as tight as the card
    wrapper->setGeometry(100, 100, 100, 60);
    auto *card = new Card({.shadows = AppStyles::shadowMedium()});
    (new QVBoxLayout(wrapper))->addWidget(card);
    page.show();
    EXPECT_TRUE(isShaded(page, {150, 166}));
    EXPECT_FALSE(isShaded(page, {350, 166}));

    wrapper->move(300, 100);
    EXPECT_TRUE(isShaded(page, {350, 166}));
    EXPECT_FALSE(isShaded(page, {150, 166}));
    card->hide();
    EXPECT_FALSE(isShaded(page, {350, 166}));
}

} // namespace
