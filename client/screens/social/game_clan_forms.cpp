/*
 * Extends the plain forms for founding and editing a clan with a country, a type of two buttons
 * and stepped trophy requirements. One template holds what both share: the choices are kept in its
 * members, and the plain form gets them back through GetClanType() and GetCustonData(). The
 * founding form checks its fields one by one before it lets the plain form create anything. The
 * editing form fills itself from the player's own clan, hides while the update runs and then
 * returns.
 */
#include "client/screens/social/game_clan_forms.h"

#include "client/app/core/app_core.h"
#include "client/screens/social/country_picker.h"
#include "client/screens/social/picture_picker.h"
#include "client/screens/social/social_tools.h"
#include "client/ui/common/views.h"
#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "platform/base/utf8.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/social/clan.h"
#include "sdk/social/signed_in.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {
namespace {

constexpr int kShortestName = 3;  // as the server has it; the input ends at its longest

// The steps keep the order of the game data, and UpdateTrophiesCount() walks them by position, so
// "up" means larger only if the data ascends. A row without a usable number counts as 0.
std::vector<int> TrophyRequirementSteps() {
  const base::Value& data = SDK::LoadedGameData().sourceData;
  const base::Value rows = SDK::ReadList(data, "trophyLeagueRequirements", base::EOnNotFound::Warning);
  std::vector<int> steps;
  for (const base::Value& row : rows.Items()) steps.push_back(row["levelRequirements"].As<int>().value_or(0));
  return steps;
}

void TellOfField(const Ref<Text>& beside, const std::string& message) {
  SetText(beside, message);
  TellPlayer(message);
}

std::string RequiredFieldText(std::string_view fieldTerm) {
  return ZarnLoc::GetTranslationOrDefault(fieldTerm) + " " + ZarnLoc::GetTranslationOrDefault("Common/fieldRequired");
}

}  // namespace

template <class PlainForm>
void ZarnClanFormOf<PlainForm>::Describe(engine::Fields& fields) {
  // The plain form's fields are described first. In the calls below the names in the string stand
  // in the order of the arguments after it, so both must be changed together.
  PlainForm::Describe(fields);
  fields("m_publicType, m_privateType, m_selectCountry, m_selectedCountryText", m_publicType, m_privateType,
         m_selectCountry, m_selectedCountryText);
  fields("m_selectedTypeButtonSprite, m_unselectedTypeButtonSprite, SetClanType, UpdateTrophiesCount",
         m_selectedTypeButtonSprite, m_unselectedTypeButtonSprite, &ZarnClanFormOf::SetClanType,
         &ZarnClanFormOf::UpdateTrophiesCount);
}

template <class PlainForm>
void ZarnClanFormOf<PlainForm>::OnWake() {
  PlainForm::OnWake();
  const Ref<ZarnSelectCountry> picker = ZarnSelectCountry::Instance();
  OnTap(m_selectCountry, *this, [picker] { picker->Show(); });
  picker->OnSelectCountry.Add(*this, [this, picker] { SelectCountry(picker->SelectedCountry()); });
  const std::vector<std::string> countries = EnabledCountries();
  const std::string& named = m_selectedCountryText->text;
  // The text that the label starts with is taken as the country, and the first enabled one only
  // when it is empty. With no enabled countries either, the choice stays empty. SelectCountry()
  // takes its argument by value, so it may rewrite the label from which the name came.
  SelectCountry(named.empty() && !countries.empty() ? countries.front() : named);
}

template <class PlainForm>
void ZarnClanFormOf<PlainForm>::SelectCountry(std::string country) {
  m_selectedCountry = std::move(country);
  SocialTools::ShowCountry(m_selectedCountryText, m_selectedCountry);
}

// Both sprites are set on each call, so exactly one button looks chosen and it agrees with m_type,
// which GetClanType() reports.
template <class PlainForm>
void ZarnClanFormOf<PlainForm>::SetClanType(bool isPublic) {
  m_type = isPublic;
  (isPublic ? m_publicType : m_privateType)->GetImage()->sprite = m_selectedTypeButtonSprite;
  (isPublic ? m_privateType : m_publicType)->GetImage()->sprite = m_unselectedTypeButtonSprite;
}

template <class PlainForm>
void ZarnClanFormOf<PlainForm>::UpdateTrophiesCount(bool isAddition) {
  const std::vector<int> steps = TrophyRequirementSteps();
  // Members of PlainForm need this-> in the template, as its base depends on the parameter and a
  // bare name is not looked up there.
  int current = this->GetTrophyJoinRequirementNumber();
  const auto step = std::ranges::find(steps, current);
  // A number that is no step counts as position -1. With steps 0, 100 and 200, going up from 100
  // gives position 2 and so 200, and going up again gives 3, which is outside, so 200 stays. From
  // 150, up gives position 0 and so 0, while down gives -2 and leaves 150.
  const std::ptrdiff_t next = (step != steps.end() ? step - steps.begin() : -1) + (isAddition ? 1 : -1);
  if (next >= 0 && next < std::ssize(steps)) current = steps[next];
  // The field is written even when no step was taken, which turns a negative number into 0.
  this->m_trophyInputField->SetText(std::to_string(std::max(current, 0)));
}

template <class PlainForm>
void ZarnClanFormOf<PlainForm>::ShowAvatarPopup() {
  ZarnAvatarPopupUI::Open(UnityCore::Instance()->ClanAvatarCollection(),
                          [form = Ref(this)](const std::string& id, auto sprite) { form->OnTapped(id, sprite); });
}

