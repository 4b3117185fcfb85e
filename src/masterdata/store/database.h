#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/ref.h"
#include "masterdata/store/table.h"
#include "masterdata/store/table_source.h"

namespace masterdata {

// The rows: see masterdata/tables.
struct AchievementUnlock;
struct Appeal;
struct BlockFixtures;
struct BlockJapanBoundary;
struct BlockPlace;
struct BlockPlaceData;
struct BlockPoi;
struct BlockProps;
struct Common;
struct CreditDataJp;
struct CriterionBox;
struct EfficacyDefine;
struct EfficacyGroup;
struct EventBanner;
struct FieldEfficacyData;
struct HarvestEarning;
struct HelpArticle;
struct HelpField;
struct ItemData;
struct ItemType;
struct Message;
struct MonsterData;
struct OpItemShopGroupList;
struct OpItemShopList;
struct OpWalkStoneShopList;
struct PlayerRank;
struct Skin;
struct Sound;
struct SoundNonResident;
struct SpotFixtures;
struct StampRallies;
struct Term;
struct TextColorDefine;
struct TextData;

// What the store needs from the layers above.
struct DatabaseSources {
  TableSource& server;
  TableSource& local;
  std::function<std::int32_t()> unixTime;  // the server's clock, whole seconds
};

// The game's read-only master data: one table per master table, and the look-ups by which everything else
// reads them. The boot downloader fills it, waits until it is ready, and empties it on teardown.
//
//   LoadLocal ── local tables in ──▶ readyLocal ── LoadMasterData ──▶ loading ── all tables in ──▶ ready
//                                                                    │  ▲
//                                                     a table failed ▼  │ Retry
//                                                                  failures
//
// A file that can't be read is dropped from the cache and fetched once more before its table counts as
// failed. Look-ups in a table that has not arrived find nothing.
class Database : public engine::Tracked {
 public:
  explicit Database(DatabaseSources sources);
  ~Database() override;

  void LoadLocal();  // the tables that ship with the game
  // Requests all live tables; `requestCount` tells their number as soon as it returns.
  void LoadMasterData();
  // Requests the failed tables again.
  void Retry();
  void Unload();  // what is still on its way is dropped

  bool ready() const { return ready_; }
  bool readyLocal() const { return readyLocal_; }
  int loadedCount() const { return loadedCount_; }
  int requestCount() const { return requestCount_; }
  const std::vector<LoadFailure>& failures() const { return failures_; }

  // The store behaves as on this system: servers and tables key on it.
  static const char* GetOsType() { return "android"; }

  struct DebugSetting {
    static inline bool useLocalMasterData = false;  // live tables from the game's folder, without a server
  };

  // -- Whole tables, to walk in file order
  const Table<std::string, Sound>& soundDictionary() const;
  const Table<std::string, TextColorDefine>& textColorDefineDictionary() const;
  const Table<std::int32_t, BlockJapanBoundary>& blockJapanBoundaryDictionary() const;
  const Table<std::int32_t, CreditDataJp>& creditDataJpDictionary() const;
  const Table<std::int32_t, ItemData>& itemDataDictionary() const;
  const Table<std::int32_t, OpItemShopList>& opItemShopListDictionary() const;
  const Table<std::int32_t, OpWalkStoneShopList>& opWalkStoneShopListDictionary() const;
  const Table<std::int32_t, PlayerRank>& playerRankDictionary() const;  // by rank
  const Table<std::int32_t, Skin>& skinDictionary() const;
  const Table<std::int32_t, StampRallies>& stampRalliesDictionary() const;
  const Table<std::int32_t, MonsterData>& monsterDataDictionary() const;
  const Table<std::int32_t, EventBanner>& eventBannerDictionary() const;
  const Table<std::int32_t, FieldEfficacyData>& fieldEfficacyDataDictionary() const;
  const Table<std::string, SoundNonResident>& soundNonResidentIdDictionary() const;  // by soundId
  const Table<std::string, Common>& commonConstantDictionary() const;                // by constantName

