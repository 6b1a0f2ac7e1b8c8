#pragma once
// The small pictures that players send each other. An emote is known by its number in the app's collection, whose
// entries serve as bubble, as button of the picker and as chat message.

#include "client/app/core/singleton.h"

namespace Kalvon::SDK {
class MatchTeamMember;
}

namespace Kalvon::ZarnVorda {

class Emoji : public Component {
  DECLARE_FIELDS();

 public:
  void EmojiPlayed();
  Event<> EventEmojiDestroyed;

 protected:
  bool m_addAutoDestroy = true;
  float m_destroyTime = 1;

 private:
  void OnDestroy() override { EventEmojiDestroyed.Raise(); }

  std::vector<Ref<engine::Animator>> m_onPlayBehaviorsToEnable;
  std::vector<Ref<Object>> m_onPlayTransformsToShow;
};

class ZarnEmoji : public Emoji {
  DECLARE_FIELDS();

 public:
  void EmojiPlayed(const SDK::MatchTeamMember& member, bool autodestroy);
  void ChatEmoji(bool isOwnUser);
  Button* GetButton() const { return m_button.Get(); }

 private:
  Ref<Object> m_userEmoji, m_rivalEmoji, m_userEmojiStaticContainer;
  Ref<Button> m_button;
};

class EmojiCollection : public engine::DataAsset {
  DECLARE_FIELDS();

 public:
  const std::vector<engine::Asset<engine::Template>>& DataList() const { return m_emojiData; }
  engine::Asset<engine::Template> GetEmojiByIndex(int index) const;  // null beyond them

 private:
  std::vector<engine::Asset<engine::Template>> m_emojiData;
};

// One bubble for each side; an emote that finds its side taken is dropped.
class EmojiController : public MonoSingleton<EmojiController> {
  DECLARE_FIELDS();

 public:
  static engine::Asset<engine::Template> GetEmoji(int index);  // null for an unknown number

  void ShowLocalUserEmoji(int emojiIndex);  // also while muted
  void ShowRemoteUserEmoji(const SDK::MatchTeamMember& member, int emojiIndex);

 protected:
  void OnSingletonAwake() override;
  virtual Ref<Object> GetLocalTeamPosition() const { return m_localTeamPosition; }
  virtual void Play(Object& bubble, const SDK::MatchTeamMember& member);

  Ref<Object> m_localTeamPosition, m_opposingTeamPosition;
  Ref<engine::Toggle> m_emojiToggle;

 private:
  void TryPlayEmoji(int emojiIndex, const SDK::MatchTeamMember& member);

  Ref<Object> m_localTeamEmoji, m_opposingTeamEmoji;
};

class ZarnEmojiController : public EmojiController {
  DECLARE_FIELDS();

  void OnSingletonAwake() override;
  Ref<Object> GetLocalTeamPosition() const override;
  void Play(Object& bubble, const SDK::MatchTeamMember& member) override;
  bool HaveObstruction() const;

  Ref<Object> m_localTeamPositionNoObstructions;
  std::vector<Ref<Object>> m_obstructionObjects;
};

}  // namespace Kalvon::ZarnVorda
