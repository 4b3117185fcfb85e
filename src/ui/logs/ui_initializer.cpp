#include "ui/logs/ui_initializer.h"

#include "state/game/session/harvest_of_day.h"
#include "ui/logs/templates.h"
#include "ui/roots/ui_root.h"
#include "ui/roots/waiting.h"

namespace ui {

void UIInitializer::OnCreate() {
  engine::Object* root = UIRoot::FindRoot("Root Foreground");
  acquisitionLogManager_ = engine::Instantiate(
      "Acquisition Log", root, [this](engine::Object& object) { BuildAcquisitionLog(object, work_); });
  informationLogManager_ = engine::Instantiate("Information Log", root, BuildInformationLog);
  work_.harvest().onEarned.Add(*this, [](std::int64_t earned, std::int64_t most) {
    if (auto* gains = AcquisitionLogManager::instance()) gains->AddHarvestCount(earned, most);
    auto* news = InformationLogManager::instance();
    if (news != nullptr && earned >= most) news->AddHarvestOver();
  });
  newsListener_ = Waiting::onNews.Add(*this, [](const std::string& textId, const std::string& subject) {
    if (auto* news = InformationLogManager::instance()) news->AddLateAnswer(textId, subject);
  });
}

void UIInitializer::OnDestroy() {
  Waiting::onNews.Remove(newsListener_);
  for (const auto& log : {informationLogManager_, acquisitionLogManager_}) {
    if (log) engine::Destroy(*log);
  }
}

void ShowLogs(bool shown) {
  if (auto* gains = AcquisitionLogManager::instance()) gains->object().SetActive(shown);
  if (auto* news = InformationLogManager::instance()) news->object().SetActive(shown);
}

}  // namespace ui
