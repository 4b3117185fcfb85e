#include "ui/items/skin_scroll_list.h"
#include "engine/render/texture.h"

#include "masterdata/tables/players.h"
#include "tests/ui/dialogs/dialog_world.h"
#include "ui/gestures/touch_receiver.h"
#include "ui/widgets/hooks.h"

namespace ui {
namespace {

using state::SkinWork;
using testing::ElementsAre;
using testing::IsEmpty;

// Nine costumes, of which the player wears the second.
class SkinScrollListTest : public DialogWorld {
 protected:
  SkinScrollListTest() {
    hooks.loadPicture = [this](GamePicture::Kind kind, const std::string& name, auto onLoaded) {
      asked.emplace_back(kind, name);
      onLoaded(std::make_shared<engine::Texture>(1, 1));
    };
    engine::Instantiate("screen", UIRoot::FindRoot("Root Main"), [this](engine::Object& o) {
      engine::RectOf(o).Fill();
      list = AddSkinScrollList(o, SkinFace::Body);
    });
    list->onSkinEquipped = [this](const SkinWork& skin) { return skin.skinId == worn; };
    list->onSkinSelected = [this](const SkinWork& skin) {
      tapped.push_back(skin.skinId);
      if (skin.skinId == kRefused) return false;
      worn = skin.skinId;
      return true;
    };
  }
  ~SkinScrollListTest() override { hooks.loadPicture = nullptr; }

  void Show(int count) {
    SkinScrollList::Skins skins;
    for (int id = 1; id <= count; ++id) {
      masterdata::Skin row;
      row.id = id;
      row.iconSkinId = 100 + id;
      skins.push_back(std::make_shared<SkinWork>(row, false));
    }
    list->Setup(skins);
    Frames(3);
  }
  // Returns the icons on the visible page.
  std::vector<SkinIcon*> Seen() {
    std::vector<SkinIcon*> seen;
    for (auto* icon : list->object().GetAllInChildren<SkinIcon>()) {
      if (const float x = icon->object().position().x; x > 0 && x < 540) seen.push_back(icon);
    }
    return seen;
  }
  std::vector<int> Marked() {
    std::vector<int> marked;
    for (auto* icon : Seen()) {
      if (icon->m_Cursor->activeSelf()) marked.push_back(icon->skinWork()->skinId);
    }
    return marked;
  }
  void Tap(int place) {
    Seen().at(place)->object().Get<TouchReceiver>()->onClick.Raise(Seen()[place]->object());
  }

  static constexpr int kRefused = 3;
  engine::Ref<SkinScrollList> list;
  std::vector<std::pair<GamePicture::Kind, std::string>> asked;
  std::vector<int> tapped;
  int worn = 2;
};

TEST_F(SkinScrollListTest, TheRingFollowsTheChoiceThatIsTaken) {
  EXPECT_FALSE(list->object().activeSelf());
  Show(9);
  EXPECT_THAT(Marked(), ElementsAre(2));
  EXPECT_TRUE(Seen()[0]->m_RawImageIcon->enabled());
  EXPECT_THAT(asked,
              testing::Contains(std::pair(GamePicture::Kind::Skin, std::string("SkinIcon_000000101"))));
  Tap(2);
  EXPECT_THAT(Marked(), ElementsAre(2)) << "refused";
  Tap(3);
  EXPECT_THAT(Marked(), ElementsAre(4));
  EXPECT_THAT(tapped, ElementsAre(3, 4));
  list->m_List->m_DragPageScrollRect->MovePage(1);
  Frames(40);
  EXPECT_THAT(Marked(), IsEmpty()) << "it lies on the page before";
  list->Teardown();
  EXPECT_FALSE(list->object().activeSelf());
}

TEST_F(SkinScrollListTest, BeginsOnThePageOfTheChosenOne) {
  worn = 9;
  Show(9);
  EXPECT_THAT(Marked(), ElementsAre(9));
}

TEST_F(SkinScrollListTest, StaysOnItsPageWhenItIsFilledAnewWithoutTheChosenOne) {
  worn = 0;
  Show(9);
  list->m_List->m_DragPageScrollRect->SetPage(2, true);
  Frames(3);
  ASSERT_EQ(Seen().size(), 1u);
  Show(8);
  ASSERT_EQ(Seen().size(), 4u);
  EXPECT_EQ(Seen()[0]->skinWork()->skinId, 5);
  Show(0);
  EXPECT_THAT(Seen(), IsEmpty());
}

}  // namespace
}  // namespace ui
