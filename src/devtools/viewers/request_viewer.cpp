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

// A record with a line for each value; anything else as it is.
std::string Readable(const std::string& body) {
  const auto record = nlohmann::ordered_json::parse(body, nullptr, false);
  return record.is_structured() ? record.dump(2, ' ', false, nlohmann::json::error_handler_t::replace) : body;
}

std::string Outcome(const Entry& entry) {
  if (!entry.isOver) return "waits for its answer";
  return entry.code != 0 ? fmt::format("answer {}", entry.code) : "no answer";
}

// The last requests of the game, the newest first: what was sent, and what came of it. Others can be sent by
// themselves.
class RequestViewer : public TextViewer {
 public:
  using TextViewer::TextViewer;

  void OnUpdate() override {
    const auto& all = RequestKeeper::entries();
    if (m_LastBefore && !all.empty() && all.front() != *m_LastBefore) {
      m_LastBefore.reset();
      ListWith(all.front());
    }
    if (m_Shown != nullptr && m_Shown->isOver && !m_IsOver) ListWith(m_Shown);
  }

 protected:
  void SetUp() override {
    m_SettingsTitle->SetText("Send");
    m_Settings->AddButton("Read the list again", [this] { List(); });
    for (const SingleRequest& request : SingleRequests(m_Map, m_Game.work))
      m_Settings->AddButton(request.name, [this, request] { Send(request); });
    TextViewer::SetUp();
  }
  std::vector<std::string> Names() override {
    m_Entries.assign(RequestKeeper::entries().begin(), RequestKeeper::entries().end());
    std::vector<std::string> names;
    for (const auto& entry : m_Entries) {
      const std::size_t host = entry->url.find("//") + 2;
      names.push_back(fmt::format("{} {} {:.0f} ms {}", entry->code, NameOf(entry->method),
                                  entry->seconds * 1000, entry->url.substr(entry->url.find('/', host))));
    }
    return names;
  }
  void Show(int index) override {
    m_Shown = m_Entries[index];
    Describe();
  }

 private:
  // The request is shown as soon as it goes out.
  void Send(const SingleRequest& request) {
    if (m_Game.work.playerWork() == nullptr) return m_Words->SetText("There is no player yet.");
    if (request.hasWhatItTakes != nullptr && !request.hasWhatItTakes())
      return m_Words->SetText("The player lacks what it takes. There are gifts in the menu of F1.");
    m_Shown = nullptr;
    m_Words->SetText(
        fmt::format("{}\nis about to be sent, unless the answer lies in the cache", request.name));
    const auto& all = RequestKeeper::entries();
    m_LastBefore = all.empty() ? nullptr : all.front();
    request.send();
  }
  // The names in the list tell what came of each, too.
  void ListWith(std::shared_ptr<const Entry> shown) {
    List();
    const auto place = std::ranges::find(m_Entries, shown);
    if (place != m_Entries.end()) return m_Selector->Choose(static_cast<int>(place - m_Entries.begin()));
    m_Shown = std::move(shown);
    Describe();
  }
  // The answer first: it is what most people look for.
  void Describe() {
    m_IsOver = m_Shown->isOver;
    m_Words->SetText(fmt::format("{} {}\n{}\n\nto {} {}\n{}", Outcome(*m_Shown), m_Shown->error,
                                 Readable(m_Shown->received), NameOf(m_Shown->method), m_Shown->url,
                                 Readable(m_Shown->sent)));
  }

  std::vector<std::shared_ptr<const Entry>> m_Entries;
  std::shared_ptr<const Entry> m_Shown;
  bool m_IsOver = false;  // when it was described
  // While one is about to be sent: the newest before it.
  std::optional<std::shared_ptr<const Entry>> m_LastBefore;
};

}  // namespace

void AddRequestViewer(state::Game& game, const field::Map& map) {
  AddViewer<RequestViewer>(game, map, "RequestViewer", false, FillWithWords);
}

}  // namespace devtools
