#include "ui/logs/ui_initializer.h"

#include "state/game/reading/hooks.h"
#include "ui/logs/templates.h"
#include "ui/roots/ui_root.h"

namespace ui {

void UIInitializer::OnCreate() {
  engine::Object* root = UIRoot::FindRoot("Root Foreground");
  m_AcquisitionLogManager = engine::Instantiate(
      "Acquisition Log", root, [this](engine::Object& object) { BuildAcquisitionLog(object, m_Work); });
  m_InformationLogManager = engine::Instantiate("Information Log", root, BuildInformationLog);
}

void UIInitializer::OnDestroy() {
  for (const auto& log : {m_InformationLogManager, m_AcquisitionLogManager}) {
    if (log) engine::Destroy(*log);
  }
}

}  // namespace ui

namespace ui {

namespace {

// Runs a report on the log, where there is one.
template <class Log, class... Params>
auto To(void (Log::*report)(Params...)) {
  return [report](auto... values) {
    if (Log* log = Log::instance()) (log->*report)(values...);
  };
}

}  // namespace

void ConnectNoticeLogs() {
  using Acquisition = AcquisitionLogManager;
  using Information = InformationLogManager;
  state::hooks.notices = {
      .rankExp = To(&Acquisition::AddRankExp),
      .walkStones = To(&Acquisition::AddWalkStone),
      .harvestCount = To(&Acquisition::AddHarvestCount),
      .harvestOver = To(&Information::AddHarvestOver),
      .usedWalkingPoints = [](std::int32_t used) { To (&Acquisition::AddMinusWalkingPoints)(-used); },
      .remoteShortage = To(&Information::AddRemoteShortageWalkingPoints),
      .blockPercent = To(&Information::AddBlockPercents),
      .destroyedItem = To(&Information::AddDestroyedItem),
      .presentBox = To(&Information::AddPresentBox)};
}

}  // namespace ui
