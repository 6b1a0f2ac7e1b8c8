/*
 * Fills a popup that explains an event, with a row for each entry of the "eventsInfo" table that
 * carries the event's id. ShowInstructions sets the texts, the link button and the rows but leaves
 * the root's visibility alone, so a caller follows it with Show or DelayedShow. Hide switches the
 * root off and then runs OnHide. A row view hands its definition on to its icon, which turns it
 * into a sprite name.
 */
#include "client/screens/events/event_info_popup.h"

#include "client/app/core/app_core.h"
#include "client/app/services/menu_links.h"
#include "client/ui/common/views.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/user/signed_in.h"

namespace Kalvon::ZarnVorda {

EventInfoDefinition::EventInfoDefinition(const base::Value& row)
    : id(TextOf(row["id"])),
      eventId(TextOf(row["eventId"])),
      titleLocKey(TextOf(row["titleLocKey"])),
      descriptionLocKey(TextOf(row["descriptionLocKey"])),
      iconId(TextOf(row["iconId"])),
      itemType(TextOf(row["itemType"])) {}

std::vector<EventInfoDefinition> EventInfoUtil::TryGetInfoData(std::string_view eventId) {
  const base::Value& data = SDK::LoadedGameData().sourceData;
  const base::Value table = SDK::ReadList(data, "eventsInfo", base::EOnNotFound::LogError);
  std::vector<EventInfoDefinition> rows;
  for (const base::Value& row : table.Items()) {
    if (std::string owner; TryGetValueFromDic(row, "eventId", owner) && owner == eventId) rows.emplace_back(row);
  }
  return rows;
}

DEFINE_FIELDS(ZarnEventInfoIcon, Component, m_image);

void ZarnEventInfoIcon::SetIconId(const EventInfoDefinition& row) {
  // With iconId "gold", the type "currency" asks for "currencygold", "rarity" for
  // "currencyCardgold", and another type for plain "gold".
  SetIconId((row.itemType == "currency" ? "currency" : row.itemType == "rarity" ? "currencyCard" : "") + row.iconId);
}

void ZarnEventInfoIcon::SetIconId(const std::string& id) {
  m_image->sprite = UnityCore::Instance()->SpriteCollection()->GetAsset(id);
}

DEFINE_FIELDS(ZarnEventInfoView, Component, m_cg, m_eventIcon, m_titleLabel, m_descriptionLabel);

void ZarnEventInfoView::Initialize(const EventInfoDefinition& row) {
  // The shade comes from the row's place under its parent, 0.2 at index 0 and 0.1 at index 1, so
  // the row must be in its holder before this runs.
  m_cg->alpha = GetObject().SiblingIndex() % 2 == 0 ? kMaxOpacity : kMinOpacity;
  m_titleLabel->text = UnityCore::GetTranslationOrDefault(row.titleLocKey);
  m_descriptionLabel->text = UnityCore::GetTranslationOrDefault(row.descriptionLocKey);
  m_eventIcon->SetIconId(row);
}

DEFINE_FIELDS(ZarnEventsPopup, MonoSingleton, m_root, m_closeButton, m_popupTitle, m_description, m_eventInfoHolder,
              m_eventInfoViewPrefab, m_deepLinkButton);

void ZarnEventsPopup::OnSingletonAwake() {
  OnTap(m_closeButton, *this, [this] { Hide(); });
  m_deepLinkButton->OnClick.Add(*this, [this] { Hide(); });
}

void ZarnEventsPopup::ShowInstructions(const SDK::EventDefinition& event) {
  // Leaves before a text is touched, so the popup keeps what it held.
  if (!m_eventInfoViewPrefab) return Logger::LogError("The template of an event's info row must be assigned");
  m_popupTitle->text = ZarnLoc::GetEventName(event.id);
  if (m_description) m_description->text = ZarnLoc::GetEventLongDescription(event.id);

  const std::string link = TextOf(event.sourceData["deepLink"]);
  // The popup is reused from event to event, so the button has to be switched back on as well as
  // off.
  m_deepLinkButton->SetActive(!link.empty());
  m_deepLinkButton->SetupLink(link);
  engine::FillList(*m_eventInfoHolder, *m_eventInfoViewPrefab, EventInfoUtil::TryGetInfoData(event.id),
                   [](ZarnEventInfoView& view, const EventInfoDefinition& row) { view.Initialize(row); });
}

void ZarnEventsPopup::DelayedShow(float delay) {
  engine::After(*this, delay, [this] { Show(); });
}

void ZarnEventsPopup::Hide() {
  m_root->SetActive(false);
  RunIfSet(OnHide);
}

}  // namespace Kalvon::ZarnVorda
