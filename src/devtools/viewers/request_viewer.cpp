#include <fmt/format.h>

#include <algorithm>
#include <nlohmann/json.hpp>

#include "devtools/requests/request_keeper.h"
#include "devtools/viewers/single_requests.h"
#include "devtools/viewers/viewer.h"
#include "devtools/viewers/viewers.h"
#include "state/game/game.h"

namespace devtools {

namespace {

using Entry = RequestKeeper::Entry;

// Formats a JSON record with one line for each value. Other text stays as it is.
std::string Readable(const std::string& body) {
  const auto record = nlohmann::ordered_json::parse(body, nullptr, false);
  return record.is_structured() ? record.dump(2, ' ', false, nlohmann::json::error_handler_t::replace) : body;
}

std::string Outcome(const Entry& entry) {
  if (!entry.isOver) return "waits for its answer";
  return entry.code != 0 ? fmt::format("answer {}", entry.code) : "no answer";
}

// Shows the last requests of the game and their results, newest first. It can also send single requests.
class RequestViewer : public TextViewer {
 public:
  using TextViewer::TextViewer;

  void OnUpdate() override {
    const auto& all = RequestKeeper::entries();
    if (lastBefore_ && !all.empty() && all.front() != *lastBefore_) {
      lastBefore_.reset();
      ListWith(all.front());
    }
    if (shown_ != nullptr && shown_->isOver && !isOver_) ListWith(shown_);
  }

 protected:
  void SetUp() override {
    m_SettingsTitle->SetText("Send");
    m_Settings->AddButton("Read the list again", [this] { List(); });
    for (const SingleRequest& request : SingleRequests(map, game.work))
      m_Settings->AddButton(request.name, [this, request] { Send(request); });
    TextViewer::SetUp();
  }
  std::vector<std::string> Names() override {
    entries_.assign(RequestKeeper::entries().begin(), RequestKeeper::entries().end());
    std::vector<std::string> names;
    for (const auto& entry : entries_) {
      const std::size_t host = entry->url.find("//") + 2;
      names.push_back(fmt::format("{} {} {:.0f} ms {}", entry->code, NameOf(entry->method),
                                  entry->seconds * 1000, entry->url.substr(entry->url.find('/', host))));
    }
    return names;
  }
  void Show(int index) override {
    shown_ = entries_[index];
    Describe();
  }

 private:
  // Sends a request. The viewer shows it as soon as the list of requests contains it.
  void Send(const SingleRequest& request) {
    if (game.work.playerWork() == nullptr) return m_Words->SetText("There is no player yet.");
    if (request.hasWhatItTakes != nullptr && !request.hasWhatItTakes())
      return m_Words->SetText("The player lacks what it takes. There are gifts in the menu of F1.");
    shown_ = nullptr;
    m_Words->SetText(
        fmt::format("{}\nis about to be sent, unless the answer lies in the cache", request.name));
    const auto& all = RequestKeeper::entries();
    lastBefore_ = all.empty() ? nullptr : all.front();
    request.send();
  }
  // Updates the list, whose entries contain the results, and selects an entry.
  void ListWith(std::shared_ptr<const Entry> shown) {
    List();
    const auto place = std::ranges::find(entries_, shown);
    if (place != entries_.end()) return m_Selector->Choose(static_cast<int>(place - entries_.begin()));
    shown_ = std::move(shown);
    Describe();
  }
  // Shows the answer first, because it is what most people look for.
  void Describe() {
    isOver_ = shown_->isOver;
    m_Words->SetText(fmt::format("{} {}\n{}\n\nto {} {}\n{}", Outcome(*shown_), shown_->error,
                                 Readable(shown_->received), NameOf(shown_->method), shown_->url,
                                 Readable(shown_->sent)));
  }

  std::vector<std::shared_ptr<const Entry>> entries_;
  std::shared_ptr<const Entry> shown_;
  bool isOver_ = false;  // whether the request had finished when it was last displayed
  // The newest request before `Send`. A newer one must be the request that was sent.
  std::optional<std::shared_ptr<const Entry>> lastBefore_;
};

}  // namespace

void AddRequestViewer(state::Game& game, const field::Map& map) {
  AddViewer<RequestViewer>(game, map, "RequestViewer", false, FillWithWords);
}

}  // namespace devtools
