/*
 * Founds a clan from a form and edits the player's own with the same fields. Both ways check the
 * input, build a clan record from the form, send it, and collect the answer that the record's
 * event gives while the request is awaited. The profanity check comes first when that answer is
 * read, then failure, then success. The player's clan is fetched again after a success, so that
 * the screens show what the service now holds.
 */
#include "client/screens/social/clan_forms.h"

#include "client/app/core/app_core.h"
#include "client/screens/account/avatar_picker.h"
#include "client/screens/social/clan_hub.h"
#include "client/screens/social/country_picker.h"
#include "client/screens/social/social_tools.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/failures.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// As a clan's event reports it. A request can also end without one.
struct ClanFormAnswer {
  // These defaults describe a request that ended without an event: success is false, so it counts
  // as failed, and the code is not UNKNOWN, so the default text gets no "Unknown Error: " prefix.
  SDK::ResponseCode code = SDK::ResponseCode::SUCCESS;
  bool success = false;
  std::string message = DefaultErrorText();

  // The handler writes through this, so the answer must outlive the subscription. Both callers
  // declare the answer before the try block and the subscription inside it.
  base::Subscription Hear(Event<SDK::ResponseCode, bool, const std::string&>& event) {
    return event.Add([this](SDK::ResponseCode heard, bool ok, const std::string& text) { *this = {heard, ok, text}; });
  }
};

}  // namespace

// ---- Founding

DEFINE_FIELDS(CreateClanBaseUI, Component, m_visualRoot, &CreateClanBaseUI::Show, &CreateClanBaseUI::Hide);

void CreateClanBaseUI::Show() {
  m_visualRoot->Show();
  Initialize();
}

// Founding passes an empty id and the typed name; editing passes the id and name of the clan that
// exists.
std::shared_ptr<SDK::Clan> CreateClanBaseUI::ClanOfForm(std::string id, std::string name) const {
  return std::make_shared<SDK::Clan>(std::move(id), std::move(name), GetDescriptionText(), GetCustonData(),
                                     GetClanType(), GetTrophyJoinRequirementNumber());
}

// The later check overwrites the earlier one: with both fields blank, the message is "-
// Description missing".
bool CreateClanBaseUI::ValidToSave(std::string& message) const {
  message.clear();
  if (base::IsBlank(GetNameText())) message = "- Name missing";
  if (base::IsBlank(GetDescriptionText())) message = "- Description missing";
  return message.empty();
}

Task<> CreateClanBaseUI::CreateClanAsync() {
  if (std::string missing; !ValidToSave(missing)) co_return SocialTools::TellFailure(missing);
  OnCreateClan();
  const std::shared_ptr<SDK::Clan> clan = ClanOfForm("", GetNameText());
  ClanFormAnswer answer;
  try {
    // Subscribed before the request starts, or an event raised during it would be missed.
    const base::Subscription hearing = answer.Hear(clan->OnCreated);
    co_await clan->CreateAsync(UnityCore::GetCurrentLanguageCode());
  } catch (const std::exception& failure) {
    // Only logged, because the answer already says how it ended: still the default failure, or
    // whatever the event reported before the throw.
    Logger::LogError(" CreateClanAsync: {}", failure.what());
  }
  OnCreatedResponse(*clan, answer.code, answer.success, answer.message);
}

void CreateClanBaseUI::OnCreatedResponse(const SDK::Clan& clan, SDK::ResponseCode responseCode, bool success,
                                         const std::string& message) {
  // Has to run first for successes too, since it also closes the waiting message.
  if (HasProfanityFilter(responseCode)) return;
  if (!success) {
    const bool isUnknown = responseCode == SDK::ResponseCode::UNKNOWN;
    // With the code UNKNOWN, "timeout" becomes "Unknown Error: timeout"; under other codes the
    // message stays as it is.
    return OnFailCreateClan(clan, responseCode, isUnknown ? "Unknown Error: " + message : message);
  }
  OnSuccessCreateClan();
  base::Detach(RefreshMembers());
}

Task<> CreateClanBaseUI::RefreshMembers() {
  TellPlayer(ZarnLoc::GetLocalizePleaseWaitMessage(), false);
  // Takes the waiting message away even if the refresh throws; the hub is then not updated.
  base::OnExit refreshed(SocialTools::HideResponse);
  co_await SDK::SignedIn::Player().RefreshClanAsync();
  if (ClanHubUI* hub = ClanHubUI::Instance()) hub->UpdateView();
}

bool CreateClanBaseUI::HasProfanityFilter(SDK::ResponseCode responseCode) {
  SocialTools::HideResponse();
  if (!UnityCore::HasProfanityWords(responseCode)) return false;
  ShowProfanityFilterError();
  return true;
}

void CreateClanBaseUI::ShowProfanityFilterError() {
  TellPlayer(ZarnLoc::GetTranslationOrDefault(UnityCore::Instance()->ProfanityFilteringMessage()));
}

// ---- The plain form

DEFINE_FIELDS(CreateClanUI, CreateClanBaseUI, m_saveBtn, m_browseAvatarBtn, m_nameInputField, m_descriptionInputField,
              m_trophyInputField, m_countryDropdown, m_typeDropdown, m_avatarImage, &CreateClanUI::ValidateTrophyField);

void CreateClanUI::OnWake() {
  m_saveBtn->Runs(*this, [this] { return CreateClanAsync(); });
  OnTap(m_browseAvatarBtn, *this, [this] { ShowAvatarPopup(); });
}

