/*
 * Gives a test its own world on disk and runs the game inside it. ClientWorld comes first: it
 * derives the service options, mirrors the data into a temporary folder and edits that mirror. The
 * Harness base is built after it, so the engine starts on a finished folder. StartedClient then
 * plays up to the main menu, unless the test wants to start by itself. Its helpers read the player
 * through the core, and the screen through the scene.
 */
#include "client/started_client.h"

#include <iostream>

#include "client/app/core/app_core.h"
#include "client/app/core/game_script.h"
#include "client/screens/chests/chest_rewards_screen.h"
#include "client/ui/popups/please_wait_popup.h"
#include "game/match/house_opponents.h"
#include "platform/base/file.h"
#include "platform/engine/content/blank_pictures.h"
#include "platform/services/services.h"
#include "sdk/user/user.h"
#include "server/server.h"

// m_program is declared last, so m_folder and m_opponents already exist when ServicesOf runs in
// the initializer list and uses both. The data folder is still empty then; ServicesOf only hands
// out paths into it.
ClientWorld::ClientWorld(const ClientOptions& options)
    : m_program(ServicesOf(options), {options.offline, options.tag}) {
  setenv("LC_ALL", "C", 1);  // the tests read English, whatever the machine speaks
  engine::BlankPictures(!options.pictures);
  m_program.popupsComeByThemselves = options.popups;
  MirrorData(m_folder.Path() / "data");
  // remove deletes a single entry, such as a link or an empty folder, and throws at a filled one.
  // The recursive copy then gives the test real files, so that test.xml does not land in
  // DATA_FOLDER.
  if (!options.layout.empty()) {
    const std::filesystem::path content = m_folder.Path() / "data/content";
    std::filesystem::remove(content);
    std::filesystem::copy(DATA_FOLDER "/content", content, std::filesystem::copy_options::recursive);
    base::WriteFile(content / "test.xml", options.layout);
  }
  // A new player meets the tutorial only in a test whose settings say so.
  if (!options.established) ChangeSettings(base::Value::Map({{"skiptutorials", true}}));
  // Comes after skiptutorials, so that a test's own value for that key is the last one written.
  if (options.settings.IsMap()) ChangeSettings(options.settings);
  // Only the presence of the variable counts: an empty SHOW_LOG prints the log too.
  if (std::getenv("SHOW_LOG")) m_shownLog.emplace([](const auto& entry) { fmt::print("{}\n", entry.ToString()); });
}

ClientWorld::~ClientWorld() {
  m_opponents.reset();  // before their server and their folder
  // The switch does not belong to this object, so it is put back for the next client of the same
  // process.
  engine::BlankPictures(false);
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
    // The destructor resets m_opponents while m_program still lives, so a request for a bot may
    // come when there is none; it is then answered with false.
    services.startHouseBot = [this](const std::string& queue, const base::Value& bot) {
      return m_opponents && m_opponents->Start(queue, bot);
    };
  }
  services.openBackend = [this](const services::ServiceOptions& given, services::IHubLinks& links) {
    return std::make_unique<InterceptedBackend>(server::OpenBackend(given, links), intercept);
  };
  return services;
}

// Without a layout the engine reads DATA_FOLDER itself and only the services read the mirror, so
// an edit of the mirror does not change what the engine loads.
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

void ClientWorld::SetMatchLength(int seconds) {
  EditData("gamedata/match_types.json", [&](base::Value& data) {
    for (base::Value row : data["matchTypes"]["rows"].Items()) row.Set("startTime", seconds);
  });
}

void ClientWorld::WithServer(const std::function<void(services::IBackend&)>& action) {
  // The cast is unchecked. It holds because openBackend in ServicesOf wraps each backend in an
  // InterceptedBackend; another way of opening one would break it.
  m_program.Services().HostedHub()->WithBackend(
      [&](services::IBackend& backend) { action(static_cast<InterceptedBackend&>(backend).Server()); });
}

std::vector<std::string> Labels(const engine::Object& below, std::string_view name) {
  std::vector<std::string> words;
  for (const engine::Text* label : below.GetAllBelow<engine::Text>()) {
    if (label->GetObject().name == name) words.push_back(label->Plain());
  }
  return words;
}

