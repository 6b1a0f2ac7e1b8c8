#pragma once
// The players as the intro of a match presents them.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// Its content hangs on the far edge of its own rectangle, so the banner moves when that rectangle's height changes.
class ZarnPlayerMatchInfoUI : public Component {
  DECLARE_FIELDS();

 public:
  using Completion = std::function<void()>;

  void SetUserAlias(std::string_view alias) { m_userAlias->text = alias; }
  void SetLeagueName(std::string_view name) { m_leagueName->text = name; }
  void SetLevelExperience(int level) { m_levelExperience->text = std::to_string(level); }
  void SetReceivingBanner(std::string_view text) { m_receivingBannerText->text = text; }
  void SetFavoriteTeam(const std::string& teamId);
  void SetColorFavoriteTeam(Colour colour) { m_favoriteTeamBackground->colour = colour; }

  void ShowContent(Completion onCompleted = {}) { SetContentSize(m_sizeContent, std::move(onCompleted)); }
  void ShowReceiving(Completion onCompleted = {});
  void MoveContentToCenter(Completion onCompleted = {});
  void Reset();

 private:
  void OnEnable() override { Reset(); }
  void OnDisable() override { Reset(); }

  void SetContentSize(float sizeY, Completion onCompleted = {});
  void SetContentReceivingSize(float sizeY, Completion onCompleted = {});
  void SetMoveContentSize(float sizeY, Completion onCompleted = {});
  void Play(engine::Tween move, Completion onCompleted) const;

  Ref<Text> m_userAlias, m_leagueName, m_levelExperience, m_receivingBannerText;
  Ref<Image> m_favoriteTeam, m_favoriteTeamBackground;
  float m_posYDefaultBase = -125;
  Ref<Rect> m_content;
  float m_sizeDefaultContent = 225, m_sizeContent = 600, m_sizeReceiving = 670;
  float m_durationShowContent = 0.25f;
  engine::Ease m_movementDownEase = engine::Ease::Linear;
  Ref<Rect> m_contentReceiving;
  float m_sizeDefaultContentReceiving = 120;
};

// The names of both teams on a stadium's screen.
class StadiumScreen : public Component {
  DECLARE_FIELDS();

  void OnStart() override;

  Ref<Text> m_localText, m_rivalText;
};

}  // namespace Kalvon::ZarnVorda
