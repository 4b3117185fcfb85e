#pragma once

#include <deque>

#include "engine/scene/catalogue.h"
#include "ui/logs/notice_log_item.h"

namespace App::UI {

// The queue behind the lines that slide in at the edge of the screen. What is reported in a burst comes one
// interval apart; nothing is dropped. Each log owns one and advances it once a frame.
class NoticeLogManager {
 public:
  // -- Settings of the template
  engine::Ref<engine::Object> m_Transform;  // parent of the plates
  engine::Template m_Prefab;
  float m_DisplayTime = 3, m_IntervalTime = .35f;  // seconds
  std::string m_SoundId;

  void Enqueue(Notice notice) { m_RequestQueue.push_back(std::move(notice)); }
  void Update(float deltaTime);

 private:
  using Items = std::vector<engine::Ref<NoticeLogItem>>;

  void AddMessage(const Notice& notice);
  NoticeLogItem& TakeItem();
  void OnFinish(NoticeLogItem& item);

  std::deque<Notice> m_RequestQueue;
  Items m_ActiveList, m_DeactiveList;
  float m_ElapsedTime = 0;
};

}  // namespace App::UI
