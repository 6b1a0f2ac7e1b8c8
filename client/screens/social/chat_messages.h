/*
 * Declares the message views that the chat controller copies from its templates, one family for
 * each kind of message. The root class fixes the order of filling and offers date, role, content
 * and base data as virtual steps, while the alias lookups are shared by its descendants. Emoji and
 * news views add a step of their own, placing the emoji or finding the name, before the common
 * filling.
 */
#pragma once
// The views of the chat's messages: text, pinned, emoji, and news of the clan. Card requests are in chat_donation.h.

#include "client/engine.h"
#include "sdk/social/chat_records.h"

namespace Kalvon::SDK {
class Clan;
struct ClanMember;
}  // namespace Kalvon::SDK

namespace Kalvon::ZarnVorda {

class ClanChatUIController;

// Each of its texts may be absent.
class ClanChatMessageUIElement : public Component {
 public:
  enum class DateStyle { FullDate, TimeSpan };

  DECLARE_FIELDS();

 public:
  // Both references are kept in the view for later lookups. Calling it again on the same view
  // replaces the former message.
  virtual void Setup(std::shared_ptr<SDK::Clan> clanReference, const SDK::ChatMessage& message,
                     ClanChatUIController& controller);
  virtual std::string GetDateString(std::int64_t unixTimeStamp) const;

  // Lets the controller tell whether a view has really taken a given message.
  std::int64_t MessageId() const { return id; }

  // Read by the base GetDateString; the override that shows elapsed time does not look at it.
  DateStyle dateStype = DateStyle::FullDate;

 protected:
  virtual void SetBaseData(std::int64_t timeTs);
  virtual void SetRole(const std::string& role);
  virtual void SetContent(const std::string& message);

  // Answers at once from the member list, without a request.
  std::optional<std::string> AliasOfMember(std::string_view playerId) const;
  Task<std::optional<std::string>> LoadAlias(std::string playerId);  // through the chat's cache

  Ref<Text> txtName, txtRole, txtDate, txtMessage;
  Ref<ClanChatUIController> m_clanChatUiController;
  std::int64_t id = 0;
  // Also the mark by which a late name is matched to the message now shown.
  std::string senderId;
  // Has to be set before SetBaseData, which reads it without a null test.
  std::shared_ptr<SDK::Clan> clan;

 private:
  void ShowDate(std::int64_t timeTs);
  Task<> ShowNameOfFormerMember();
};

class ZarnClanChatMessageUIElement : public ClanChatMessageUIElement {
  DECLARE_FIELDS();

 public:
  std::string GetDateString(std::int64_t unixTimeStamp) const override;

 private:
  void SetRole(const std::string& role) override;

  // The role's name is appended, so "admin" is looked up as "Social/role_admin".
  std::string m_roleLocKey = "Social/role_";
};

// "TITLE<br>TEXT", or the text alone.
class ZarnClanChatMessageUIElementAdminPinned : public ZarnClanChatMessageUIElement {
  DECLARE_FIELDS();

 public:
  // Runs the common filling first, then sets the parts that depend on the admin state.
  void Setup(std::shared_ptr<SDK::Clan> clanReference, const SDK::ChatMessage& message,
             ClanChatUIController& controller) override;

 private:
  void SetContent(const std::string& message) override;

  Ref<Button> m_disableBtn;
  Ref<Text> m_txtTitle;
};

class ClanChatEmojiMessageUIElement : public ClanChatMessageUIElement {
  DECLARE_FIELDS();

 public:
  // The entry point for emoji messages in place of Setup, which it calls last. Calling Setup
  // directly would leave emojiRoot without an emoji.
  void SetupEmojiMessage(std::shared_ptr<SDK::Clan> clanReference, const SDK::ChatMessage& message,
                         const engine::Template& emoji, ClanChatUIController& controller);

 protected:
  // Called before the message's fields are filled, so an override must rely on its arguments and
  // not on senderId.
  virtual void OnEmojiPlaced(Object& /*emoji*/, bool /*isOwnUser*/) {}

 private:
  Ref<Object> emojiRoot;
};

class ZarnClanChatEmojiMessageUIElement : public ClanChatEmojiMessageUIElement {
  DECLARE_FIELDS();

  void OnEmojiPlaced(Object& emoji, bool isOwnUser) override;
  void SetBaseData(std::int64_t timeTs) override;
};

// A name, and beside it one view for each kind of news.
class ClanSystemMessageUIElement : public ClanChatMessageUIElement {
  DECLARE_FIELDS();

 public:
  void Setup(std::shared_ptr<SDK::Clan> clanReference, const SDK::ChatMessage& message,
             ClanChatUIController& controller) override;

 protected:
  using Code = SDK::ChatCustomMessageTypes::SystemMessageTypes;

  // The result decides whether Setup goes on to look up the name.
  virtual bool DisableMessages();  // false when one of them is missing
  virtual std::string LoadingText() const { return "Loading..."; }
  virtual std::string UnknownPlayerText() const { return "A player"; }
  // Runs when the name is settled, which may be after a load. The base then does the common
  // filling, and an override that skips it must write everything it needs.
  virtual void ShowNews(Code code, const std::string& name, const SDK::ChatMessage& message);

  // Also carries the loading text while the name is on its way.
  Ref<Text> m_playerName;

 private:
  Task<> SetupAsync(SDK::ChatMessage message);

  Ref<Object> m_groupUpdate, m_groupNewAdmin, m_groupPlayerJoin, m_groupPlayerKicked, m_groupPlayerLeave;
};

// One line in the player's language, which needs none of those views.
class ZarnClanSystemMessageUIElement : public ClanSystemMessageUIElement {
  DECLARE_FIELDS();

  // Answers true without a look at the views, since the check in the base would otherwise stop the
  // message.
  bool DisableMessages() override { return true; }
  std::string LoadingText() const override;
  std::string UnknownPlayerText() const override;
  void ShowNews(Code code, const std::string& name, const SDK::ChatMessage& message) override;

  // The placeholder must stay in the template, in exactly this form, or the name is not put in.
  std::string m_playerTextStyleTemplate = R"(<font="Poppins-Bold SDF">[{PLAYERNAME}]</font>)";
  std::string m_messageTextStyleTemplate = R"(<font="Poppins-Medium SDF">[{MESSAGE}]</font>)";
};

}  // namespace Kalvon::ZarnVorda
