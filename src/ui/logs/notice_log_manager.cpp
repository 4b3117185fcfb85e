#include "ui/logs/notice_log_manager.h"

#include <algorithm>

#include "ui/widgets/sound_setting.h"

namespace ui {

void NoticeLogManager::Enqueue(Notice notice) {
  constexpr std::size_t kFew = 3;
  for (std::size_t i = notice.subject.empty() ? kFew : 0; i < m_RequestQueue.size(); ++i) {
    if (m_RequestQueue[i].Takes(notice)) return;
  }
  m_RequestQueue.push_back(std::move(notice));
}

void NoticeLogManager::Update(float deltaTime) {
  m_ElapsedTime = m_RequestQueue.empty() ? 0 : m_ElapsedTime + deltaTime;
  if (!m_RequestQueue.empty() && m_ElapsedTime >= m_IntervalTime) {
    m_ElapsedTime = 0;
    const Notice notice = std::move(m_RequestQueue.front());
    m_RequestQueue.pop_front();
    AddMessage(notice);
  }
  for (const auto& item : m_ActiveList) item->Advance(deltaTime);
}

// What still holds stays in its place, and newer lines come behind it.
void NoticeLogManager::AddMessage(const Notice& notice) {
  const auto lasting =
      std::ranges::count_if(m_ActiveList, [](const auto& item) { return item->isLasting(); });
  std::size_t room = m_MostShown - lasting;
  for (auto item = m_ActiveList.rbegin(); item != m_ActiveList.rend(); ++item) {
    if ((*item)->isLasting()) continue;
    (*item)->OnAdded();
    if (!(*item)->isFadeout() && --room == 0) (*item)->Leave();
  }
  NoticeLogItem& item = TakeItem();
  item.object().SetActive(true);
  item.object().SetAsFirstSibling();  // below those that it pushes along
  RectOf(item.object()).SetAnchoredPosition(glm::vec2(item.m_AddedAnimation->m_End) * float(lasting));
  item.Setup(notice, m_DisplayTime);
  m_ActiveList.emplace_back(item);
  if (notice.sound) SoundSetting::PlaySound(m_SoundId);
}

NoticeLogItem& NoticeLogManager::TakeItem() {
  if (m_DeactiveList.empty()) {
    NoticeLogItem& item = *engine::Instantiate(m_Prefab, m_Transform.get()).Get<NoticeLogItem>();
    item.m_FadeoutAnimation->onFinish.AddFixed([this, &item] { OnFinish(item); });
    return item;
  }
  NoticeLogItem& item = *m_DeactiveList.front();
  m_DeactiveList.erase(m_DeactiveList.begin());
  return item;
}

void NoticeLogManager::OnFinish(NoticeLogItem& item) {
  std::erase(m_ActiveList, &item);
  m_DeactiveList.emplace_back(item);
  item.object().SetActive(false);
}

}  // namespace ui
