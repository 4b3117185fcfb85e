#pragma once

#include "engine/canvas/names.h"
#include "ui/tweens/tweens.h"
#include "ui/widgets/game_picture.h"
#include "ui/widgets/sprite_table.h"

namespace ui {

// What one line of a log shows: words, and a picture before them, which may lie on a background.
struct Notice {
  std::string message{};
  std::string name{};  // a second text right behind the message
  std::shared_ptr<engine::Sprite> sprite{};
  engine::Colour color{1};
  glm::vec3 scale{1};
  std::shared_ptr<engine::Sprite> background{};
  std::string textureName{};  // of an item, in place of the sprite
  bool sound = true;
  std::function<bool()> lasts{};  // beyond its time, while that holds
  std::string subject{};          // what it tells of, where only the latest news of that counts
  // Of gains, which add up where many come at once. None for other news.
  struct Amount {
    std::int64_t value = 0;
    std::function<std::string(std::int64_t)> words{};  // the message for another value
  };
  std::optional<Amount> amount{};

  // Makes one line of both, if they tell of the same.
  bool Takes(const Notice& newer);

  // With the picture that stands under the id; without one where there is none.
  static Notice With(const SpriteTable<int>& pictures, int id, std::string message, std::string name = "");
};

// One plate on the screen, used again and again by its NoticeLogManager. It slides in, moves along when a
// newer one appears, and slides out.
class NoticeLogItem : public engine::Component {
 public:
  // -- Parts of the template
  engine::Wired<engine::Image> m_ImagePlate{"m_ImagePlate"}, m_ImageIcon{"m_ImageIcon"},
      m_ImageItemBackground{"m_ImageItemBackground"};
  engine::Wired<GamePicture> m_RawImageItemIcon{"m_RawImageItemIcon"};
  engine::Wired<engine::Text> m_TextMessage{"m_TextMessage"}, m_TextName{"m_TextName"};
  engine::Wired<TweenTransition> m_FadeinAnimation{"m_FadeinAnimation"},
      m_FadeoutAnimation{"m_FadeoutAnimation"}, m_AddedAnimation{"m_AddedAnimation"};

  void Setup(const Notice& notice, float displayTime);
  void OnAdded();                 // a newer one has come
  void Leave();                   // before its time
  void Advance(float deltaTime);  // fades out when its time is over
  bool isLeaving() const { return isLeaving_; }
  bool isLasting() const { return !isLeaving_ && lasts_ && lasts_(); }  // what it tells still holds

 private:
  void SetupPicture(const Notice& notice);
  void FitPlate(bool withPicture);

  std::function<bool()> lasts_;
  float displayTime_ = 0, elapsedTime_ = 0;
  bool isLeaving_ = false;
};

}  // namespace ui
