#include "ui/dialogs/link_message_box.h"
#include "engine/render/texture.h"

#include "engine/services/services.h"
#include "network/request/network_config.h"
#include "tests/engine/services/phone.h"
#include "tests/engine/services/temp_folder.h"
#include "tests/ui/dialogs/dialog_world.h"
#include "ui/widgets/hooks.h"

namespace ui {
namespace {

using testing::ElementsAre;

class LinkMessageBoxTest : public DialogWorld {
 protected:
  LinkMessageBoxTest() {
    services.device = browser;
    hooks.loadWebPicture = [this](const std::string& address, auto onLoaded) {
      pictures[address] = onLoaded;
    };
  }
  // Returns the content of the open window, from top to bottom.
  static std::vector<std::string> Pieces() {
    std::vector<std::string> pieces;
    for (const auto& piece : Windows().back()->Get<LinkMessageBox>()->m_ContentBase->children()) {
      const auto* words = piece->GetInChildren<engine::Text>();
      const bool isLink = piece->Get<engine::Button>() != nullptr;
      pieces.push_back((isLink ? "link " : "") + (words != nullptr ? words->text() : "picture"));
    }
    return pieces;
  }
  static void Click(int piece) {
    Windows().back()->Get<LinkMessageBox>()->m_ContentBase->children()[piece]->Get<engine::Button>()->Click();
  }

  engine::TempFolder folder;
  engine::Services services{engine, {.app = "test", .version = "1.0.0.0", .dataDir = folder.path}};
  std::shared_ptr<engine::Phone> browser = std::make_shared<engine::Phone>();
  std::map<std::string, Hooks::OnTexture> pictures;
};

TEST_F(LinkMessageBoxTest, LaysTextsLinksAndPicturesOutInTheirOrder) {
  LinkMessageBox::Show(
      "はじめ[LINK:/news/1][BACK:none]記事[/LINK][IMAGE:http://a/b.png]"
      "[LINK_IMAGE:http://a/c.png][URL:https://d][/LINK_IMAGE]おわり",
      "a");
  Settle();
  EXPECT_THAT(Pieces(), ElementsAre("はじめ", "link 記事", "picture", "link picture", "おわり"));
  Click(1);
  Click(3);
  const std::string own = network::NetworkConfig::GetResourceEndpoint();
  EXPECT_THAT(browser->opened, ElementsAre(own + "/news/1", "https://d"));
  EXPECT_THAT(Windows(), testing::SizeIs(1)) << "a link doesn't close it";
}

TEST_F(LinkMessageBoxTest, PicturesKeepTheirShapeWithinTheWindow) {
  LinkMessageBox::Show("[IMAGE:http://a/b.png]", "a");
  Settle();
  const auto& content = *Windows().back()->Get<LinkMessageBox>()->m_ContentBase;
  const engine::Rect& picture = *FindRect(*content.children()[0]);
  pictures.at("http://a/b.png")(std::make_shared<engine::Texture>(1600, 400));
  Frames(2);
  const float width = FindRect(content)->size().x;
  EXPECT_FLOAT_EQ(picture.size().x, width);
  EXPECT_FLOAT_EQ(picture.size().y, width / 4);
  EXPECT_GE(FindRect(content)->size().y, width / 4);

  Destroy(*Windows().back());
  Frames(1);
  pictures.at("http://a/b.png")(std::make_shared<engine::Texture>(16, 16));  // the picture comes too late
}

TEST_F(LinkMessageBoxTest, BrokenMarkUpLeavesAWindowThatCloses) {
  for (const char* text : {"", "[LINK:/a]nothing closes this", "[LINK:", "[IMAGE:]", "[ZENDESK:7]"}) {
    LinkMessageBox::Show(text, "a", Note("closed"));
    Settle();
    Buttons().at("OK")->Click();
    Settle();
  }
  EXPECT_THAT(calls, testing::SizeIs(5));
}

}  // namespace
}  // namespace ui
