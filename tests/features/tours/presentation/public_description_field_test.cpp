#include "features/tours/presentation/public_description_field.h"

#include "features/tours/domain/tour_landing_page.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "support/scope_fixture.h"

#include <QtTest>

using namespace local_service;

namespace {

using PublicDescriptionTest = ScopeFixture;

TEST_F(PublicDescriptionTest, WhatIsBeingTypedWhenTheSessionEndsIsStoredForItsUser) {
    signIn(secondOwnerEmail);
    const QString userId = scope.read(signedInUserIdProvider);
    const auto repository = scope.read(tourRepositoryProvider);
    const auto tour = resultOf(repository->createTour(userId, {{"name", "North"}}));
    auto field = std::make_unique<PublicDescriptionField>(scope, *tour);
    field->show();
    field->activateWindow();
    field->textEdit()->setFocus();
    ASSERT_TRUE(runUntil([&] { return field->textEdit()->hasFocus(); }));
    QTest::keyClicks(field->textEdit(), "Come and see");
    resultOf(scope.notifier(authStateProvider).expire("over"));
    field.reset();
    resultOf(repository->written());
    EXPECT_EQ(publicDescription(*resultOf(repository->getTour(userId, tour->id))), "Come and see");
}

} // namespace
