#include <gmock/gmock.h>

#include "app/links/dynamic_link_handler.h"
#include "engine/services/services.h"
#include "tests/engine/services/temp_folder.h"

namespace App {
namespace {

TEST(DynamicLinkHandler, BlocksTheBootOnlyWhileALinkIsResolved) {
  for (const bool opened : {false, true}) {
    engine::TempFolder folder;
    engine::Engine engine;
    engine::Services services{engine,
                              {.app = "walkmap",
                               .version = "1.1.1.374",
                               .dataDir = folder.path,
                               .link = opened ? "https://walkmap.example/app/launch?from=poster" : ""}};
    bool blocked = false;
    services.messaging->Start({.onToken = nullptr,
                               .onMessage = nullptr,
                               .onLinkReceived =
                                   [&](const std::string& url) {
                                     DynamicLinkHandler::OnReceived(url);
                                     blocked = DynamicLinkHandler::WantBlock();
                                   },
                               .onLinkResolved = DynamicLinkHandler::OnResolved});
    EXPECT_FALSE(DynamicLinkHandler::WantBlock());
    engine.Step(.03f);
    EXPECT_EQ(blocked, opened);
    EXPECT_FALSE(DynamicLinkHandler::WantBlock());
  }
}

}  // namespace
}  // namespace App