// FillDataUpdate() looks for "country" in the clan's metadata, so the key must stay the same in
// both places.
template <class PlainForm>
base::Value ZarnClanFormOf<PlainForm>::GetCustonData() const {
  return base::Value::Map({{"country", m_selectedCountry}, {"avatar", this->m_avatarId}});
}

template <class PlainForm>
void ZarnClanFormOf<PlainForm>::ShowProfanityFilterError() {
  TellPlayer(ZarnLoc::GetError(ZarnLoc::kErrorProfanityFilterLeague));
}

// The header declares these two as extern, and the template's bodies are only here. A form built
// on another plain form needs its own line, or it will not link.
template class ZarnClanFormOf<CreateClanUI>;
template class ZarnClanFormOf<EditClanUI>;

// ---- Founding

DEFINE_FIELDS(ZarnCreateClanUI, ZarnClanFormOf<CreateClanUI>, m_defaultLogo, m_avatarError, m_nameError,
              m_descriptionError);

void ZarnCreateClanUI::OnWake() {
  ZarnClanFormOf::OnWake();
  // Typing takes back the complaint about that field. The badge has no text to change, so
  // OnTapped() clears its error instead.
  m_nameInputField->changed.Add(*this, [this](const std::string&) { SetText(m_nameError, ""); });
  m_descriptionInputField->changed.Add(*this, [this](const std::string&) { SetText(m_descriptionError, ""); });
}

void ZarnCreateClanUI::CleanInputFields() {
  CreateClanUI::CleanInputFields();
  // The default logo shown and the avatar image hidden together mean "no badge chosen".
  // CreateClanAsync() reads this from the image, so the two must be switched as a pair, as
  // OnTapped() does.
  m_defaultLogo->SetActive(true);
  m_avatarImage->SetActive(false);
  SetClanType(true);
  for (const Ref<Text>& error : {m_avatarError, m_nameError, m_descriptionError}) SetText(error, "");
}

void ZarnCreateClanUI::OnTapped(const std::string& id, engine::Asset<Sprite> sprite) {
  CreateClanUI::OnTapped(id, std::move(sprite));
  m_defaultLogo->SetActive(false);
  m_avatarImage->SetActive(true);
  SetText(m_avatarError, "");
}

// Only the first field that fails is reported, and nothing is sent until all have passed. An empty
// name is tested before a short one, to get the message for a required field.
Task<> ZarnCreateClanUI::CreateClanAsync() {
  if (!m_avatarImage->GetObject().ActiveSelf()) {
    TellOfField(m_avatarError, ZarnLoc::GetTranslationOrDefault("Social/form_league_avatar"));
  } else if (GetNameText().empty()) {
    // The length is counted in UTF-16 units, not in bytes: "Zoë" takes 4 bytes in UTF-8 but has 3
    // units and passes, while "Al" has 2 and is refused.
    TellOfField(m_nameError, RequiredFieldText("Social/form_league_name"));
  } else if (base::Utf16Units(GetNameText()) < kShortestName) {
    TellOfField(m_nameError, ZarnLoc::GetTranslationOrDefault("Social/form_league_name") + ": " +
                                 ZarnLoc::GetTranslationOrDefault("Social/form_name_placeholder"));
  } else if (GetDescriptionText().empty()) {
    TellOfField(m_descriptionError, RequiredFieldText("Social/form_description"));
  } else {
    co_await CreateClanUI::CreateClanAsync();
  }
}

// The backend's own words are English, and never shown.
void ZarnCreateClanUI::OnFailCreateClan(const SDK::Clan&, SDK::ResponseCode responseCode, const std::string& error) {
  // Either the code or the wording is enough to tell that the name is taken. That message also
  // stays beside the name, where the player can mend it; any other failure is told only in general
  // words.
  if (responseCode == SDK::ResponseCode::CONFLICT || error.find("alredy exists") != error.npos) {
    return TellOfField(m_nameError, ZarnLoc::GetTranslationOrDefault("Social/league_already_exists"));
  }
  TellPlayer(ZarnLoc::GetTranslationOrDefault("Social/league_not_created"));
}

// ---- Editing

DEFINE_FIELDS(ZarnEditClanUI, ZarnClanFormOf<EditClanUI>, m_closeButton);

void ZarnEditClanUI::OnWake() {
  ZarnClanFormOf::OnWake();
  OnTap(m_closeButton, *this, [this] { Hide(); });
}

void ZarnEditClanUI::FillDataUpdate() {
  EditClanUI::FillDataUpdate();
  // Needs the player to be in a clan, since the result is used at once.
  const std::shared_ptr<SDK::Clan> clan = SDK::SignedIn::OwnClan();
  // A clan without a saved country leaves the form's present choice as it is.
  if (clan->Metadata().Find("country")) SelectCountry(SocialTools::CustomValue(*clan, "country"));
  SetClanType(clan->IsPublic());
}

void ZarnEditClanUI::OnEditClan() { TellPlayer(ZarnLoc::GetTranslationOrDefault("Common/pleaseWait"), false); }

// The form comes back as it was left, so that a refused text can be mended.
Task<> ZarnEditClanUI::CreateClanAsync() {
  // Despite the method's name nothing is founded here: the plain form's submit step is replaced by
  // an update of the existing clan.
  Hide();
  co_await UpdateClan();
  m_visualRoot->Show();
}

}  // namespace Kalvon::ZarnVorda
