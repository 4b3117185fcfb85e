#pragma once

#include <array>
#include <functional>
#include <tuple>

#include "framework/objects/singleton.h"
#include "masterdata/store/table.h"
#include "masterdata/store/table_source.h"
#include "masterdata/tables/live_tables.h"

namespace App::Data {

// What the store needs from the layers above.
struct DatabaseSources {
  TableSource& server;
  TableSource& local;
  std::function<std::int32_t()> unixTime;  // the server's clock, whole seconds
};

// The game's read-only master data: one table per master table, and the look-ups by which everything else
// reads them. The boot downloader creates it, waits until it is ready, and destroys it on teardown.
//
//   created ── local tables in ──▶ readyLocal ── LoadMasterData ──▶ loading ── all tables in ──▶ ready
//                                                                    │  ▲
//                                                     a table failed ▼  │ Retry
//                                                                  failures
//
// A file that can't be read is dropped from the cache and fetched once more before its table counts as
// failed. Look-ups in a table that has not arrived find nothing.
class Database : public Fwk::Core::SingletonBehaviour<Database> {
 public:
  explicit Database(DatabaseSources sources) : m_Sources(std::move(sources)) {}

  // Makes the store on an object that survives scene changes, unless there is one.
  static void Create(DatabaseSources sources);
  static void Destroy();

  // Requests all live tables; `requestCount` tells their number as soon as it returns.
  void LoadMasterData();
  // Requests the failed tables again.
  void Retry();
  void Unload();

  bool ready() const { return m_Ready; }
  bool readyLocal() const { return m_ReadyLocal; }
  int loadedCount() const { return m_LoadedCount; }
  int requestCount() const { return m_RequestCount; }
  const std::vector<LoadFailure>& failures() const { return m_Failures; }

  // The store behaves as on this system: servers and tables key on it.
  static const char* GetOsType() { return "android"; }

  struct DebugSetting {
    static inline bool useLocalMasterData = false;  // live tables from the game's folder, without a server
  };

  // -- Whole tables, to walk in file order
  const auto& soundDictionary() const { return All<Sound>(); }
  const auto& textColorDefineDictionary() const { return All<TextColorDefine>(); }
  const auto& blockJapanBoundaryDictionary() const { return All<BlockJapanBoundary>(); }
  const auto& creditDataJpDictionary() const { return All<CreditDataJp>(); }
  const auto& itemDataDictionary() const { return All<ItemData>(); }
  const auto& opWalkStoneShopListDictionary() const { return All<OpWalkStoneShopList>(); }
  const auto& playerRankDictionary() const { return All<PlayerRank>(); }  // by rank
  const auto& skinDictionary() const { return All<Skin>(); }
  const auto& stampRalliesDictionary() const { return All<StampRallies>(); }
  const auto& monsterDataDictionary() const { return All<MonsterData>(); }
  const auto& eventBannerDictionary() const { return All<EventBanner>(); }
  const auto& soundNonResidentIdDictionary() const { return m_SoundNonResidentIdDictionary; }  // by soundId
  const auto& commonConstantDictionary() const { return m_CommonConstantDictionary; }  // by constantName

