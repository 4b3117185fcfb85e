#include "ui/productions/production.h"

#include <fmt/format.h>

#include "ui/text/block_name.h"

namespace ui {

void Production::Play(const std::string& title, const std::string& name,
                      std::initializer_list<const char*> sounds, OnFinish onFinish) {
  m_OnFinish = std::move(onFinish);
  m_TitleText->SetText(title);
  ShowMarkedUp(*m_NameText, name);
  for (const char* sound : sounds) SoundSetting::play(sound);
  Open();
}

void Production::OnUpdate() {
  m_ElapsedTime += engine::Engine::Current().clock().delta;
  if (m_ElapsedTime >= m_AnimationTime) Decide(m_OnFinish);
}

void Production::OnClickSkip() {
  constexpr float kIgnoreSkipTime = 1;
  if (m_ElapsedTime >= kIgnoreSkipTime) Decide(m_OnFinish);
}

void BlockBonusProduction::Show(const std::string& blockName, OnFinish onFinish) {
  Make<BlockBonusProduction>().Play(ClientText("PRODUCTION_BLOCK_BONUS"), LastBlockName(blockName),
                                    {"ME_RANK_UP", "SE_OPEN_AREA_COMPLETED"}, std::move(onFinish));
}

void RankupProduction::Show(int oldRank, int newRank, OnFinish onFinish) {
  Make<RankupProduction>().Play(ClientText("PRODUCTION_RANK_UP"), fmt::format("{} → {}", oldRank, newRank),
                                {"ME_RANK_UP"}, std::move(onFinish));
}

void PlaceLvupProduction::Show(int prefabId, OnFinish onFinish) {
  auto& production = Make<PlaceLvupProduction>();
  production.m_PlaceIcons.SetSprite(*production.m_ImageIcon, prefabId);
  production.Play(ClientText("PRODUCTION_PLACE_LEVEL_UP"), "", {"ME_LEVEL_UP"}, std::move(onFinish));
}

void StampRallyCompleteProduction::Show(const std::string& name, OnFinish onFinish) {
  auto& production = Make<StampRallyCompleteProduction>();
  production.Play(ClientText("PRODUCTION_STAMP_RALLY"), "", {"ME_LEVEL_UP"}, std::move(onFinish));
  ShowPlain(*production.m_NameText, name);
}

}  // namespace ui
