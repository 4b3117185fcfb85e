#include "ui/logs/notice_log_item.h"

#include "engine/canvas/text.h"
#include "engine/render/screen.h"
#include "ui/dialogs/message_text.h"
#include "ui/widgets/text_clip.h"

namespace ui {

namespace {

constexpr float kTextGap = 10;  // distance between message and name

}  // namespace

Notice Notice::With(const SpriteTable<int>& pictures, int id, std::string message, std::string name) {
  Notice notice{.message = std::move(message), .name = std::move(name)};
  if (const auto* picture = pictures.Find(id)) {
    notice.sprite = picture->sprite;
    notice.color = picture->color.value_or(notice.color);
    notice.scale = picture->scale.value_or(notice.scale);
  }
  return notice;
}

bool Notice::Takes(const Notice& newer) {
  if (!subject.empty() && subject == newer.subject) {
    *this = newer;
    return true;
  }
  if (!amount || !newer.amount) return message == newer.message && name == newer.name;
  if (amount->words(0) != newer.amount->words(0)) return false;
  amount->value += newer.amount->value;
  message = amount->words(amount->value);
  name = newer.name;
  return true;
}

void NoticeLogItem::Setup(const Notice& notice, float displayTime) {
  lasts_ = notice.lasts;
  displayTime_ = displayTime;
  elapsedTime_ = 0;
  isLeaving_ = false;
  isUrgent_ = notice.isUrgent;
  ShowMarkedUp(*m_TextMessage, notice.message);
  ShowMarkedUp(*m_TextName, notice.name);
  SetupPicture(notice);
  FitPlate(notice.sprite != nullptr || notice.background != nullptr);
  m_FadeinAnimation->Begin();
}

void NoticeLogItem::SetupPicture(const Notice& notice) {
  m_ImageIcon->SetEnabled(notice.sprite != nullptr);
  m_ImageIcon->SetSprite(notice.sprite);
  m_ImageIcon->SetColour(notice.color);
  m_ImageIcon->object().SetLocalScale(notice.scale);
  m_ImageItemBackground->SetEnabled(notice.background != nullptr);
  m_ImageItemBackground->SetSprite(notice.background);
  m_RawImageItemIcon->Show(GamePicture::Kind::ItemIcon, notice.textureName);
}

// Makes the background as wide as its texts, and lets it slide by its whole width. The name gets the width
// that the message leaves, and is cut off there.
void NoticeLogItem::FitPlate(bool withPicture) {
  const float height = m_ImagePlate->rect().size().y, margin = height / 2;
  float right = withPicture ? height : margin;
  const float end = right + m_TextMessage->rect().size().x;
  for (engine::Text* text : {m_TextMessage.get(), m_TextName.get()}) {
    if (text->text().empty()) continue;
    if (text == m_TextName.get()) {
      text->rect().SetSize(0, end - right);
      text->SetText(ClipString(*text, text->text()));
    }
    text->rect().SetAnchoredPosition(glm::vec2(right, 0));
    right += text->layout().size.x + kTextGap;
  }
  const float width = right - kTextGap + margin;
  m_ImagePlate->rect().SetSize(0, width);
  const glm::vec3 hidden(-width - margin, 0, 0);
  m_FadeinAnimation->m_Start = m_FadeoutAnimation->m_End = hidden;
}

void NoticeLogItem::OnAdded() {
  if (isLeaving_) return;
  // Ends the previous movement immediately, so that this one starts from the right position.
  if (m_AddedAnimation->isPlaying()) m_AddedAnimation->Skip();
  m_AddedAnimation->Begin();
}

void NoticeLogItem::Advance(float deltaTime) {
  if (isLeaving_ || (isUrgent_ && !engine::Screen::isSeen())) return;
  elapsedTime_ += deltaTime;
  if (elapsedTime_ < displayTime_) return;
  if (!isLasting()) return Leave();
  isUrgent_ = false;  // the player has read it, so other things may come
}

void NoticeLogItem::Leave() {
  if (!std::exchange(isLeaving_, true)) m_FadeoutAnimation->Begin();
}

}  // namespace ui