  // -- One row, or none
  RowRef<Sound> GetSound(std::string_view id) const { return All<Sound>().Find(id); }
  RowRef<SpotFixtures> GetSpotFixtures(int id) const { return All<SpotFixtures>().Find(id); }
  RowRef<BlockFixtures> GetBlockFixtures(int id) const { return All<BlockFixtures>().Find(id); }
  RowRef<BlockPlace> GetBlockPlace(int id) const { return All<BlockPlace>().Find(id); }
  RowRef<BlockPlaceData> GetBlockPlaceData(int id) const { return All<BlockPlaceData>().Find(id); }
  RowRef<BlockPoi> GetBlockPoi(int poiId) const { return All<BlockPoi>().Find(poiId); }
  RowRef<BlockProps> GetBlockProps(int id) const { return All<BlockProps>().Find(id); }
  RowRef<CreditDataJp> GetCreditDataJp(int id) const { return All<CreditDataJp>().Find(id); }
  RowRef<CriterionBox> GetCriterionBox(int id) const { return All<CriterionBox>().Find(id); }
  RowRef<EfficacyDefine> GetEfficacyDefine(int id) const { return All<EfficacyDefine>().Find(id); }
  RowRef<EfficacyGroup> GetEfficacyGroup(int id) const { return All<EfficacyGroup>().Find(id); }
  RowRef<FieldEfficacyData> GetFieldEfficacyData(int id) const { return All<FieldEfficacyData>().Find(id); }
  RowRef<ItemData> GetItemData(int id) const { return All<ItemData>().Find(id); }
  RowRef<ItemType> GetItemType(int id) const { return All<ItemType>().Find(id); }
  RowRef<TextData> GetTextData(int id) const { return All<TextData>().Find(id); }
  RowRef<Message> GetMessage(int id) const { return All<Message>().Find(id); }
  RowRef<OpItemShopGroupList> GetOpItemShopGroupList(int id) const {
    return All<OpItemShopGroupList>().Find(id);
  }
  RowRef<OpItemShopList> GetOpItemShopList(int id) const { return All<OpItemShopList>().Find(id); }
  RowRef<OpItemShopList> GetOpItemShopList(std::string_view productId) const;
  RowRef<OpWalkStoneShopList> GetOpWalkStoneShopList(int id) const {
    return All<OpWalkStoneShopList>().Find(id);
  }
  RowRef<PlayerRank> GetPlayerRank(int rank) const { return All<PlayerRank>().Find(rank); }
  // The rank that an experience has reached.
  RowRef<PlayerRank> CalculatePlayerRank(std::int64_t rankExp) const;
  RowRef<Skin> GetSkin(int id) const { return All<Skin>().Find(id); }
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
  const std::vector<RowRef<AchievementUnlock>>& GetAchievementUnlockData(int category) const {
    return m_AchievementUnlockList.at(static_cast<std::size_t>(category));
  }

 protected:
  void OnCreateSingleton() override;
  void OnDestroySingleton() override { Unload(); }

 private:
  // One table on its way: its file, and what takes it in.
  struct Request {
    TableSource* source;
    std::string file;
    void (Database::*accept)(std::string_view bytes);
  };

  template <class Row>
  const TableOf<Row>& All() const {
    return std::get<TableOf<Row>>(m_Tables);
  }

  template <class Rows>
  std::vector<Request> LocalRequests();
  std::vector<Request> ServerRequests();
  // Sends them all; the flag is set when the last table is in.
  void Load(const std::vector<Request>& requests, bool Database::*flag);
  void Send(const Request& request, bool secondTry = false);
  void OnBytes(const Request& request, std::string_view bytes, bool secondTry);
  void OnFailure(const Request& request, int code, std::string reason);

  template <class Row>
  void AcceptMessage(std::string_view bytes);
  template <class Row>
  void AcceptLocal(std::string_view bytes);
  template <class Row>
  void Accept(std::vector<Row> rows);

  // What a table needs besides its rows by id; a rule broken here is a failure of the table.
  template <class Row>
  void Index(TableOf<Row>&) {}
  void Index(TableOf<BlockPoi>& table) { table = table.By(&BlockPoi::poiId); }
  void Index(TableOf<PlayerRank>& table) { table = table.By(&PlayerRank::rank); }
  void Index(TableOf<Common>& table) { m_CommonConstantDictionary = table.By(&Common::constantName); }
  void Index(TableOf<SoundNonResident>& table) {
    m_SoundNonResidentIdDictionary = table.By(&SoundNonResident::soundId);
  }
  void Index(TableOf<DebugBlockAttribute>& table) {
    m_DebugBlockAttributeIdNameDictionary = table.By(&DebugBlockAttribute::blockAttributeId);
  }
  void Index(TableOf<AchievementUnlock>& table);

  DatabaseSources m_Sources;
  boost::mp11::mp_rename<boost::mp11::mp_transform<TableOf, boost::mp11::mp_append<LocalRows, LiveRows>>,
                         std::tuple>
      m_Tables;
  Table<std::string, Common> m_CommonConstantDictionary;
  Table<std::string, SoundNonResident> m_SoundNonResidentIdDictionary;
  Table<std::int32_t, DebugBlockAttribute> m_DebugBlockAttributeIdNameDictionary;
  std::array<std::vector<RowRef<AchievementUnlock>>, kAchievementCategories> m_AchievementUnlockList;

  std::vector<Request> m_Failed;
  std::vector<LoadFailure> m_Failures;
  int m_LoadedCount = 0, m_RequestCount = 0;
  bool m_Ready = false, m_ReadyLocal = false;
  bool Database::*m_Loading = nullptr;  // the flag of the load that runs
};

}  // namespace App::Data
