#pragma once

#include <functional>
#include <string>
#include <utility>

#include "engine/services/services.h"
#include "framework/objects/call.h"

namespace Fwk::Core {

// The device's own windows for choosing a date, a time or a picture. One of the two answers comes in a later
// frame, as long as the receiver lives. Dates and times are texts: "yyyy-MM-dd HH:mm".
class NativeDialog {
 public:
  using Positive = std::function<void(const std::string& chosen)>;
  using Negative = std::function<void()>;

  static void NativeDatePickerDialog(const std::string& date, const std::string& earliest,
                                     const std::string& latest, engine::Component& receiver,
                                     Positive positive, Negative negative) {
    Pickers().PickDate(
        date, earliest, latest,
        {WhileAlive(receiver, std::move(positive)), WhileAlive(receiver, std::move(negative))});
  }
  static void NativeTimePickerDialog(const std::string& date, engine::Component& receiver, Positive positive,
                                     Negative negative) {
    Pickers().PickTime(
        date, {WhileAlive(receiver, std::move(positive)), WhileAlive(receiver, std::move(negative))});
  }
  // Gives the name of the picture.
  static void NativeImagePickerDialog(engine::Component& receiver, Positive positive, Negative negative) {
    Pickers().PickImage(
        {WhileAlive(receiver, std::move(positive)), WhileAlive(receiver, std::move(negative))});
  }
  // The file of the picture chosen last; empty when it can't be read.
  static std::string NativeImagePickerData() { return Pickers().PickedImageData(); }

 private:
  static engine::Pickers& Pickers() { return *engine::Services::Current().pickers; }
};

}  // namespace Fwk::Core
