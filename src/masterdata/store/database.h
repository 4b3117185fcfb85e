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

// The row types, defined in masterdata/tables.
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

// The game's read-only master data: the master tables, and the look-up functions that all other code uses.
// The boot downloader fills it, waits until it is ready, and empties it on teardown.
//
//   LoadLocal ── tables loaded ────▶ readyLocal ── LoadMasterData ──▶ loading ── all loaded ──▶ ready
//                                                                    │  ▲
//                                                     a table failed ▼  │ Retry
//                                                                  failures
//
// A file that can't be read is removed from the cache and downloaded once more before its table counts as
// failed. Look-ups in a table that hasn't arrived find nothing.
class Database : public engine::Tracked {
 public:
  explicit Database(DatabaseSources sources);
  ~Database() override;

  void LoadLocal();  // loads the tables that ship with the game
  // Requests all tables that the game downloads. Afterwards, `requestCount` returns their number.
  void LoadMasterData();
  // Requests the failed tables again.
  void Retry();
  void Unload();  // also drops tables that are still loading

  bool ready() const { return ready_; }
  bool readyLocal() const { return readyLocal_; }
  int loadedCount() const { return loadedCount_; }
  int requestCount() const { return requestCount_; }
  const std::vector<LoadFailure>& failures() const { return failures_; }

  // The game counts as an Android client on every device.
  static const char* GetOsType() { return "android"; }

  struct DebugSetting {
    static inline bool useLocalMasterData = false;  // reads the tables from the game's folder, not the server
  };

  // -- Whole tables, in file order
  const Table<std::string, Sound>& soundDictionary() const;
  const Table<std::string, TextColorDefine>& textColorDefineDictionary() const;
  const Table<std::int32_t, BlockJapanBoundary>& blockJapanBoundaryDictionary() const;
  const Table<std::int32_t, CreditDataJp>& creditDataJpDictionary() const;
  const Table<std::int32_t, ItemData>& itemDataDictionary() const;
  const Table<std::int32_t, OpItemShopList>& opItemShopListDictionary() const;
  const Table<std::int32_t, OpWalkStoneShopList>& opWalkStoneShopListDictionary() const;
  const Table<std::int32_t, PlayerRank>& playerRankDictionary() const;  // found by rank
  const Table<std::int32_t, Skin>& skinDictionary() const;
  const Table<std::int32_t, StampRallies>& stampRalliesDictionary() const;
  const Table<std::int32_t, MonsterData>& monsterDataDictionary() const;
  const Table<std::int32_t, EventBanner>& eventBannerDictionary() const;
  const Table<std::int32_t, FieldEfficacyData>& fieldEfficacyDataDictionary() const;
  const Table<std::string, SoundNonResident>& soundNonResidentIdDictionary() const;  // found by soundId
  const Table<std::string, Common>& commonConstantDictionary() const;                // found by constantName

  // -- Single rows; null if there is no such row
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
  // Returns the rank of a player with this experience.
  RowRef<PlayerRank> CalculatePlayerRank(std::int64_t rankExp) const;
  RowRef<Skin> GetSkin(int id) const;
  RowRef<HelpArticle> GetHelpArticle(int placement) const;
  // Returns the period that contains a time in Unix seconds.
  RowRef<HarvestEarning> GetHarvestEarning(int time) const;
  // Returns the first banner of a screen that is valid now.
  RowRef<EventBanner> GetEventBanner(std::string_view placement) const;
  // Returns the client text id of a block attribute's label, or an empty text if it has none.
  std::string GetDebugBlockAttributeName(int id) const;

  // -- Several rows, in file order
  // Returns the messages of a MessageEventType that are valid now for a player of this rank.
  std::vector<RowRef<Message>> GetMessage(int type, int rank) const;
  std::vector<RowRef<OpWalkStoneShopList>> GetOpWalkStoneShopListByPlacement(
      std::string_view placement) const;
  std::vector<RowRef<Term>> GetTerm(int type) const;
  std::vector<RowRef<HelpField>> GetHelpFields() const;
  std::vector<RowRef<Appeal>> GetAppealData() const;
  // Returns the rows of an AchievementUnlockCategory. Only the first six categories have any.
  const std::vector<RowRef<AchievementUnlock>>& GetAchievementUnlockData(int category) const;

 private:
  // A table to load: its file, and the function that takes over the file's contents.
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
  // Sends all requests. The flag `done` is set when the last table has arrived.
  void Load(const std::vector<Request>& requests, bool Database::* done);
  void Send(const Request& request, bool secondTry = false);
  void OnBytes(const Request& request, std::string_view bytes, bool secondTry);
  void OnFailure(const Request& request, int code, std::string reason);

  template <class Row>
  void AcceptMessage(std::string_view bytes);
  template <class Row>
  void AcceptLocal(std::string_view bytes);
  DatabaseSources sources_;
  struct Tables;  // slow to compile, so only the store's own files know it
  std::unique_ptr<Tables> tables_;

  std::vector<Request> failed_;
  std::vector<LoadFailure> failures_;
  int loadedCount_ = 0, requestCount_ = 0;
  bool ready_ = false, readyLocal_ = false;
  bool Database::* loading_ = nullptr;  // the flag to set when the running load is complete
  std::shared_ptr<void> session_;       // renewed by Unload, so that late answers are dropped
};

}  // namespace masterdata
