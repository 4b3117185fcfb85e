/*
 * Checks the form of random identifiers and the limit on bytes per request.
 */
#include "engine/random/random.h"

#include <gmock/gmock.h>

using namespace engine;

TEST(Random, GuidsAreOfVersionFourAndNeverTheSame) {
  const std::string guid = RandomGuid();
  EXPECT_THAT(guid,
              testing::MatchesRegex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"));
  EXPECT_NE(guid, RandomGuid());
}

TEST(Random, MoreThanTheSystemGivesAtOnceIsAnError) {
  // 256 bytes still pass, at two hex digits each.
  EXPECT_EQ(RandomHex(256).size(), 512u);
  EXPECT_THROW(RandomBytes(257), std::runtime_error);
}
