#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/event.h"
#include "framework/http/client.h"
#include "framework/objects/singleton.h"

namespace network {

// A change that the player has asked for, with everything needed to send it again after a restart.
struct KeptChange {
  std::string id;      // identifies the request to the server; also names a new thing
  std::string thing;   // what the request changes, such as "note 7"
  std::string path;    // without the service's address, which may change with a release
  std::string signIn;  // identifies the player's sign-in on this device: see save::Account
  std::int32_t method = 0;
  std::string body, toSign;
  std::string place, time;                // position of the player, as in the request's headers
  std::string asked;                      // when the player asked for the change, in Unix milliseconds
  std::string done, refused, subject;     // texts of the notice about the change: see Wait
  std::string field, fileName, mimeType;  // properties of the picture to upload
  std::string placeName;                  // place of a new note
  std::string draft;            // file of the draft that this change replaces, beside the changes' folder
  std::string refusal;          // the server's message for the player, if it refused the change
  bool countsByItself = false;  // false: only the latest change of a thing counts
  bool isRefused = false;

  // -- In memory only
  static constexpr std::size_t kUnstored = 4;
  std::string picture;  // bytes of the picture
  std::filesystem::path file;
  bool isWritten = true;       // the file is up to date
  std::weak_ptr<void> sender;  // the running exchange; none after a restart, until Resume

  framework::Method verb() const { return static_cast<framework::Method>(method); }
  // Whether this change replaces an earlier one of the same thing. The player is then no longer notified
  // about the earlier one.
  bool Overtakes(const KeptChange& earlier) const {
    const bool replaces =
        verb() == framework::Method::Delete || (verb() == framework::Method::Put && path == earlier.path);
    return replaces && !countsByItself && thing == earlier.thing;
  }
  bool makesThing() const { return thing.ends_with(id); }
  bool isFreeDeed() const { return countsByItself && thing == path; }
  // A free action, such as a check-in, must be sent in order: the server rejects it after the same action of
  // a later day.
  bool WaitsFor(const KeptChange& earlier) const {
    const bool isInOrder = isFreeDeed() ? body == earlier.body : !countsByItself;
    return isInOrder && thing == earlier.thing && countsByItself == earlier.countsByItself;
  }
  // Whether the same request at `later` is a new change. That is so for a free action on another day, because
  // it counts once a day.
  bool IsWantedAgain(const std::string& later) const;
  // Returns when the player asked for the change. Earlier releases stored only the time of the position.
  const std::string& askedAt() const { return asked.empty() ? time : asked; }
};

// Keeps what the player has written, paid for or done on the disk until the server has answered it:
//
//   Keep ──▶ sent, again and again ──▶ answered ──▶ forgotten
//                                  └─▶ refused ──▶ kept until the player has read what was refused, and why
//
// Changes of the same thing are sent one after the other, so that the last one wins. Purchases and other
// actions all count, and are sent without waiting; only a free action waits for the same action of an earlier
// day. One object of the first scene owns it.
class Outbox : public framework::SingletonBehaviour<Outbox> {
 public:
  using ChangeRef = std::shared_ptr<KeptChange>;

  // Raised when a change was added or answered, so that screens can redraw what the player has written.
  engine::Event<> onChange;

  // -- Changes that the server hasn't answered
  // Returns the body of the player's latest change of a thing.
  std::optional<std::string> LastWord(const std::string& thing) const;
  // Whether any change of the thing is unanswered. With `method`, only changes sent by that HTTP method
  // count.
  bool IsOpen(const std::string& thing, std::optional<framework::Method> method = {}) const;
  // Calls back as soon as no change of the thing is unanswered, maybe immediately.
  void WhenSettled(const std::string& thing, std::function<void()> then);
  ChangeRef Find(const std::string& id) const;  // null once the change was answered
  std::vector<ChangeRef> All() const;
  // Returns the changes of any player, including one who has moved to another device.
  const std::vector<ChangeRef>& AllOf(const std::string& playerId) const { return Of(playerId); }

  // Whether all changes are on the disk.
  bool isWritten() const;

  // -- Changes that the server has refused, for the player to read
  ChangeRef FirstRefused() const;
  void Forget(const ChangeRef& change);

  // -- Steps of a change, called by Exchange
  ChangeRef Keep(KeptChange change);
  bool IsItsTurn(const KeptChange& change) const;
  bool IsLastWord(const KeptChange& change) const;
  void Refuse(const ChangeRef& change, const std::string& reason);
  // Sends the changes that an earlier run of the game has left, and notifies the player of their outcome.
  void Resume();

  void OnUpdate() override;  // writes what didn't fit on the disk before
  void OnQuit() override;

 private:
  using Changes = std::vector<ChangeRef>;

  Changes& Mine() const;
  Changes& Of(const std::string& playerId) const;
  static void Write(KeptChange& change);
  void WriteRest();
  void Await(const std::string& thing, std::function<void()> then);

  mutable std::map<std::string, Changes> players_;  // by player id, in the order of the requests
  double nextWriting_ = 0;
  bool hasChanged_ = false;  // whether there was a change since the last frame
};

}  // namespace network
