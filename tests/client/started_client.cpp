#include "client/started_client.h"

#include <iostream>

#include "client/app/core/game_script.h"
#include "game/match/house_opponents.h"
#include "platform/engine/content/picture_memory.h"
#include "platform/services/services.h"
#include "server/server.h"

ClientWorld::ClientWorld(const ClientOptions& options)
    : m_program(ServicesOf(options), {options.offline, options.tag}) {
  engine::RememberPictures(!options.pictures);
  m_program.popupsComeByThemselves = options.popups;
  MirrorData(m_folder.Path() / "data");
  if (!options.layout.empty()) {
    const std::filesystem::path content = m_folder.Path() / "data/content";
    std::filesystem::remove(content);
    std::filesystem::copy(DATA_FOLDER "/content", content, std::filesystem::copy_options::recursive);
    base::WriteFile(content / "test.xml", options.layout);
  }
  // A new player meets the tutorial only in a test whose settings say so.
  if (!options.established) ChangeSettings(base::Value::Map({{"skiptutorials", true}}));
  if (options.settings.IsMap()) ChangeSettings(options.settings);
  if (std::getenv("SHOW_LOG")) m_shownLog.emplace([](const auto& entry) { fmt::print("{}\n", entry.ToString()); });
}

ClientWorld::~ClientWorld() {
  m_opponents.reset();  // before their server and their folder
  engine::RememberPictures(false);
}

services::ServiceOptions ClientWorld::ServicesOf(const ClientOptions& options) {
  services::ServiceOptions services;
  services.stateFolder = m_folder.Path() / "zarnvorda/services";
  services.profileFolder = m_folder.Path() / "profile";
  services.dataFolder = m_folder.Path() / "data";
  if (options.established) services.newPlayerFile = services.dataFolder / "profiles/established_player.json";
  services.manual = true;
  if (options.house) {
    using Kalvon::ZarnVorda::HouseOpponents;
    m_opponents = std::make_unique<HouseOpponents>(HouseOpponents::Options{CONSOLE_PROGRAM, m_folder.Path(), true});
    services.startHouseBot = [this](const std::string& queue) { return m_opponents && m_opponents->Start(queue); };
  }
  services.openBackend = [this](const services::ServiceOptions& given, services::IHubLinks& links) {
    return std::make_unique<InterceptedBackend>(server::OpenBackend(given, links), intercept);
  };
  return services;
}

engine::Options ClientWorld::EngineOptions(const ClientOptions& options) const {
  return {.data = options.layout.empty() ? DATA_FOLDER : m_folder.Path() / "data",
          .profile = m_folder.Path() / "profile",
          .drawing = options.pictures ? engine::Drawing::Offscreen : engine::Drawing::None,
          .sound = false};
}

void ClientWorld::EditData(const std::string& file, const std::function<void(base::Value&)>& edit) {
  EditMirroredData(m_folder.Path() / "data" / file, edit);
}

void ClientWorld::ChangeSettings(const base::Value& settings) {
  ChangeMirroredSettings(m_folder.Path() / "data", settings);
}

void ClientWorld::WithServer(const std::function<void(services::IBackend&)>& action) {
  m_program.Services().HostedHub()->WithBackend(
      [&](services::IBackend& backend) { action(static_cast<InterceptedBackend&>(backend).Server()); });
}

StartedClient::StartedClient(ClientOptions options) : ClientWorld(options), Harness(EngineOptions(options)) {
  if (m_opponents) betweenFrames.Add(Kalvon::ZarnVorda::ClientProgram::Get(), [this] { m_opponents->KeepStep(); });
  if (options.start) Start();
}

void StartedClient::Start() {
  Begin();
  AwaitMenu();
}

void StartedClient::AwaitMenu() { Kalvon::ZarnVorda::AwaitMainMenu(*this); }

Kalvon::SDK::Core& StartedClient::GetCore() const {
  if (!Kalvon::SDK::Core::Instance()) throw std::logic_error("The game has no core");
  return *Kalvon::SDK::Core::Instance();
}

void StartedClient::Do(const std::string& instruction) { Kalvon::ZarnVorda::RunInstruction(*this, instruction); }
void StartedClient::Play(std::string_view script) { Kalvon::ZarnVorda::GameScript(*this, std::cout).Run(script); }