  // -- One row, or none
  RowRef<Sound> GetSound(std::string_view id) const;
  RowRef<SpotFixtures> GetSpotFixtures(int id) const;
  RowRef<BlockFixtures> GetBlockFixtures(int id) const;
  RowRef<BlockPlace> GetBlockPlace(int id) const;
  RowRef<BlockPlaceData> GetBlockPlaceData(int id) const;
  RowRef<BlockPoi> GetBlockPoi(int poiId) const;
  RowRef<BlockProps> GetBlockProps(int id) const;
  RowRef<CreditDataJp> GetCreditDataJp(int id) const;
  RowRef<CriterionBox> GetCriterionBox(int id) const;
  RowRef<EfficacyDefine> GetEfficacyDefine(int id) const;
  RowRef<EfficacyGroup> GetEfficacyGroup(int id) const;
  RowRef<FieldEfficacyData> GetFieldEfficacyData(int id) const;
  RowRef<ItemData> GetItemData(int id) const;
  RowRef<ItemType> GetItemType(int id) const;
  RowRef<TextData> GetTextData(int id) const;
  RowRef<Message> GetMessage(int id) const;
  RowRef<OpItemShopGroupList> GetOpItemShopGroupList(int id) const;
  RowRef<OpItemShopList> GetOpItemShopList(int id) const;
  RowRef<OpItemShopList> GetOpItemShopList(std::string_view productId) const;
  RowRef<OpWalkStoneShopList> GetOpWalkStoneShopList(int id) const;
  RowRef<PlayerRank> GetPlayerRank(int rank) const;
  // The rank that an experience has reached.
  RowRef<PlayerRank> CalculatePlayerRank(std::int64_t rankExp) const;
  RowRef<Skin> GetSkin(int id) const;
  RowRef<HelpArticle> GetHelpArticle(int placement) const;
  // The period that a moment falls into, Unix seconds.
  RowRef<HarvestEarning> GetHarvestEarning(int time) const;
  // The first banner of a screen whose time has come.
  RowRef<EventBanner> GetEventBanner(std::string_view placement) const;
  // Client text id of a block attribute's label; empty when it has none.
  std::string GetDebugBlockAttributeName(int id) const;

  // -- Several rows, in file order
  // The messages of a MessageEventType for a player of this rank, now.
  std::vector<RowRef<Message>> GetMessage(int type, int rank) const;
  std::vector<RowRef<OpWalkStoneShopList>> GetOpWalkStoneShopListByPlacement(
      std::string_view placement) const;
  std::vector<RowRef<Term>> GetTerm(int type) const;
  std::vector<RowRef<HelpField>> GetHelpFields() const;
  std::vector<RowRef<Appeal>> GetAppealData() const;
  // By AchievementUnlockCategory, of which only the first six have rows.
  const std::vector<RowRef<AchievementUnlock>>& GetAchievementUnlockData(int category) const;

 private:
  // One table on its way: its file, and what takes it in.
  struct Request {
    TableSource* source;
    std::string file;
    void (Database::*accept)(std::string_view bytes);
  };

  template <class Row>
  const TableOf<Row>& All() const;

  template <class Rows>
  std::vector<Request> LocalRequests();
  std::vector<Request> ServerRequests();
  // Sends them all; the flag is set when the last table is in.
  void Load(const std::vector<Request>& requests, bool Database::* done);
  void Send(const Request& request, bool secondTry = false);
  void OnBytes(const Request& request, std::string_view bytes, bool secondTry);
  void OnFailure(const Request& request, int code, std::string reason);

  template <class Row>
  void AcceptMessage(std::string_view bytes);
  template <class Row>
  void AcceptLocal(std::string_view bytes);
  DatabaseSources sources_;
  struct Tables;  // heavy to compile: only the store itself knows it
  std::unique_ptr<Tables> tables_;

  std::vector<Request> failed_;
  std::vector<LoadFailure> failures_;
  int loadedCount_ = 0, requestCount_ = 0;
  bool ready_ = false, readyLocal_ = false;
  bool Database::* loading_ = nullptr;  // the flag of the load that runs
  std::shared_ptr<void> session_;       // ends with Unload, and the answers with it
};

}  // namespace masterdata
