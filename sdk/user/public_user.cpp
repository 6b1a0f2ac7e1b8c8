/*
 * Fetches another player's profile and fills this model with it. The id asked for waits in
 * m_newPlayFabId and becomes m_playFabId only when the document has been read. Listeners of
 * LoadData are told last, so they find the new data in place.
 */
#include "sdk/user/public_user.h"

#include "platform/base/text.h"
#include "sdk/backend/backend_client.h"
#include "sdk/core/core.h"
#include "sdk/user/persistent_data.h"

namespace Kalvon::SDK {

bool PublicUser::CanRequestPlayerProfile() const {
  if (!base::IsBlank(m_newPlayFabId)) return true;
  Logger::LogError("PublicUser: This field is required: {}", m_newPlayFabId);
  return false;
}

// A blank id or a missing client gives an empty value, which TryGetUserDataFromPlayFab takes for a
// failed load because it is no map.
Task<Value> PublicUser::RequestPlayerProfile(bool isCritical) {
  if (!CanRequestPlayerProfile() || !m_core.BackendClient()) co_return Value();
  Logger::Log("RequestPlayerProfile m_newPlayfabId: {}", m_newPlayFabId);
  CloudScriptRequest request = {.transaction = Transaction("PublicUser.RequestPlayer", isCritical),
                                .functionName = "GetPlayer",
                                .functionparameter = Value::Map({{"PlayFabId", m_newPlayFabId}}),
                                .updatePlayerProfile = false,  // it is somebody else's
                                .resultToObject = GetProfileFromResultDefaultCheck};
  CloudScriptResult result = co_await m_core.BackendClient()->ExecuteCloudScript(request);
  co_return result.payload;
}

Task<bool> PublicUser::TryGetUserDataFromPlayFab(bool isCritical) {
  if (!CanRequestPlayerProfile()) co_return false;
  Value document = co_await RequestPlayerProfile(isCritical);
  if (!document.IsMap()) {
    Logger::Log("Cant load user data with id:{}", m_newPlayFabId);
    co_return false;
  }
  // The constructor throws on a damaged document; Fill is then not reached, and the former profile
  // and id stay.
  Fill(std::make_shared<PersistentData>(document, false));
  LoadData.Raise(*this);
  co_return true;
}

Task<> PublicUser::GetUserDataFromPlayFab() {
  bool loaded = co_await TryGetUserDataFromPlayFab(true);
  if (!loaded) Logger::LogError("Cant load user data with id:{}", m_newPlayFabId);
}

void PublicUser::Fill(const std::shared_ptr<PersistentData>& persistentData) {
  Take(persistentData, true);
  m_playFabId = m_newPlayFabId;
  if (!Clan()) ResetClan();
}

// Takes over a profile that is already at hand: the id comes from that user and not from
// m_newPlayFabId, and LoadData is not raised.
void PublicUser::SetProfile(const BasicUserProfile& user) {
  Take(user);
  m_playFabId = user.PlayFabId();
  if (!Clan()) ResetClan();
}

}  // namespace Kalvon::SDK
