#include "engine/services/pickers.h"

#include <algorithm>
#include <atomic>
#include <cctype>
#include <thread>

#include "engine/files/files.h"
#include "engine/scene/engine.h"

namespace engine {

namespace {

// A digit wherever the form has a 0, and the form's own characters between them.
bool HasForm(std::string_view text, std::string_view form) {
  return std::ranges::equal(text, form,
                            [](unsigned char t, char f) { return f == '0' ? std::isdigit(t) != 0 : t == f; });
}

}  // namespace

struct DesktopPickers::Window {
  std::atomic<bool> closed = false;
  ProgramResult result;
};

DesktopPickers::DesktopPickers(Engine& engine) : updating_(engine.At(Moment::Input, [this] { Update(); })) {}

void DesktopPickers::PickDate(const std::string& date, const std::string& earliest, const std::string& latest,
                              Answer answer) {
  const std::string day = date.substr(0, 10), time = date.substr(std::min<std::size_t>(10, date.size()));
  std::vector<std::string> arguments{"--calendar", "--date-format=%Y-%m-%d"};
  if (day.size() == 10) {
    arguments.push_back("--year=" + day.substr(0, 4));
    arguments.push_back("--month=" + std::to_string(std::atoi(day.substr(5, 2).c_str())));
    arguments.push_back("--day=" + std::to_string(std::atoi(day.substr(8, 2).c_str())));
  }
  Ask(
      std::move(arguments),
      [=](const std::string& picked) {
        // Texts of this form stand in the order of time.
        return HasForm(picked, "0000-00-00") ? std::clamp(picked + time, earliest, latest) : "";
      },
      std::move(answer));
}

void DesktopPickers::PickTime(const std::string& date, Answer answer) {
  const std::string day = date.substr(0, 10), time = date.size() > 11 ? date.substr(11) : "";
  Ask(
      {"--entry", "--text=HH:mm", "--entry-text=" + time},
      [=](const std::string& picked) {
        return HasForm(picked, "00:00") && picked < "24" && picked[3] < '6' ? day + " " + picked : "";
      },
      std::move(answer));
}

void DesktopPickers::PickImage(Answer answer) {
  Ask(
      {"--file-selection", "--file-filter=*.png *.jpg *.jpeg *.PNG *.JPG *.JPEG"},
      [this](const std::string& picked) {
        image_ = picked;
        return std::filesystem::path(picked).filename().string();
      },
      std::move(answer));
}

std::string DesktopPickers::PickedImageData() const { return ReadFile(image_).value_or(""); }

void DesktopPickers::Ask(std::vector<std::string> arguments,
                         std::function<std::string(const std::string&)> read, Answer answer) {
  arguments.insert(arguments.begin(), "zenity");
  const auto window = std::make_shared<Window>();
  std::thread([window, arguments = std::move(arguments)] {
    window->result = RunProgram(arguments);
    window->closed = true;
  }).detach();
  questions_.push_back({window, std::move(read), std::move(answer)});
}

void DesktopPickers::Update() {
  while (true) {
    const auto closed =
        std::ranges::find_if(questions_, [](const Question& q) { return q.window->closed.load(); });
    if (closed == questions_.end()) return;
    const Question question = std::move(*closed);
    questions_.erase(closed);
    std::string printed = question.window->result.output;
    if (printed.ends_with('\n')) printed.pop_back();
    const std::string chosen = question.window->result.accepted ? question.read(printed) : "";
    if (!chosen.empty() && question.answer.yes) question.answer.yes(chosen);
    if (chosen.empty() && question.answer.no) question.answer.no();
  }
}

}  // namespace engine
