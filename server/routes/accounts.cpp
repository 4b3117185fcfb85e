#include <fmt/format.h>

#include "engine/random/random.h"
#include "framework/text/sha256.h"
#include "server/painting.h"
#include "server/post.h"
#include "server/reserved.h"
#include "server/routes/routes.h"
#include "server/sign_ins.h"

namespace server {

namespace {

// Returns an id, a secret or a signature of the body.
std::string Text(const json& body, const char* name) {
  const auto found = body.find(name);
  if (found == body.end() || !found->is_string()) return "";
  const auto& text = found->get_ref<const std::string&>();
  if (text.size() > kLongestId) throw Refusal{400, NetworkError::BAD_REQUEST, {}};
  return text;
}

struct Account {
  std::string provider, id;
};

// Returns the account named in the body, after checking that its secret has signed the nonce.
Account ProvenAccount(Call& call, const char* idName) {
  const Account account{Text(call.body, "accountProviderId"), Text(call.body, idName)};
  auto row = call.store.Query("SELECT secret FROM accounts WHERE provider = ? AND account = ?",
                              account.provider, account.id);
  if (!row.Next() ||
      Text(call.body, "signature") !=
          framework::Sha256(account.provider + account.id + row.Text(0) + Text(call.body, "nonce"))) {
    throw Refusal{
        401, NetworkError::UNAUTHORIZED, {"ログインできませんでした。", "You could not be logged in."}};
  }
  return account;
}

// Registers an account. The sign-in service isn't available here to check its token, so anybody who knows the
// account's long hashed id gets a new secret for it.
Reply Register(Call& call) {
  const std::string provider = Text(call.body, "accountProviderId"),
                    account = Text(call.body, "hashedAccountId");
  if (provider.empty() || account.empty()) throw Refusal{400, NetworkError::BAD_REQUEST, {}};
  const std::string secret = engine::RandomHex(32);
  call.store.Run(
      "INSERT INTO accounts(provider, account, number, secret) "
      "VALUES(?1, ?2, (SELECT COUNT(*) + 1 FROM accounts), ?3) "
      "ON CONFLICT(provider, account) DO UPDATE SET secret = excluded.secret",
      provider, account, secret);
  auto number =
      call.store.Query("SELECT number FROM accounts WHERE provider = ? AND account = ?", provider, account);
  number.Next();
  // If the player signs in with this account for the first time, it takes over the player of the guest
  // account.
  if (!call.playerId.empty() && Text(call.body, "playerId") == call.playerId) {
    call.store.Run("UPDATE players SET provider = ?, account = ? WHERE id = ?", provider, account,
                   call.playerId);
  }
  return json{{"id", number.Number(0)},
              {"hashedAccountId", account},
              {"accountProviderId", provider},
              {"secretKey", secret}};
}

Reply ListPlayers(Call& call) {
  const Account account = ProvenAccount(call, "hashedAccountId");
  json players = json::array();
  auto row = call.store.Query("SELECT id, secret, created FROM players WHERE provider = ? AND account = ?",
                              account.provider, account.id);
  while (row.Next()) {
    players.push_back({{"id", row.Text(0)},
                       {"secretKey", row.Text(1)},
                       {"description", ""},
                       {"createAtMsec", row.Number(2) * 1000}});
  }
  return json{{"players", players}};
}

// Starts a session. If the client repeats a login, the first one may arrive later than the second. Both name
// the same previous session and get the same new one; otherwise the late login would end the session of the
// other.
Reply Login(Call& call) {
  const Account account = ProvenAccount(call, "hashedAccountId");
  std::string session, next;
  {
    auto row =
        call.store.Query("SELECT session, secret FROM players WHERE id = ? AND provider = ? AND account = ?",
                         call.playerId, account.provider, account.id);
    if (!row.Next())
      throw Refusal{
          404, NetworkError::NOT_FOUND_PLAYER, {"プレイヤーが見つかりません。", "There is no such player."}};
    session = row.Text(0);
    next = framework::Sha256(call.session + row.Text(1));
  }
  if (call.body.value("refreshUuid", false) || session.empty()) {
    session = next;
    call.store.Run("UPDATE players SET session = ? WHERE id = ?", session, call.playerId);
  }
  GreetOnNewDay(call);
  ExchangeStuckPresents(call);
  PaintWalked(call);
  Painting(call, Painting::kNothing).CompleteRegions();
  return json{{"player", {{"id", call.playerId}, {"uuid", session}}},
              {"blockBonuses", json::array()},
              {"badge", BadgeRecord(call)}};
}

// Takes the account from its current player, because an account can have only one. The request must name that
// player, who stays in the world, but isn't played any more until a transfer code brings him back.
void MakeWay(Call& call, const Account& account, const std::string& next = "") {
  std::string player;
  {
    auto row = call.store.Query("SELECT id FROM players WHERE provider = ? AND account = ?", account.provider,
                                account.id);
    if (!row.Next()) return;
    player = row.Text(0);
  }
  if (player == next) return;
  if (Text(call.body, "givenUpPlayerId") != player)
    throw Refusal{400,
                  NetworkError::BAD_REQUEST_PLAYER_ALREADY_EXISTS_FOR_ACCOUNT_ID,
                  {"このアカウントにはすでにプレイヤーがいます。", "This account has a player already."}};
  call.store.Run("UPDATE players SET provider = '', account = '', session = '' WHERE id = ?", player);
}

// Gives the account the player to whom the take-over code belongs. The player gets a new secret, so that the
// old device is logged out.
std::string TakeOver(Call& call, const Account& account, const std::string& code, const std::string& secret) {
  auto row = call.store.Query("SELECT player, record FROM things WHERE kind = ? AND id = ?",
                              kinds::kRecovery.name, code);
  if (!row.Next() || json::parse(row.Text(1)).at("validUntilMsec").get<int64_t>() < call.now * 1000) {
    throw Refusal{
        400,
        NetworkError::BAD_REQUEST_INVALID_OR_EXPIRED_RECOVERY_CODE,
        {"引き継ぎコードが正しくないか、期限が切れています。", "The transfer code is wrong or has expired."}};
  }
  const std::string player = call.playerId = row.Text(0);
  MakeWay(call, account, player);
  EndSignIn(call);
  call.store.Run("UPDATE players SET provider = ?, account = ?, secret = ? WHERE id = ?", account.provider,
                 account.id, secret, player);
  call.store.Run("DELETE FROM things WHERE player = ? AND kind = ?", player, kinds::kRecovery.name);
  return player;
}

Reply CreatePlayer(Call& call) {
  const Account account = ProvenAccount(call, "accountId");
  const std::string code = Text(call.body, "recoveryCode"), session = engine::RandomGuid();
  std::string secret = Text(call.body, "secretKey");
  if (code.empty()) {
    MakeWay(call, account);
    const std::string name = NameOf(call.body);
    if (secret.empty()) throw Refusal{400, NetworkError::BAD_REQUEST, {}};
    call.playerId = engine::RandomGuid();
    Player player;
    player.name = name;
    player.skin = call.body["skinId"].is_number() ? call.body["skinId"].get<int>() : 0;
    for (const auto& skin : call.tables.skins) {
      if (player.skin == 0 && skin.initialSkin) player.skin = skin.id;
    }
    player.points = call.tables.RankAt(0).maxQmp;
    player.points_at = call.now;
    player.greeted_on = DayOf(call.now);
    player.counters[Counter::LoginCount] = 1;
    call.store.Run("INSERT INTO players VALUES(?, ?, ?, ?, ?, ?, ?)", call.playerId, account.provider,
                   account.id, secret, session, call.now, json(player).dump());
    Welcome(call);
  } else {
    secret = engine::RandomHex(16);
    call.playerId = TakeOver(call, account, code, secret);
    call.store.Run("UPDATE players SET session = ? WHERE id = ?", session, call.playerId);
  }
  json record = PlayerRecord(call);
  record["uuid"] = session;
  return json{{"user", {{"id", call.playerId}}},
              {"player", record},
              {"fieldEfficacies", EfficacyRecords(call)},
              {"secretKey", secret},
              {"badge", BadgeRecord(call)}};
}

json KeepRecoveryCode(Call& call, const std::string& code) {
  constexpr int64_t kValid = 365 * kDay;
  const json record{{"code", code}, {"validUntilMsec", (call.LatestTime() + kValid) * 1000}};
  call.store.Run("DELETE FROM things WHERE player = ? AND kind = ?", call.playerId, kinds::kRecovery.name);
  // The take-over also requires the player's name.
  call.Put(kinds::kRecovery, framework::Sha256(call.player().name + code), record);
  return record;
}

Reply NewRecoveryCode(Call& call) { return KeepRecoveryCode(call, engine::RandomHex(6)); }

// Returns the current code, which the player may have written down, and extends its validity.
Reply RecoveryCode(Call& call) {
  const std::vector<json> codes = call.All(kinds::kRecovery);
  return codes.empty() ? NewRecoveryCode(call) : KeepRecoveryCode(call, codes[0].at("code"));
}

}  // namespace

void RenameRecoveryCode(Call& call) {
  for (const json& record : call.All(kinds::kRecovery)) KeepRecoveryCode(call, record.at("code"));
}

const std::vector<Route> kAccountRoutes = {
    {"POST", "/users/registerAccount", Register, Route::Open},
    {"POST", "/users/getPlayers", ListPlayers, Route::Open},
    {"POST", "/login", Login, Route::Open},
    {"POST", "/my/players", CreatePlayer, Route::Open},
    {"GET", "/my/player/recoveryCode", RecoveryCode},
    {"POST", "/my/player/recoveryCode", NewRecoveryCode},
};

}  // namespace server
