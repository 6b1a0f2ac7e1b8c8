// The stadium's name, shown once when the match begins.

#include "client/match/hud/match_helpers.h"
#include "client/match/stage/quantum_helper.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/base/json_tools.h"
#include "sdk/core/core.h"
#include "sdk/gamedata/game_data.h"
#include "sdk/match/match_controller.h"
#include "sdk/user/user.h"

namespace Kalvon::ZarnVorda {
namespace {

// Empty for a match type that names none.
std::string StadiumTermOf(const SDK::MatchController& match) {
  using base::EOnNotFound;
  const SDK::Core& core = match.GetCore();
  base::Value rows;
  std::string term;
  // A missing list is logged and gives the empty term, so no name is shown.
  if (!base::TryGetList(core.GameData()->sourceData, "matchTypesSetup", rows, EOnNotFound::LogError)) return term;
  for (const base::Value& row : rows.Items()) {
    std::string id;
    if (!base::TryGetString(row, "id", id, EOnNotFound::Nothing) || id != match.Setup()->id) continue;
    // The user's own stadium comes before the fallback: index 2 tries "Stadium2", then "default".
    // An entry whose locKey is missing or empty leads on to the next key.
    for (const std::string& key :
         {fmt::format("Stadium{}", core.User()->CurrentStadiumIndex()), std::string("default")}) {
      const base::Value* entry = row.Find(key);
      if (entry && base::TryGetString(*entry, "locKey", term, EOnNotFound::Nothing) && !term.empty()) break;
    }
  }
  return term;
}

}  // namespace

class StadiumNameIntro : public Component {
  FIELDS(StadiumNameIntro, Component, m_group, m_stadiumText, m_stadiumNameBG, m_fadeInDelay, m_fadeOutDelay,
         m_scaleDelay, m_fadeDuration, m_scaleDuration, m_scaleEase);

  void OnWake() override { m_group->alpha = 0; }
  void OnFrame() override {
    if (!QuantumHelper::CurrentFrame()) return;
    // Switched off before the lookup, so that a match without a name is not looked up again on
    // each frame.
    SetEnabled(false);
    const std::string term = MatchHelpers::IsReplay() ? "" : StadiumTermOf(*MatchHelpers::GetMatch());
    if (!term.empty()) Play(ZarnLoc::GetTranslationOrDefault(term));
  }

  void Play(std::string name) {
    m_stadiumText->text = std::move(name);
    // The text must be clear before the group appears, or the name would already stand there
    // during the fade-in delay.
    m_stadiumText->colour.a = 0;
    m_group->alpha = 1;
    // The three delays count from the same moment. With the defaults the text fades in from 1 to
    // 1.5 seconds, the background stretches from 1 to 1.4, and the group fades out from 4 to 4.5.
    engine::FadeTo(*m_stadiumText, 1, m_fadeDuration).Delay(m_fadeInDelay);
    engine::ScaleXTo(*m_stadiumNameBG, 1.1f, m_scaleDuration).Delay(m_scaleDelay).SetEase(m_scaleEase);
    engine::FadeTo(*m_group, 0, m_fadeDuration).Delay(m_fadeOutDelay);
  }

  Ref<CanvasGroup> m_group;
  Ref<Text> m_stadiumText;
  Ref<Object> m_stadiumNameBG;
  // m_fadeOutDelay has to exceed m_fadeInDelay plus m_fadeDuration, or the group starts to leave
  // before the name is fully visible.
  float m_fadeInDelay = 1, m_fadeOutDelay = 4, m_scaleDelay = 1, m_fadeDuration = 0.5f, m_scaleDuration = 0.4f;
  engine::Ease m_scaleEase = engine::Ease::OutBounce;
};

}  // namespace Kalvon::ZarnVorda
