#pragma once

#include <deque>

#include "engine/scene/catalogue.h"
#include "ui/logs/notice_log_item.h"

namespace ui {

// The queue behind the lines that slide in at the edge of the screen. What is reported in a burst comes one
// interval apart; behind the first few, lines that tell of the same become one. Nothing is dropped but news
// of something that has changed again since. The lines never grow into the middle of the screen, where the
// player's figure is: the oldest that is over makes room. Each log owns one and advances it once a frame.
class NoticeLogManager {
 public:
  // -- Settings of the template
  engine::Ref<engine::Object> m_Transform;  // parent of the plates
  engine::Template m_Prefab;
  float m_DisplayTime = 3, m_IntervalTime = .35f;  // seconds
  std::size_t m_MostShown = 4;
  std::string m_SoundId;

  void Enqueue(Notice notice);
  void Update(float deltaTime);

 private:
  using Items = std::vector<engine::Ref<NoticeLogItem>>;

  void AddMessage(const Notice& notice);
  NoticeLogItem& TakeItem();
  void OnFinish(NoticeLogItem& item);

  std::deque<Notice> waiting_;
  Items shown_, spare_;
  float elapsedTime_ = 0;
};

}  // namespace ui
