#pragma once

#include "engine/canvas/names.h"
#include "ui/tweens/tweens.h"
#include "ui/widgets/game_picture.h"
#include "ui/widgets/sprite_table.h"

namespace ui {

// The content of a line in a log: a text, and an optional picture before it, which may have a background.
struct Notice {
  std::string message{};
  std::string name{};  // a second text, right after the message
  std::shared_ptr<engine::Sprite> sprite{};
  engine::Colour color{1};
  glm::vec3 scale{1};
  std::shared_ptr<engine::Sprite> background{};
  std::string textureName{};  // an item's icon, shown instead of the sprite
  bool sound = true;
  std::function<bool()> lasts{};  // keeps the line beyond its time while it returns true
  std::string subject{};          // id of what the line reports on, if only the latest report counts
  bool isUrgent = false;          // the player waits for it: it comes before other lines and all else
  // The value of a gain or loss, so that waiting lines of the same kind can be added up. Other notices have
  // none.
  struct Amount {
    std::int64_t value = 0;
    std::function<std::string(std::int64_t)> words{};  // returns the message for a value
  };
  std::optional<Amount> amount{};

  // Merges a newer notice into this one if both report on the same thing. Returns whether it did.
  bool Takes(const Notice& newer);

  // Returns a notice with the picture that has this id, or without a picture if there is none.
  static Notice With(const SpriteTable<int>& pictures, int id, std::string message, std::string name = "");
};

// A line of a log on the screen. It slides in, moves along when a newer line appears, and slides out.
// NoticeLogManager reuses it for later notices.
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
  void OnAdded();                 // makes room for a newer line
  void Leave();                   // slides out now
  void Advance(float deltaTime);  // slides out when its time is over
  bool isLeaving() const { return isLeaving_; }
  bool isUrgent() const { return isUrgent_; }
  bool isLasting() const { return !isLeaving_ && lasts_ && lasts_(); }  // the message still holds true

 private:
  void SetupPicture(const Notice& notice);
  void FitPlate(bool withPicture);

  std::function<bool()> lasts_;
  float displayTime_ = 0, elapsedTime_ = 0;
  bool isLeaving_ = false, isUrgent_ = false;
};

}  // namespace ui
