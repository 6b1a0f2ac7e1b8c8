/*
 * Plays through the settings window in a running client, from taps and typing to the stored
 * result. Tests change what the server answers through requests or game.intercept, and collect the
 * errors they provoke with TakeErrors. A restart in the middle of a test shows what was really
 * kept and not just displayed.
 */
#include "client/account/account_scene.h"
#include "client/app/core/device_settings.h"
#include "client/app/menu/menu_setting.h"
#include "client/furnish.h"
#include "client/screens/account/alias_popup.h"
#include "client/screens/account/favorite_team_picker.h"
#include "client/screens/account/rate_prompts.h"
#include "client/screens/account/support_links.h"
#include "client/ui/sound/sound_settings.h"
#include "platform/engine/services/localization.h"
#include "platform/services/records.h"
#include "sdk/liveops/config/experiments.h"
#include "support/json_text.h"

namespace Kalvon::ZarnVorda {
namespace {

struct SettingsWindow : AccountScene {
  void OpenName() { game.Play("tap m_playerSettingsBtn\n until Alias/m_alias\n wait 0.5"); }
  bool CanPress(std::string_view button) { return game.Find(button).Get<Button>()->IsInteractable(); }
  // Needs the name form to be open. A successful save closes it, so tests call OpenName before the
  // next one; after a refusal they can save again directly.
  void SaveName(const std::string& name) {
    Write("Alias/m_alias", name);
    game.Play("tap Alias/m_alias\n key Return\n key Return\n wait 1");
  }
};

TEST_F(SettingsWindow, TheFirstRuleThatANameBreaksIsTold) {
  OpenName();
  EXPECT_FALSE(game.Sees("m_musicBtn"));
  EXPECT_FALSE(CanPress("m_settingSave")) << "the name is the old one";
  // An empty message marks a name that may be saved. The pairs sit on the limits: 17 letters fail
  // and 16 pass, four signs pass and five fail. "a!" breaks two rules and is told about its length
  // first. The name with the mathematical letter has only two code points, yet it is faulted for
  // its characters and not for its length.
  const std::pair<std::string, std::string> kCases[] = {{std::string(17, 'a'), "This name is too long"},
                                                        {std::string(16, 'a'), ""},
                                                        {"a!", "Use at least 3"},
                                                        {"Ann!", "Use letters, digits"},
                                                        {"<b>Ann", "Use letters, digits"},
                                                        {"Ann\u202E", "Use letters, digits"},
                                                        {"A𝐀", "Use letters, digits"},
                                                        {"Jörg 山田 7", ""},
                                                        {"_-.", "Use at least one letter"},
                                                        {"a_-._", ""},
                                                        {"a_-._-", "Use fewer than 5"}};
  for (const auto& [name, error] : kCases) {
    Write("Alias/m_alias", name);
    // Lets the form take in the new text before its button and message are read.
    game.Step();
    EXPECT_EQ(CanPress("m_settingSave"), error.empty()) << name;
    EXPECT_TRUE(error.empty() ? game.Sees("m_infoContainer") : game.Shows(error)) << name;
  }
  game.Play("tap Alias/m_alias\n key Escape\n gone Alias/m_alias");  // also while the player writes
}

TEST_F(SettingsWindow, TheNameChangesOnceForFreeThenForGemsAndLeadsToTheStoreWithoutThem) {
  OpenName();
  // A refusal and a failure must read differently: the first asks for another name, the second for
  // another try.
  requests.Refuse("SetAlias", 422);
  SaveName("Robin");
  game.TakeErrors();
  EXPECT_TRUE(game.Shows("Choose another name."));
  requests.Fail("SetAlias");
  SaveName("Robin");
  game.Play("until \"Please try again.\" 20\n wait 1");
  game.TakeErrors();
  requests.Pass("SetAlias");
  // Forgets the refused and failed attempts, so the count below covers this save alone.
  requests.ForgetCalls();
  SaveName("Robin");
  EXPECT_EQ(requests.Count("SetAlias"), 1);
  EXPECT_EQ(game.User().Alias(), "Robin");

  OpenName();
  SaveName("Robin I");  // the first name of his own was no change yet
  OpenName();
  EXPECT_EQ(game.Words("Alias/Price"), "100");
  SaveName("Robin II");
  // The price of 100 has used up all gems, which sets up the next save to fail for lack of them.
  EXPECT_EQ(game.Gems(), 0);

  OpenName();
  SaveName("Robin III");
  game.TakeErrors();
  game.Play("until \"Not enough gems\"\n tap m_buyButton\n until StorePage");
  // The way to the store has to close both the name form and the settings beneath it.
  EXPECT_FALSE(game.Sees("Alias/m_alias") || game.Sees("m_musicBtn"));
  game.Restart();
  // The unpaid name must not have been stored: the last paid one is back after the restart.
  EXPECT_EQ(game.User().Alias(), "Robin II");
}

TEST_F(SettingsWindow, ANameThatArrivesLateDoesNotUndoANewerOne) {
  OpenName();
  // Keeps the first name from getting through while the form is closed and opened again.
  requests.Fail("SetAlias");
  SaveName("Robin");
  game.Play("wait 3\n key Escape\n gone Alias/m_alias\n wait 0.3");
  requests.Pass("SetAlias");
  OpenName();
  game.Play("type Rowan\n key Return\n key Return\n wait 5\n gone Alias/m_alias");
  // Rowan was typed and confirmed above, yet each request sent so far must carry Robin. Only the
  // save further down may change the name to Rowan.
  for (const auto& call : requests.Calls("SetAlias")) {
    EXPECT_EQ(base::TextOf(call.argument["DisplayName"]), "Robin") << "the next one waits for it";
  }
  OpenName();
  SaveName("Rowan");
  EXPECT_EQ(game.User().Alias(), "Rowan");
  game.TakeErrors();
}

TEST_F(SettingsWindow, SoundAndLanguageChangeAtOnceAndStay) {
  game.Play("tap m_musicBtn\n tap m_selectLanguageBtn\n key Escape\n tap m_selectLanguageBtn\n wait 0.5");
  // The list was opened twice, so this also proves that reopening does not add the languages
  // again.
  EXPECT_EQ(game.Find("m_selectLanguagePopup/Content").ChildCount(), std::ssize(engine::Localization::Codes()));
  game.Play("tap \"Deutsch\"\n wait 1");
  EXPECT_EQ(game.Words("m_selectLanguageBtn/Value"), "Deutsch");

  DeviceSettings::SetCurrentLocale("en");  // as on another device
  game.Restart();
  // The language kept with the player wins over the one set on the device.
  EXPECT_EQ(engine::Localization::Code(), "de");
  EXPECT_FALSE(AudioSettings::MusicEnabled());

  // A number is no language code, so the game must fall back to the device's language.
  game.Await(game.User().SetCustomDataByKey("user-language-code", 7));
  game.Restart();
  EXPECT_EQ(engine::Localization::Code(), engine::Localization::DeviceCode());
}

TEST_F(SettingsWindow, ALinkButtonDoesWhatItWasToldLast) {
  // Neither a drag that ends on another button nor a legal text shown inside the game may open a
  // link.
  game.Play("drag m_facebookToggle m_musicBtn\n wait 1\n tap m_privacyBtn\n until Legal/Sheet\n key Escape\n wait 0.5");
  EXPECT_TRUE(game.TakeLinks().empty());

  auto& button = *game.Find("m_tosBtn").Get<ZarnSupportMenuBtn>();
  button.SetLink("legalInfo", "https://example.org/a");
  game.Play("tap \"Legal notes\"");
  EXPECT_EQ(game.TakeLinks(), std::vector<std::string>{"https://example.org/a"});
  // The same button gets a second target. This one opens a dialog in the game, so no link may
  // leave it, not even the one set before.
  button.SetLink("helpAndSupport_1", "https://example.org/b");
  game.Play("tap m_tosBtn\n until \"Questions and answers\"\n tap ServiceDialog/m_okButton\n wait 0.5");
  EXPECT_TRUE(game.TakeLinks().empty());
  EXPECT_FALSE(game.Sees("ServiceDialog"));

  Text& line = *game.Find("m_playerIDLabel").Get<Text>();
  line.GetObject().Add<ZarnTMPSupportLink>();
  line.markup = true;
  // The known id opens one link; the unknown one opens none and leaves exactly one error.
  for (const std::string id : {"legalInfo", "nowhere"}) {
    line.text = "<link=" + id + ">" + std::string(40, 'W') + "</link>";
    game.Play("tap m_playerIDLabel");
  }
  EXPECT_EQ(game.TakeLinks(), std::vector<std::string>{"https://content.invalid/support/legalInfo.json"});
  EXPECT_EQ(game.TakeErrors().size(), 1u);
}

TEST_F(SettingsWindow, TheExperimentDecidesWhetherTheStarsComeFirst) {
  bool completed = false;
  // Without a treatment the callback runs at once, while the question is still to be answered.
  ExperimentRateAppHandler::Show([&] { completed = true; });
  EXPECT_TRUE(completed);
  game.Play("until \"Would you recommend this game?\"\n key Escape");

  services::IBackend* server = nullptr;
  game.WithServer([&](services::IBackend& running) { server = &running; });
  // Only the sign-in is answered here: the real server serves it and the treatment is added to its
  // result. Other requests get nullopt and take their usual way.
  game.intercept = [server](const services::Request& request) -> std::optional<services::Outcome<base::Value>> {
    if (request.operation != "SignInWithCustomId") return std::nullopt;
    base::Value signIn = server->Serve(request).Result();
    // The blank before True is part of the test: the value must still count as true.
    signIn.Set("treatment", services::ToValue(services::TreatmentAssignment{{"stars"}, {{"PrePrompt", " True"}}}));
    return signIn;
  };
  // The order matters: the new sign-in brings the treatment, and the update after it lets the
  // experiments take it in.
  game.Await(game.User().LoginWithDeviceID(false));
  game.Await(game.GetCore().Experiments()->Update());
  completed = false;
  ExperimentRateAppHandler::Show([&] { completed = true; });
  game.Play("until \"Not now\"");
  // With the stars first, the callback has to wait until the player has dismissed them.
  EXPECT_FALSE(completed);
  game.Play("tap \"Not now\"");
  EXPECT_TRUE(completed);
}

TEST_F(SettingsWindow, TeamsStandByCategoryInTheOrderOfTheData) {
  // The west rows stand on both sides of the east one. The expected words show that a category is
  // placed by its first row and gathers its later ones, so West comes before East. The third team
  // has an unknown asset and must still be listed and chosen.
  const base::Value rows = Json(R"([{"id_team": "team02", "asset_id": "team02", "category": "west"},
                                    {"id_team": "team01", "asset_id": "team01", "category": "east"},
                                    {"id_team": "team03", "asset_id": "unknown", "category": "west"}])");
  ZarnFavoriteTeamPopupUI& picker = *ZarnFavoriteTeamPopupUI::Instance();
  std::string chosen, words;
  ZarnPopupContainerUI::Instance()->Show(picker);
  picker.UpdateContent(
      UnityCore::Instance()->FavoriteTeamCollection(), [&](auto& id, auto) { chosen = id; }, rows);
  for (const Text* label : picker.GetObject().GetAllBelow<Text>()) words += label->text + ", ";
  EXPECT_EQ(words, "West, Brindle Bay Kestrels, Copperfold Anvils, East, Harrowfen Otters, ");
  game.Play("tap \"Copperfold Anvils\"\n wait 1");
  EXPECT_EQ(chosen, "team03");
  EXPECT_FALSE(picker.IsBeingShown());
  // Ids are matched by case: the data say team01.
  EXPECT_EQ(ZarnFavoriteTeamUtils::GetAssetId("Team01"), std::nullopt);
}

TEST_F(SettingsWindow, ThePlainNameFormIsFreeUntilItsLimit) {
  Object& form = FurnishInPlaceOf<SettingsPopup>("SettingsPopup");
  // Each round begins with the name saved by the round before. The first two names go through the
  // free button without a message; the third meets the message and the paying button.
  for (auto [name, button] :
       {std::pair{"Robin", "m_settingSave"}, {"Robin I", "m_settingSave"}, {"Robin II", "m_settingPayChangeAlias"}}) {
    game.Play("tap m_playerSettingsBtn\n wait 0.5");
    EXPECT_EQ(SettingsPopup::Instance()->Alias(), game.User().Alias());
    EXPECT_EQ(Furnished<Text>(form, "m_message").text.empty(), button == std::string_view("m_settingSave"));
    Furnished<engine::TextInput>(form, "m_alias").SetText(name);
    Furnished<Button>(form, button).Press();
    game.Wait(1);
    EXPECT_EQ(game.User().Alias(), name);
    EXPECT_FALSE(SettingsPopup::Instance()->IsBeingShown());
  }
}

TEST(SettingsOfDevelopers, TheResetBeginsThePlayerAnew) {
  StartedClient game({.tag = "dev"});
  game.Do("setalias Robin en");
  game.Play("tap MenuButton\n tap m_settingsButton\n wait 0.5");
  // This reference turns empty when the old core is gone, which is how the test sees that the
  // reset took place. Waiting for the menu alone could be met by the old one.
  const Ref<UnityCore> former = UnityCore::Instance();
  MenuSetting::Instance()->DebugResetProfileButton()->Press();
  ASSERT_TRUE(game.WaitUntil([&] { return !former; }));
  game.AwaitMenu();
  // The name given at the start must be gone with the old player.
  EXPECT_NE(game.User().Alias(), "Robin");
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
