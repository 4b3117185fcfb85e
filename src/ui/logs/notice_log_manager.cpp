#include "ui/logs/notice_log_manager.h"

#include <algorithm>

#include "ui/widgets/sound_setting.h"

namespace ui {

void NoticeLogManager::Enqueue(Notice notice) {
  constexpr std::size_t kFew = 3;
  if (notice.isUrgent) {
    waiting_.insert(std::ranges::find(waiting_, false, &Notice::isUrgent), std::move(notice));
    return;
  }
  for (std::size_t i = notice.subject.empty() ? kFew : 0; i < waiting_.size(); ++i) {
    if (waiting_[i].Takes(notice)) return;
  }
  waiting_.push_back(std::move(notice));
}

bool NoticeLogManager::IsUrgent() const {
  return std::ranges::any_of(waiting_, &Notice::isUrgent) ||
         std::ranges::any_of(shown_, [](const auto& item) { return item->isUrgent(); });
}

void NoticeLogManager::Update(float deltaTime, bool onlyUrgent) {
  // What was true only while another window covered the map is no news any more, unless the player waits for
  // it.
  std::erase_if(waiting_,
                [](const Notice& notice) { return !notice.isUrgent && notice.lasts && !notice.lasts(); });
  elapsedTime_ = waiting_.empty() ? 0 : elapsedTime_ + deltaTime;
  const auto unread =
      std::ranges::count_if(shown_, [](const auto& item) { return item->isUrgent() && !item->isLeaving(); });
  const auto lasting =
      std::ranges::count_if(shown_, [](const auto& item) { return !item->isUrgent() && item->isLasting(); });
  // The fewer places there are, the longer a line waits, so that the one that it pushes out can be read. No
  // line pushes out an urgent one before it was read.
  const std::ptrdiff_t room = std::max<std::ptrdiff_t>(1, m_MostShown - lasting);
  const bool isDue = elapsedTime_ >= m_IntervalTime * float(m_MostShown) / float(room);
  if (!waiting_.empty() && isDue &&
      (waiting_.front().isUrgent ? unread < room : unread == 0 && !onlyUrgent)) {
    elapsedTime_ = 0;
    const Notice notice = std::move(waiting_.front());
    waiting_.pop_front();
    AddMessage(notice);
  }
  // Nobody reads two lines at once, so each gets its share of the time.
  for (const auto& item : shown_) item->Advance(deltaTime / float(std::max<std::ptrdiff_t>(1, unread)));
}

// Shows a new line. Lines whose message still holds true keep their places, and the new line comes after
// them.
void NoticeLogManager::AddMessage(const Notice& notice) {
  const auto lasting = std::ranges::count_if(shown_, [](const auto& item) { return item->isLasting(); });
  std::ptrdiff_t room = std::max<std::ptrdiff_t>(1, m_MostShown - lasting);  // however many last
  for (auto item = shown_.rbegin(); item != shown_.rend(); ++item) {
    if ((*item)->isLasting()) continue;
    (*item)->OnAdded();
    if (!(*item)->isLeaving() && --room == 0) (*item)->Leave();
  }
  NoticeLogItem& item = TakeItem();
  item.object().SetActive(true);
  item.object().SetAsFirstSibling();  // drawn below the lines that it pushes along
  RectOf(item.object()).SetAnchoredPosition(glm::vec2(item.m_AddedAnimation->m_End) * float(lasting));
  item.Setup(notice, m_DisplayTime);
  shown_.emplace_back(item);
  if (notice.sound) SoundSetting::PlaySound(m_SoundId);
}

NoticeLogItem& NoticeLogManager::TakeItem() {
  if (spare_.empty()) {
    NoticeLogItem& item = *engine::Instantiate(m_Prefab, m_Transform.get()).Get<NoticeLogItem>();
    item.m_FadeoutAnimation->onFinish.AddFixed([this, &item] { OnFinish(item); });
    return item;
  }
  NoticeLogItem& item = *spare_.front();
  spare_.erase(spare_.begin());
  return item;
}

void NoticeLogManager::OnFinish(NoticeLogItem& item) {
  std::erase(shown_, &item);
  spare_.emplace_back(item);
  item.object().SetActive(false);
}

}  // namespace ui