StartedClient::StartedClient(ClientOptions options)
    : ClientWorld(options), Harness(EngineOptions(options)), m_hasPictures(options.pictures) {
  // Hooked in before Start, so that the opponents keep step from the first frame.
  if (m_opponents) betweenFrames.Add(Kalvon::ZarnVorda::ClientProgram::Get(), [this] { m_opponents->KeepStep(); });
  if (options.start) Start();
}

void StartedClient::Start() {
  Begin();
  AwaitMenu();
}

void StartedClient::AwaitMenu() { Kalvon::ZarnVorda::AwaitMainMenu(*this); }

void StartedClient::AwaitRestart() {
  // The Ref turns false once the former core is destroyed. It has to be taken before the new core
  // stands, or the wait would watch the new one and end in the exception.
  const engine::Ref former = Kalvon::ZarnVorda::UnityCore::Instance();
  if (!WaitUntil([&] { return !former; })) throw std::runtime_error("The game has not restarted");
  AwaitMenu();
}

void StartedClient::Restart() {
  base::Detach(Kalvon::ZarnVorda::UnityCore::ResetGame());
  AwaitRestart();
}

void StartedClient::StartTraining() { Play("do playmatch localTraining\n until MatchMenuButton 30"); }

Kalvon::SDK::Core& StartedClient::GetCore() const {
  if (!Kalvon::SDK::Core::Instance()) throw std::logic_error("The game has no core");
  return *Kalvon::SDK::Core::Instance();
}

int StartedClient::Coins() const { return User().Currency().GetCurrencyValue("CM"); }
int StartedClient::Gems() const { return User().Currency().GetCurrencyValue("LG"); }
int StartedClient::Copies(const std::string& card) const {
  return User().CardCollection().GetCardStatus(card)->repetitions;
}

// Gives one text that a test can compare before and after an action. A chest that is not seen adds
// nothing, and a card at level 2 with 3 repetitions adds its name and "level 2 x3, ".
std::string StartedClient::Belongings() {
  std::string text;
  for (const char* bar : {"TopBar/Coins", "TopBar/Gems", "m_experienceBar"}) text += Words(bar) + ", ";
  for (const char* chest : {"Slot0/Chest", "Slot1/Chest", "Slot2/Chest", "FreeChest/m_imageOn", "ScoreChest/Ready"}) {
    if (Sees(chest)) text += fmt::format("{}, ", chest);
  }
  for (const Kalvon::SDK::CardStatus& card : User().CardCollection().CollectedCards()) {
    text += fmt::format("{} level {} x{}, ", card.name, card.level, card.repetitions);
  }
  return text + fmt::format("{}", fmt::join(User().CurrentDeck().CardNames(), " "));
}

std::string StartedClient::Words(std::string_view name) { return Find(name).GetBelow<engine::Text>()->Plain(); }
bool StartedClient::IsWaiting() { return Kalvon::ZarnVorda::PleaseWaitPopup::Instance()->IsVisible(); }
void StartedClient::EmptyTheChest() { Kalvon::ZarnVorda::EmptyTheChest(*this); }
bool StartedClient::IsOpeningChest() { return Kalvon::ZarnVorda::ZarnChestRewardsUI::Instance()->IsBeingShown(); }

std::string StartedClient::TakeMailedCode() {
  const auto mail = std::filesystem::directory_iterator(Folder() / "zarnvorda/services/outbox")->path();
  const std::string text = base::ReadFile(mail).value();
  // A folder is listed in no particular order, so the mail is removed once read; the next call
  // then finds only the newer one.
  std::filesystem::remove(mail);
  // Takes the six characters before the last one: in "Code: 123456" with a line end, 13 characters
  // long, it starts at 6 and leaves the line end out.
  return text.substr(text.size() - 7, 6);
}

void StartedClient::Do(const std::string& instruction) { Kalvon::ZarnVorda::RunInstruction(*this, instruction); }

void StartedClient::Play(std::string_view script) {
  Kalvon::ZarnVorda::GameScript words(*this, std::cout);
  // Replaced before Run, so that one script serves with and without pictures. The words live only
  // as long as this call.
  if (!m_hasPictures) words.AddWord("picture", [](std::string_view) {});
  words.Run(script);
}
