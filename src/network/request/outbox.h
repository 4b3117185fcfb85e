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

// A change that the player has asked for, with all it takes to send it again after a restart.
struct KeptChange {
  std::string id;      // by which the server knows it again, and which names what is made
  std::string thing;   // what it changes: "note 7"
  std::string path;    // behind the address of the service, which another release may change
  std::string signIn;  // since when the player was on this device: see save::Account
  std::int32_t method = 0;
  std::string body, toSign;
  std::string place, time;                // where the player was: the location's headers
  std::string asked;                      // when the player asked for it, in Unix milliseconds
  std::string done, refused, subject;     // of its notice
  std::string field, fileName, mimeType;  // of the picture
  std::string placeName;                  // of a new note
  std::string draft;                      // the file that this change replaces, beside the changes' folder
  std::string refusal;                    // what the server has said to the player, if it has refused it
  bool countsByItself = false;            // else the last one of a thing stands
  bool isRefused = false;

  // -- In memory only
  std::string picture;  // its bytes
  std::filesystem::path file;
  bool isWritten = true;       // as it is now
  std::weak_ptr<void> sender;  // none after a restart, until it is sent again

  framework::Method verb() const { return static_cast<framework::Method>(method); }
  // Whether this is a later word about the same thing: then the player is told of the earlier one no more.
  bool Overtakes(const KeptChange& earlier) const {
    return verb() == framework::Method::Put && !countsByItself && thing == earlier.thing &&
           path == earlier.path;
  }
  bool makesThing() const { return thing.ends_with(id); }
  bool isFreeDeed() const { return countsByItself && thing == path; }
  // The server takes no free deed of a day after the same of a later one.
  bool WaitsFor(const KeptChange& earlier) const {
    const bool isInOrder = isFreeDeed() ? body == earlier.body : !countsByItself;
    return isInOrder && thing == earlier.thing && countsByItself == earlier.countsByItself;
  }
  // A free deed of each day counts: asked for again at `later`, on another day, it is a new change.
  bool IsWantedAgain(const std::string& later) const;
  // An earlier release kept only when the player was there.
  const std::string& askedAt() const { return asked.empty() ? time : asked; }
};

// What the player has written, paid for or done, on the disk until the server has answered it:
//
//   Keep ──▶ sent, again and again ──▶ answered ──▶ forgotten
//                                  └─▶ refused ──▶ kept until the player has read what was refused, and why
//
// Words about the same thing are sent one after the other, so that the last one stands in the end. Purchases
// and the like count each by itself, and wait for nothing; what costs nothing, for the same of an earlier
// day. One object of the first scene owns this.
class Outbox : public framework::SingletonBehaviour<Outbox> {
 public:
  using ChangeRef = std::shared_ptr<KeptChange>;

  // Whoever shows what the player has written draws it anew: another word has come, or an answer.
  engine::Event<> onChange;

  // -- What the server hasn't answered
  // The body of the player's last word about the thing.
  std::optional<std::string> LastWord(const std::string& thing) const;
  // Whether anything is to happen to the thing, or that by this method.
  bool IsOpen(const std::string& thing, std::optional<framework::Method> method = {}) const;
  // Calls back as soon as nothing is to happen to the thing any more, maybe at once.
  void WhenSettled(const std::string& thing, std::function<void()> then);
  ChangeRef Find(const std::string& id) const;  // none once it has its outcome
  std::vector<ChangeRef> All() const;
  // Of a player who has moved to another device, too.
  const std::vector<ChangeRef>& AllOf(const std::string& playerId) const { return Of(playerId); }

  // Whether all of it is on the disk.
  bool isWritten() const;

  // -- What the server has refused, for the player to read
  ChangeRef FirstRefused() const;
  void Forget(const ChangeRef& change);

  // -- The way of a change: see Exchange
  ChangeRef Keep(KeptChange change);
  bool IsItsTurn(const KeptChange& change) const;
  bool IsLastWord(const KeptChange& change) const;
  void Refuse(const ChangeRef& change, const std::string& reason);
  // Sends what an earlier run of the game has left, and tells what becomes of it.
  void Resume();

  void OnUpdate() override;  // the disk may have been full
  void OnQuit() override;

 private:
  using Changes = std::vector<ChangeRef>;

  Changes& Mine() const;
  Changes& Of(const std::string& playerId) const;
  static void Write(KeptChange& change);
  void WriteRest();
  void Await(const std::string& thing, std::function<void()> then);

  mutable std::map<std::string, Changes> players_;  // by their ids, in the order of their asking
  double nextWriting_ = 0;
  bool hasChanged_ = false;  // since the last frame
};

}  // namespace network
