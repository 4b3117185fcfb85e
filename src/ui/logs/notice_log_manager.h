#pragma once

#include <deque>

#include "engine/scene/catalogue.h"
#include "ui/logs/notice_log_item.h"

namespace ui {

// Queues the lines that slide in at the edge of the screen. Notices that arrive together appear one interval
// apart, or more if lines that last take places; after the first few, waiting notices on the same thing are
// merged. No notice is dropped, unless a newer one has made it obsolete. Urgent notices come first, and stay
// until all of them can be read. If there are too many lines, the oldest one leaves, so that they never reach
// the player's character in the middle of the screen. Each log has its own manager, and updates it once per
// frame.
class NoticeLogManager {
 public:
  // -- Settings of the template
  engine::Ref<engine::Object> m_Transform;  // parent of the lines
  engine::Template m_Prefab;
  float m_DisplayTime = 3, m_IntervalTime = .35f;  // seconds
  std::size_t m_MostShown = 4;
  std::string m_SoundId;

  void Enqueue(Notice notice);
  void Update(float deltaTime, bool onlyUrgent = false);  // `onlyUrgent`: other notices have to wait
  bool IsUrgent() const;                                  // whether the player has yet to read an urgent one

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
