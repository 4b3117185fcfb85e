#include "state/game/session/field_efficacies.h"

#include "masterdata/store/database.h"
#include "masterdata/tables/efficacies.h"
#include "state/game/efficacies/running_efficacy.h"
#include "state/game/session/circle.h"

namespace state {

using masterdata::EfficacyKind;
using network::records::FieldEfficacy;

FieldEfficacies::FieldEfficacies(SessionContext& session, Circle& circle)
    : session_(session), circle_(circle), schedule_([this](const std::string& name, int icon, int seconds) {
        onTimerFinish.Raise(name, icon, seconds);
      }) {}

const FieldEfficacy* FieldEfficacies::Find(EfficacyKind kind) const {
  const auto found = byKind_.find(kind);
  return found == byKind_.end() ? nullptr : &found->second;
}

bool FieldEfficacies::IsRunning(EfficacyKind kind) const {
  const FieldEfficacy* efficacy = Find(kind);
  return efficacy != nullptr && Now() <= EndOf(*efficacy);
}

void FieldEfficacies::Reflect(const std::optional<Efficacies>& efficacies) {
  if (!session_.isEnabled || !session_.IsThere(efficacies.has_value(), "fieldEfficacies")) return;
  order_.Check(session_.outdated, &Outdated::player);
  byKind_.clear();
  circle_.ClearEfficacies();
  for (const FieldEfficacy& efficacy : *efficacies) Add(efficacy);
  if (!efficacies->empty()) session_.outdated.player = true;
}

void FieldEfficacies::Add(const FieldEfficacy& efficacy) {
  const auto row = RowOf(session_.tables, efficacy);
  const auto define = row ? FindRow(session_.tables, &masterdata::Database::GetEfficacyDefine,
                                    "efficacy definition", row->efficacyDefineId)
                          : nullptr;
  if (!define) return;
  const auto kind = static_cast<EfficacyKind>(define->efficacyKind);
  byKind_[kind] = efficacy;
  if (kind == EfficacyKind::CircleRangeUp) circle_.AddEfficacy(efficacy);
  if (IsTimed(kind)) {
    schedule_.SetEfficacy(ServerText(row->nameTextId), define->efficacyKind, 0, define->efficacyUpSpriteIndex,
                          EndOf(efficacy));
  }
}

}  // namespace state
