#include "devtools/gallery/exhibits.h"
#include "devtools/gallery/stage.h"
#include "engine/scene/catalogue.h"
#include "masterdata/store/database.h"
#include "ui/items/skin_scroll_list.h"
#include "ui/roots/ui_root.h"
#include "ui/theme/screen_parts.h"

namespace App::DevTools {

using namespace engine;
using namespace UI;

namespace {

void ShowSkins() {
  Ref<SkinScrollList> bodies, colours;
  Instantiate("Page", UIRoot::FindRoot("Root Main"), [&](Object& page) {
    RectOf(page).Fill();
    page.Add<Image>().SetColour(Theme::kPaper);
    bodies = AddSkinScrollList(page, SkinFace::Body);
    bodies->object().SetLocalPosition({0, 150, 0});
    colours = AddSkinScrollList(page, SkinFace::Colour);
    colours->object().SetLocalPosition({0, -150, 0});
  });
  SkinScrollList::Skins all, worn;
  for (const Data::Skin& skin : Data::Database::instance()->skinDictionary()) {
    const auto work = std::make_shared<Work::SkinWork>(skin, skin.id % 100 == 30);
    if (skin.bodyGroupId != 0) all.push_back(work);
    if (skin.colorGroupId == 1) worn.push_back(work);
  }
  bodies->onSkinEquipped = [](const auto& skin) { return skin.colorGroupId == 2; };
  colours->onSkinEquipped = [](const auto& skin) { return skin.skinId % 100 == 11; };
  bodies->Setup(all);
  colours->Setup(worn);
}

}  // namespace

std::vector<Exhibit> Items() { return {{"SkinScrollList", ShowSkins}}; }

}  // namespace App::DevTools
