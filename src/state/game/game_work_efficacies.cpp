// The efficacies that run for the player, and the circle in which walking reaches the blocks.

#include <fmt/format.h>

#include "framework/objects/call.h"
#include "state/game/game_work.h"
#include "state/game/reading/hooks.h"
#include "state/game/reading/reading.h"

namespace App::Work {

using Data::EfficacyKind;
using Network::Entity::FieldEfficacy;

namespace {

std::int64_t EndOf(const FieldEfficacy& efficacy) { return std::int64_t{efficacy.applied} + efficacy.expire; }

// The row of a running efficacy; none when master data doesn't know it.
Data::RowRef<Data::FieldEfficacyData> RowOf(const FieldEfficacy& efficacy) {
  return FindRow(&Data::Database::GetFieldEfficacyData, "field efficacy", efficacy.fieldEfficacyDataId);
}

}  // namespace

void GameWork::ReflectFieldEfficacies(const std::optional<Efficacies>& efficacies) {
  if (!m_IsEnabled || !IsThere(efficacies.has_value(), "fieldEfficacies")) return;
  CheckOrder(kEfficacies);
  m_Session.efficacies.clear();
  m_Session.circle = {};
  for (const FieldEfficacy& efficacy : *efficacies) AddEfficacy(efficacy);
  if (!efficacies->empty()) SetUpdateRequestOfPlayer();
  Fwk::Core::Call(hooks.enableBackgroundLocation);
  if (const float factor = CircleExtraFactor(); factor != 1) {
    m_Session.circle.coefficient *= factor;
    m_Session.circle.coefficientString.insert(0, fmt::format("x{}", factor));
  }
}

// Convenient functions widen every circle, that of a walk in the background too.
float GameWork::CircleExtraFactor() const {
  const bool isOpen = playerWork() != nullptr && playerWork()->convenientFunctionEnabled();
  return isOpen ? 1 + static_cast<float>(m_Constants.circleRadiusExtra) : 1;
}

void GameWork::AddEfficacy(const FieldEfficacy& efficacy) {
  const auto row = RowOf(efficacy);
  const auto define =
      row ? FindRow(&Data::Database::GetEfficacyDefine, "efficacy definition", row->efficacyDefineId)
          : nullptr;
  if (!define) return;
  const auto kind = static_cast<EfficacyKind>(define->efficacyKind);
  m_Session.efficacies[define->efficacyKind] = efficacy;
  if (kind == EfficacyKind::CircleRangeUp) {
    Circle& circle = m_Session.circle;
    const float factor = 1 + row->efficacyCoefficient;
    circle.value += row->efficacyValue;
    circle.coefficient *= factor;
    circle.coefficientString += fmt::format("x{}", factor);
    circle.efficacies.push_back(efficacy);
  }
  if (kind == EfficacyKind::CircleRangeUp || kind == EfficacyKind::GoldUp ||
      kind == EfficacyKind::AutoPaint) {
    m_EfficacySchedule->SetEfficacy(ServerText(row->nameTextId), define->efficacyKind, 0,
                                    define->efficacyUpSpriteIndex, EndOf(efficacy));
  }
}

const FieldEfficacy* GameWork::GetFieldEfficacy(int kind) const {
  const auto found = m_Session.efficacies.find(kind);
  return found == m_Session.efficacies.end() ? nullptr : &found->second;
}

bool GameWork::EnableEfficacyKind(int kind) const {
  const FieldEfficacy* efficacy = GetFieldEfficacy(kind);
  return efficacy != nullptr && Now() <= EndOf(*efficacy);
}

void GameWork::UpdateEfficacyTime() {
  if (m_EfficacySchedule) m_EfficacySchedule->Update();
}

float GameWork::playerCircleRadius() const {
  if (playerWork() == nullptr) return 0;
  const Circle& circle = m_Session.circle;
  return (playerWork()->playerCircleRadius() + static_cast<float>(circle.value)) * circle.coefficient;
}

float GameWork::GetCircleRadiusByUnixTime(std::int64_t unixTime, const Efficacies* efficacyList) const {
  if (playerWork() == nullptr) return 0;
  float factor = CircleExtraFactor();
  float radius = playerWork()->playerCircleRadius();
  for (const FieldEfficacy& efficacy : efficacyList ? *efficacyList : m_Session.circle.efficacies) {
    if (unixTime < efficacy.applied || unixTime >= EndOf(efficacy)) continue;
    if (const auto row = RowOf(efficacy)) {
      factor *= 1 + row->efficacyCoefficient;
      radius += static_cast<float>(row->efficacyValue);
    }
  }
  return factor * radius;
}

}  // namespace App::Work
