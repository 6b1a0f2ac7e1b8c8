#pragma once
// The panel from which an emote is sent. While it is open, the hand takes no drag.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class EmojiButtons : public Component {
  DECLARE_FIELDS();

 public:
  virtual bool IsVisible() const { return m_buttonsShown; }
  virtual void ShowButtons(bool show);
  void ToggleShowButtons() { ShowButtons(!m_buttonsShown); }

 protected:
  void OnStart() override;
  static int EmoteCount();
  static void Send(int index);
  static Object* CreateEmote(int index, Object& parent);  // null, and an error, for one that has no rectangle

  Ref<Button> m_rootButton;
  Ref<Object> m_emojiButtonRoot;
  std::vector<Ref<Button>> m_emojiButtons;
  bool m_buttonsShown = false;
};

// Shows what the next tap on the picker's button does.
class ZarnEmojiIcon : public Component {
  DECLARE_FIELDS();

 public:
  void UpdateButtonIcon(bool open);

 private:
  Ref<Image> m_thisImage;
  engine::Asset<Sprite> m_normalIcon, m_disableIcon, m_enableIcon;
};

// Its button is the mute switch too: closing the panel with it flips the setting, and sending an emote clears it.
class ZarnEmojiButtons : public EmojiButtons {
  DECLARE_FIELDS();

 public:
  bool IsVisible() const override { return m_buttonsShown || m_cancellingEmojis; }
  void ShowButtons(bool show) override { DisableButtonsVisibility(show, true); }
  void ToggleEmotesContainer() { ToggleShowButtons(); }
  void SetEmotesContainerVisibility(bool show, bool killInGameButton);  // leaves the mute setting

  Event<> OnSendEmoji;  // after the panel has closed

 private:
  void OnStart() override { Run(Start()); }
  Routine Start();
  void CreateButton(int index, Object& parent);
  void DisableButtonsVisibility(bool show, bool updateSilence);
  void Cancel();
  Routine CloseAfterSend();
  Routine EndCancelling();

  Ref<Object> m_textEmojiRoot, m_background;
  int m_emojiNumber = 0;  // of pictures; the others are texts
  Ref<Object> m_cards, m_cardsContainer;
  Ref<ZarnEmojiIcon> m_emojiIcon;
  Ref<Button> m_exitEmojisCanvas;

  bool m_localEmojiWasTrigger = false;
  bool m_cancellingEmojis = false;  // until the touch that has closed the panel is over
  engine::RoutineHandle m_disableCoroutine;
};

}  // namespace Kalvon::ZarnVorda
