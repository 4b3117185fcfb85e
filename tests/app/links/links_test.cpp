#include <gmock/gmock.h>

#include "app/links/dynamic_link_handler.h"

namespace app {
namespace {

using testing::Eq;
using testing::Optional;

struct Case {
  const char *received, *resolved;
  std::optional<int> version;  // the version that the link asks for; none if the link must be ignored
};

constexpr char kLaunch[] = "https://walkmap.example/app/launch?forceUseClientVersion=5&from=poster";

TEST(DynamicLinkHandler, FollowsOnlyOurOwnLinks) {
  const Case cases[] = {
      {kLaunch, kLaunch, 5},
      {"https://walkmap.example/to/?x=1&link=https%3A%2F%2Fwalkmap.example%2Fapp%2Flaunch%3F"
       "forceUseClientVersion%3D7&y=2",
       kLaunch, 7},
      {"https://short.example/abc", kLaunch, 5},
      {"https://short.example/abc", "https://other.example/app/launch?forceUseClientVersion=5", {}},
      {"https://walkmap.example/"
       "to?link=https%3A%2F%2Fother.example%2Fapp%2Flaunch%3FforceUseClientVersion%3D5",
       "",
       {}},
      {"https://walkmap.example.evil.org/app/launch?forceUseClientVersion=5", "file:///etc/passwd?a=b", {}},
      {"https://walkmap.example/app/launch", "", {}},
      {"https://walkmap.example/app/launch?a?b=c", "", {}},
  };
  for (const Case& c : cases) {
    DynamicLinkHandler::OnReceived(c.received);
    DynamicLinkHandler::OnResolved(c.resolved);
    const auto link = DynamicLinkHandler::Take();
    EXPECT_EQ(link.has_value(), c.version.has_value()) << c.received;
    if (link) {
      EXPECT_THAT(link->Number("forceUseClientVersion"), Eq(c.version)) << c.received;
    }
    EXPECT_FALSE(DynamicLinkHandler::IsPending());
  }
}

TEST(DynamicLink, ReadsOnlyWholeNumbers) {
  const DynamicLink link{.path = "/app/launch", .data = {{"a", "12"}, {"b", "12x"}, {"c", "99999999999"}}};
  EXPECT_THAT(link.Number("a"), Optional(12));
  for (const char* key : {"b", "c", "d"}) EXPECT_EQ(link.Number(key), std::nullopt) << key;
}

}  // namespace
}  // namespace app