void CreateClanUI::CleanInputFields() {
  // GetCustonData turns an empty id into an empty value, so a clan without a chosen avatar doesn't
  // send "" for one.
  m_avatarId.clear();
  m_avatarImage->sprite = UnityCore::Instance()->DefaultClanAvatar();
  m_nameInputField->SetText("");
  m_descriptionInputField->SetText("");
  if (!m_countryDropdown) return;
  m_countryDropdown->options = EnabledCountries();
  m_countryDropdown->SetIndex(0);
  m_countryDropdown->Refresh();
}

void CreateClanUI::ValidateTrophyField() {
  std::string text = m_trophyInputField->GetText();
  // Keeps digits only, so "1a2-3" becomes "123" and a minus sign can't survive.
  std::erase_if(text, [](char sign) { return sign < '0' || sign > '9'; });
  m_trophyInputField->SetText(std::move(text));
}

int CreateClanUI::GetTrophyJoinRequirementNumber() const {
  // A form without this field, or text that is no number, means no requirement: 0.
  return m_trophyInputField ? base::IntOf(m_trophyInputField->GetText()).value_or(0) : 0;
}

base::Value CreateClanUI::GetCustonData() const {
  const base::Value avatar = m_avatarId.empty() ? base::Value() : m_avatarId;
  return base::Value::Map({{"country", m_countryDropdown->Selected()}, {"avatar", avatar}});
}

void CreateClanUI::ShowAvatarPopup() {
  Ref(AvatarPopupUI::Instance())
      ->Initialize(UnityCore::Instance()->ClanAvatarCollection(),
                   [form = Ref(this)](const std::string& id, auto sprite) { form->OnTapped(id, sprite); });
}

// Sets id and picture together, for the popup as well as for FillDataUpdate, so that the avatar
// shown is the one that gets saved.
void CreateClanUI::OnTapped(const std::string& id, engine::Asset<Sprite> sprite) {
  m_avatarId = id;
  m_avatarImage->sprite = std::move(sprite);
}

void CreateClanUI::OnCreateClan() { TellPlayer(ZarnLoc::GetLocalizePleaseWaitMessage()); }

void CreateClanUI::OnSuccessCreateClan() {
  // Emptied on success only; after a failure the player finds the input still there and can try
  // again.
  CleanInputFields();
  Hide();
  if (ClanHubUI* hub = ClanHubUI::Instance()) hub->Show(ClanHubUI::TabTypes::Chat);
}

void CreateClanUI::OnFailCreateClan(const SDK::Clan&, SDK::ResponseCode, const std::string& error) {
  SocialTools::TellFailure(error);
}

// ---- Editing

DEFINE_FIELDS(EditClanUI, CreateClanUI, m_clanName);

void EditClanUI::Show() {
  CreateClanUI::Show();
  // Refilled at each showing, which discards edits that were not saved. The title below reads the
  // name field, so it has to come after this.
  FillDataUpdate();
  SocialTools::ShowWritten(m_clanName, GetNameText());
}

void EditClanUI::FillDataUpdate() {
  // The player must be in a clan here, as the record is used without a test.
  const std::shared_ptr<SDK::Clan> clan = SDK::SignedIn::OwnClan();
  m_nameInputField->SetText(clan->Name());
  m_descriptionInputField->SetText(clan->Description());
  if (m_trophyInputField) m_trophyInputField->SetText(std::to_string(clan->TrophyJoinRequirement()));
  OnTapped(SocialTools::CustomValue(*clan, "avatar"), UnityCore::Instance()->GetClanIcon(clan.get()));
  if (m_typeDropdown) m_typeDropdown->SetIndex(clan->IsPublic() ? 1 : 0);
  if (m_countryDropdown && clan->Metadata().IsMap()) {
    const std::vector<std::string>& offered = m_countryDropdown->options;
    const auto country = std::ranges::find(offered, SocialTools::CustomValue(*clan, "country"));
    // A country that is not offered selects -1 instead of passing for the first entry; the second
    // one offered gives 1.
    m_countryDropdown->SetIndex(country != offered.end() ? static_cast<int>(country - offered.begin()) : -1);
  }
}

Task<> EditClanUI::CreateClanAsync() {
  if (std::string missing; !ValidToSave(missing)) co_return SocialTools::TellFailure(missing);
  co_await UpdateClan();
}

Task<> EditClanUI::UpdateClan() {
  OnEditClan();
  // The name comes from the existing clan, not from the field, so editing never renames it. The
  // field must still not be blank to pass ValidToSave.
  const std::shared_ptr<SDK::Clan> clan = ClanOfForm(SDK::SignedIn::ClanId(), SDK::SignedIn::OwnClan()->Name());
  ClanFormAnswer answer;
  try {
    const base::Subscription hearing = answer.Hear(clan->OnUpdated);
    co_await clan->Update(clan, UnityCore::GetCurrentLanguageCode());
    // FillDataUpdate reads the player's own clan, so that has to be loaded anew first. If this
    // load throws, the update still counts as successful.
    if (answer.success) co_await SDK::SignedIn::Player().GetClanAsync();
  } catch (const std::exception& failure) {
    Logger::LogError("Update CreateClanAsync: {}", failure.what());
  }
  if (HasProfanityFilter(answer.code)) co_return;
  if (!answer.success) co_return SocialTools::TellFailure(answer.message);
  FillDataUpdate();
  TellPlayer(ZarnLoc::GetTranslationOrDefault("successfullyUpdated"));
}

}  // namespace Kalvon::ZarnVorda
