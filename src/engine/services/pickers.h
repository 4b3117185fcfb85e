#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/services/program.h"

namespace engine {

class Engine;

// The system's own windows for choosing something. Exactly one of the two answers comes back, in a later
// frame.
class Pickers {
 public:
  struct Answer {
    std::function<void(const std::string&)> yes;
    std::function<void()> no;
  };

  virtual ~Pickers() = default;
  // Dates and times are texts of the form "yyyy-MM-dd HH:mm". A date outside the range is held to it.
  virtual void PickDate(const std::string& date, const std::string& earliest, const std::string& latest,
                        Answer answer) = 0;
  virtual void PickTime(const std::string& date, Answer answer) = 0;
  virtual void PickImage(Answer answer) = 0;        // gives its name
  virtual std::string PickedImageData() const = 0;  // the bytes of the last one; empty when it can't be read
};

// Asks through zenity, which most desktops have. Without it every answer is no.
class DesktopPickers final : public Pickers {
 public:
  explicit DesktopPickers(Engine& engine);
  void PickDate(const std::string& date, const std::string& earliest, const std::string& latest,
                Answer answer) override;
  void PickTime(const std::string& date, Answer answer) override;
  void PickImage(Answer answer) override;
  std::string PickedImageData() const override;

 private:
  struct Window;  // shared with the thread that waits for it
  struct Question {
    std::shared_ptr<Window> window;
    // What was chosen, from what the window printed; empty counts as no.
    std::function<std::string(const std::string& printed)> read;
    Answer answer;
  };
  void Ask(std::vector<std::string> arguments, std::function<std::string(const std::string&)> read,
           Answer answer);
  void Update();

  std::shared_ptr<void> updating_;
  std::vector<Question> questions_;
  std::string image_;  // path
};

}  // namespace engine
