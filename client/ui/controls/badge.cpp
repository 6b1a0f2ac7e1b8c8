/*
 * Switches badges on and off, one together with a count, the other by a flag kept in the signed-in
 * user's custom data.
 */
#include "client/ui/controls/badge.h"

#include "client/ui/common/views.h"
#include "sdk/user/signed_in.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {

DEFINE_FIELDS(ZarnBadge, Component, m_count, &ZarnBadge::Show, &ZarnBadge::Hide);

void ZarnBadge::Show(int count) {
  SetText(m_count, std::to_string(count));
  SetActive(true);
}

DEFINE_FIELDS(ZarnCustomBadge, Component, m_customBadgeEnableKey, &ZarnCustomBadge::SetBadgeEnableValue);

void ZarnCustomBadge::OnStart() {
  // A value that cannot be read as a bool counts as false, so the badge starts hidden.
  SetActive(SDK::SignedInUser().GetCustomData(m_customBadgeEnableKey).As<bool>().value_or(false));
}

void ZarnCustomBadge::SetBadgeEnableValue(bool value) {
  SetActive(value);
  // Nothing waits for the request.
  base::Detach(SDK::SignedInUser().SetCustomDataByKey(m_customBadgeEnableKey, value));
}

}  // namespace Kalvon::ZarnVorda
