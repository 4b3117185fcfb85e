#include "ui/productions/production.h"

#include <fmt/format.h>

#include "engine/canvas/text.h"
#include "ui/text/block_name.h"
#include "ui/text/text_tag.h"

namespace ui {

namespace {

constexpr char kArrival[] = "Arrival", kShow[] = "Show";  // timeline blocks; only the second can be skipped

}  // namespace

void Production::Play(const std::string& title, const std::string& name, OnFinish onFinish) {
  m_TitleText->SetText(title);
  ShowMarkedUp(*m_NameText, name);
  Open(std::nullopt);  // its timeline has the sounds
  m_Timeline->PlayBlock(
      kArrival, [this, onFinish] { m_Timeline->PlayBlock(kShow, [this, onFinish] { Decide(onFinish); }); });
  // Without these blocks, the file of timelines is missing or incomplete, and there is nothing to show.
  if (m_Timeline->GetBlock(kArrival) == nullptr || m_Timeline->GetBlock(kShow) == nullptr) Decide(onFinish);
}

void Production::OnClickSkip() { m_Timeline->SkipBlock(kShow); }

void BlockBonusProduction::Show(const std::string& blockName, int others, OnFinish onFinish) {
  const std::string name = LastBlockName(blockName);
  Make<BlockBonusProduction>().Play(
      ClientText("PRODUCTION_BLOCK_BONUS"),
      others == 0
          ? name
          : TextTag::ReplaceValue(ClientText("PRODUCTION_BLOCK_BONUS_MORE"), name, std::to_string(others)),
      std::move(onFinish));
}

void RankupProduction::Show(int oldRank, int newRank, OnFinish onFinish) {
  auto& production = Make<RankupProduction>();
  production.m_Number->SetValue(newRank);
  production.Play(ClientText("PRODUCTION_RANK_UP"), fmt::format("{} → {}", oldRank, newRank),
                  std::move(onFinish));
}

void PlaceLvupProduction::Show(int prefabId, OnFinish onFinish) {
  auto& production = Make<PlaceLvupProduction>();
  production.m_PlaceIcons.SetSprite(*production.m_ImageIcon, prefabId);
  production.Play(ClientText("PRODUCTION_PLACE_LEVEL_UP"), "", std::move(onFinish));
}

void StampRallyCompleteProduction::Show(const std::string& name, OnFinish onFinish) {
  auto& production = Make<StampRallyCompleteProduction>();
  production.m_RawImageMonster->Show(GamePicture::Kind::Monster, "MonsterImage_01");
  production.Play(ClientText("PRODUCTION_STAMP_RALLY"), "", std::move(onFinish));
  ShowPlain(*production.m_NameText, name);
}

}  // namespace ui
