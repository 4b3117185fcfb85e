#pragma once

#include "app/platform/options.h"
#include "framework/objects/singleton.h"
#include "network/services/downloads.h"
#include "network/services/sign_in.h"

namespace App {

// Joins the layers: fills the hooks by which lower folders reach higher ones. Once, before anything else.
void ConnectLayers(const Options& options);

// Brings the player from the start of the program onto the map: meta file, master data, account, player,
// login.
class GameStart : public Fwk::Core::SingletonBehaviour<GameStart>, public AccountProvider::IHandler {
 public:
  void OnStart() override { Run(Start()); }

  std::string AccountId() const override;
  void OnSuccess(const AccountProvider::IProvider& provider) override;
  void OnError(const AccountProvider::IProvider&) override {}
  void OnCancel(const AccountProvider::IProvider&) override {}

 private:
  engine::Steps Start();
  engine::Steps ReadMeta();
  engine::Steps LoadMasterData();
  engine::Steps SignIn();
  engine::Steps FindPlayer();

  Network::Service::MasterDataSource m_Server;
  std::unique_ptr<Data::TableSource> m_Local;
};

// The managers of the map, its cameras and what they tell each other.
void BuildField(engine::Object& object);

}  // namespace App
