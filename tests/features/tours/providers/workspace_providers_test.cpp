#include "features/tours/providers/workspace_providers.h"

#include <gtest/gtest.h>

namespace {

TEST(WorkspaceProviders, RoutesAreKnownByTheirWaypoints) {
    EXPECT_EQ(routeKey({{57.70887, 11.97456}, {55.6761, 12.5683}}), "57.709,11.975|55.676,12.568");
}

} // namespace
