/*
 * Checks that a link prefers the handler of a living scope to its fixed answer, and without either
 * gives 0 and warns once, however often it is called.
 */
#include "game/core/app/Link.h"

#include <gtest/gtest.h>

#include "engine/object/World.h"

TEST(LinkTest, IsAnsweredByWhoeverLivesAndMissedOnce) {
    World world;
    LogCapture log;
    Link<int(int)> price{"Price"};
    EXPECT_EQ(price(1) + price(2), 0);
    EXPECT_EQ(log.Lines().size(), 1u);
    EXPECT_TRUE(log.Has(LogLevel::Warning, "Price"));

    price.Answer([](int count) { return count * 10; });
    {
        Scope sale;
        price.Add(sale, [](int count) { return count * 5; });
        EXPECT_EQ(price(2), 10);
    }
    EXPECT_EQ(price(2), 20);
}
