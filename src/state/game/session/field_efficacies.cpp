#include "state/game/session/field_efficacies.h"

#include "masterdata/store/database.h"
#include "masterdata/tables/efficacies.h"
#include "state/game/efficacies/running_efficacy.h"
#include "state/game/session/circle.h"

namespace state {

using masterdata::EfficacyKind;
using network::records::FieldEfficacy;

FieldEfficacies::FieldEfficacies(SessionContext& session, Circle& circle)
    : m_Session(session),
      m_Circle(circle),
      m_Schedule([this](const std::string& name, int icon, int seconds) {
        onTimerFinish.Raise(name, icon, seconds);
      }) {}

const FieldEfficacy* FieldEfficacies::Find(int kind) const {
  const auto found = m_ByKind.find(kind);
  return found == m_ByKind.end() ? nullptr : &found->second;
}

bool FieldEfficacies::EnableEfficacyKind(int kind) const {
  const FieldEfficacy* efficacy = Find(kind);
  return efficacy != nullptr && Now() <= EndOf(*efficacy);
}

void FieldEfficacies::Reflect(const std::optional<Efficacies>& efficacies) {
  if (!m_Session.isEnabled || !m_Session.IsThere(efficacies.has_value(), "fieldEfficacies")) return;
  m_Order.Check(m_Session.updateRequest, &UpdateRequest::player);
  m_ByKind.clear();
  m_Circle.ClearEfficacies();
  for (const FieldEfficacy& efficacy : *efficacies) Add(efficacy);
  if (!efficacies->empty()) m_Session.updateRequest.player = true;
}

void FieldEfficacies::Add(const FieldEfficacy& efficacy) {
  const auto row = RowOf(m_Session.tables, efficacy);
  const auto define = row ? FindRow(m_Session.tables, &masterdata::Database::GetEfficacyDefine,
                                    "efficacy definition", row->efficacyDefineId)
                          : nullptr;
  if (!define) return;
  const auto kind = static_cast<EfficacyKind>(define->efficacyKind);
  m_ByKind[define->efficacyKind] = efficacy;
  if (kind == EfficacyKind::CircleRangeUp) m_Circle.AddEfficacy(efficacy);
  if (IsTimed(kind)) {
    m_Schedule.SetEfficacy(ServerText(row->nameTextId), define->efficacyKind, 0,
                           define->efficacyUpSpriteIndex, EndOf(efficacy));
  }
}

}  // namespace state
