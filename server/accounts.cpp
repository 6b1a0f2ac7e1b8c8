#include "server/accounts.h"

#include "platform/base/clock.h"
#include "platform/base/text.h"
#include "server/ledger.h"
#include "server/sessions.h"

namespace server {
namespace {

using services::IdentityProvider;

constexpr std::string_view DeviceProvider = "device";
constexpr std::string_view LocalTokenStart = "local-";
constexpr std::size_t ShortestPassword = 6;
constexpr std::int64_t CodeLifeMs = 10 * base::MinuteMs;
constexpr int CodeTries = 5;
constexpr std::int64_t PasswordEveryMs = 10'000;
constexpr int PasswordsAtOnce = 5;

std::string ProviderName(IdentityProvider provider) {
  constexpr const char* Names[] = {"google", "facebook", "apple"};
  return Names[static_cast<int>(provider)];
}

// A way into an account besides the password.
struct Identity {
  std::string provider;
  std::string hash;
  std::string display;
};

Identity DeviceIdentity(Call& call, const std::string& customId) {
  CheckText("customId", customId);
  if (base::IsBlank(customId)) RefuseArgument("customId");
  return {std::string(DeviceProvider), call.world.secrets.Hash("device " + customId), ""};
}

Identity SocialIdentity(Call& call, IdentityProvider provider, const std::string& token) {
  CheckText("token", token);
  if (!token.starts_with(LocalTokenStart) || token == LocalTokenStart) {
    Fail(ErrorCode::InvalidCredentials, "The provider does not know the token");
  }
  std::string name = token.substr(LocalTokenStart.size());
  return {ProviderName(provider), call.world.secrets.Hash(ProviderName(provider) + ' ' + name), name};
}

std::string HolderOf(Call& call, const Identity& identity) {
  return Text(call.db.Cell("SELECT player FROM identities WHERE provider = ? AND subject_hash = ?",
                           {identity.provider, identity.hash}));
}

void LinkTo(Call& call, const Identity& identity, const std::string& player) {
  call.db.Run("INSERT OR REPLACE INTO identities (provider, subject_hash, player, display) VALUES (?, ?, ?, ?)",
              {identity.provider, identity.hash, player, identity.display});
}

bool HasIdentityOf(Call& call, const std::string& provider) {
  return call.db.Has("SELECT 1 FROM identities WHERE player = ? AND provider = ?", {call.playerId, provider});
}

bool HasUserName(Call& call) {
  return call.db.Has("SELECT 1 FROM players WHERE id = ? AND user_name NOT NULL", {call.playerId});
}

void FailUnlessRemoved(std::int64_t links) {
  if (links == 0) Fail(ErrorCode::NotLinked, "The account has no such link");
}

std::string NormalAddress(std::string_view email) {
  CheckText("email", email);
  std::string address = base::ToLower(base::Trim(email));
  std::vector<std::string_view> parts = base::Split(address, '@');
  if (parts.size() != 2 || parts[0].empty() || parts[1].empty() || !LengthOfName(address)) RefuseArgument("email");
  return address;
}

bool IsAddressTaken(Call& call, const std::string& address) {
  return call.db.Has("SELECT 1 FROM players WHERE email = ?", {address});
}

// A link has a few passwords at once and then one from time to time. The wait is its own: whatever others try, an owner
// gets into his account. A try counts when its result is there, for which the request may be made several times.
template <class Work>
auto WithPassword(Call& call, Work work) {
  std::int64_t now = base::SteadyNow();
  std::int64_t& paid = call.world.visits[call.link].passwordsPaid;
  if (paid > now + (PasswordsAtOnce - 1) * PasswordEveryMs) {
    Fail(ErrorCode::InvalidCredentials, "Too many passwords. Wait ten seconds, then try again");
  }
  auto result = work(call.world.secrets);
  paid = std::max(paid, now) + PasswordEveryMs;
  return result;
}

bool IsPassword(Call& call, const std::string& password, const Value& hash) {
  return WithPassword(call, [&](Secrets& secrets) { return secrets.IsPassword(password, Text(hash)); });
}

void SetCredentials(Call& call, const std::string& player, std::string_view userName, std::string_view email,
                    const std::string& password) {
  CheckText("userName", userName);
  userName = base::Trim(userName);
  if (LengthOfName(userName).value_or(0) == 0) RefuseArgument("userName");
  std::string address = NormalAddress(email);
  if (password.size() < ShortestPassword || password.size() > LongText) RefuseArgument("password");
  if (IsAddressTaken(call, address) || call.db.Has("SELECT 1 FROM players WHERE user_name = ?", {userName})) {
    Fail(ErrorCode::NameOrEmailTaken, "The user name or the e-mail address is taken");
  }
  const std::string hash = WithPassword(call, [&](Secrets& secrets) { return secrets.HashPassword(password); });
  call.db.Run("UPDATE players SET user_name = ?, email = ?, password_hash = ? WHERE id = ?",
              {userName, address, hash, player});
}

// Whoever has lost the answer asks again.
bool HasCredentials(Call& call, std::string_view userName, std::string_view email, const std::string& password) {
  Value row = call.db.Row("SELECT password_hash FROM players WHERE id = ? AND user_name = ? AND email = ?",
                          {call.playerId, base::Trim(userName), NormalAddress(email)});
  return !row.IsNone() && IsPassword(call, password, row["password_hash"]);
}

std::string NewAccount(Call& call) {
  std::string id = RandomHex(8);
  Player::Create(call.world, id, PlayerKind::Human, Player::NewDocument(call.world));
  return id;
}

services::AccountInfo GetAccountInfo(Call& call) {
  Value row = call.db.Row("SELECT user_name, email, title_id FROM players WHERE id = ?", {call.playerId});
  services::AccountInfo info;
  info.accountId = call.playerId;
  info.userName = Text(row["user_name"]);
  info.privateEmail = Text(row["email"]);
  info.titlePlayerId = Text(row["title_id"]);
  for (const Value& identity : call.db.Rows("SELECT * FROM identities WHERE player = ?", {call.playerId})) {
    std::string provider = Text(identity["provider"]), name = Text(identity["display"]);
    std::string id = Text(identity["subject_hash"]).substr(0, 16);
    if (provider == DeviceProvider) info.hasCustomId = true;
    if (provider == ProviderName(IdentityProvider::Google)) info.google = {id, name + "@mail.invalid"};
    if (provider == ProviderName(IdentityProvider::Facebook)) info.facebook = {id, name};
    if (provider == ProviderName(IdentityProvider::Apple)) info.apple = {id};
  }
  return info;
}

services::SignIn OpenSession(Call& call, const std::string& player) {
  if (player.empty()) Fail(ErrorCode::AccountNotFound, "There is no such account");
  FailIfBanned(call.world, player);
  call.playerId = player;
  call.world.SpeaksFor(call.link, player);
  call.world.NoteLastSeen(player);
  return {.accountId = player,
          .sessionTicket = IssueToken(call.world, TokenKind::SessionTicket, player),
          .entityToken = IssueToken(call.world, TokenKind::EntityToken, player),
          .entity = EntityOf(call.world, player),
          .accountInfo = GetAccountInfo(call),
          .treatment = {}};
}

services::SignIn SignInWithCustomId(Call& call, const std::string& customId, bool createAccount) {
  Identity device = DeviceIdentity(call, customId);
  if (createAccount && HolderOf(call, device).empty()) LinkTo(call, device, NewAccount(call));
  return OpenSession(call, HolderOf(call, device));
}

services::SignIn SignInWithEmail(Call& call, const std::string& email, const std::string& password) {
  Value row = call.db.Row("SELECT id, password_hash FROM players WHERE email = ?", {base::Trim(email)});
  if (row.IsNone() || !IsPassword(call, password, row["password_hash"])) {
    Fail(ErrorCode::InvalidCredentials, "The e-mail address or the password is wrong");
  }
  return OpenSession(call, Text(row["id"]));
}

services::SignIn SignInWithIdentity(Call& call, IdentityProvider provider, const std::string& token) {
  return OpenSession(call, HolderOf(call, SocialIdentity(call, provider, token)));
}

services::SignIn RegisterUser(Call& call, const std::string& userName, const std::string& email,
                              const std::string& password) {
  std::string player = NewAccount(call);
  SetCredentials(call, player, userName, email, password);
  return OpenSession(call, player);
}

Nothing AddUserNameAndPassword(Call& call, const std::string& userName, const std::string& email,
                               const std::string& password) {
  if (!HasUserName(call)) {
    SetCredentials(call, call.playerId, userName, email, password);
  } else if (!HasCredentials(call, userName, email, password)) {
    Fail(ErrorCode::WrongState, "The account already has a user name");
  }
  return {};
}

Value GetPlayerProfile(Call& call, const std::string& accountId) {
  Value profile = call.db.Row("SELECT id AS PlayerId, alias AS DisplayName FROM players WHERE id = ?",
                              {accountId.empty() ? call.playerId : accountId});
  if (profile.IsNone()) Fail(ErrorCode::AccountNotFound, "There is no such account");
  return profile;
}

Nothing LinkCustomId(Call& call, const std::string& customId, bool force) {
  Identity device = DeviceIdentity(call, customId);
  std::string holder = HolderOf(call, device);
  if (!holder.empty() && holder != call.playerId && !force) {
    Fail(ErrorCode::LinkedIdentifierAlreadyClaimed, "The device belongs to another account");
  }
  LinkTo(call, device, call.playerId);
  return {};
}

Nothing UnlinkCustomId(Call& call, const std::string& customId) {
  Identity device = DeviceIdentity(call, customId);
  FailUnlessRemoved(call.db.Run("DELETE FROM identities WHERE provider = ? AND subject_hash = ? AND player = ?",
                                {device.provider, device.hash, call.playerId}));
  if (!HasUserName(call) && !call.db.Has("SELECT 1 FROM identities WHERE player = ?", {call.playerId})) {
    Fail(ErrorCode::WrongState, "This is the last way into the account");
  }
  return {};
}

Nothing LinkIdentity(Call& call, IdentityProvider provider, const std::string& token) {
  Identity identity = SocialIdentity(call, provider, token);
  std::string holder = HolderOf(call, identity);
  if (holder == call.playerId) return {};
  if (!holder.empty()) Fail(ErrorCode::LinkedAccountAlreadyClaimed, "The identity belongs to another account");
  if (HasIdentityOf(call, identity.provider)) Fail(ErrorCode::WrongState, "The account has another identity there");
  LinkTo(call, identity, call.playerId);
  return {};
}

// Also when it is the last way into the account: who moves his identity to another player has been warned.
Nothing UnlinkIdentity(Call& call, IdentityProvider provider) {
  FailUnlessRemoved(
      call.db.Run("DELETE FROM identities WHERE provider = ? AND player = ?", {ProviderName(provider), call.playerId}));
  return {};
}

// The folder "outbox" is this machine's mailbox, and the one place where a code is written.
Reply MailCode(Call& call, const std::string& address, std::string_view purpose) {
  std::int64_t now = base::SteadyNow();
  MailedCode mailed{100'000 + RandomBelow(900'000), address, now + CodeLifeMs, CodeTries};
  KeepFile(call.world.stateFolder / "outbox", fmt::format("{}-{}.txt", base::UtcNow(), RandomHex(4)),
           fmt::format("To: {}\nSubject: Your code\n\nEnter this code within ten minutes to {} your account:\n\n{}\n",
                       address, purpose, mailed.code));
  std::erase_if(call.world.mailedCodes, [&](const auto& other) { return other.second.expires + CodeLifeMs < now; });
  call.world.mailedCodes[call.session] = mailed;
  return {};
}

Reply SendRegisterValidationCode(Call& call, const Arguments& arguments) {
  std::string address = NormalAddress(arguments.Text("email"));
  if (IsAddressTaken(call, address)) Refuse(Code::FORBIDDEN, "This e-mail address is already in use");
  return MailCode(call, address, "register");
}

Reply SendRecoverValidationCode(Call& call, const Arguments& arguments) {
  std::string address = NormalAddress(arguments.Text("email"));
  if (!IsAddressTaken(call, address)) Refuse(Code::NOT_FOUND, "No account has this e-mail address");
  return MailCode(call, address, "recover");
}

// The client makes the account's password of the secret, so that the mailed code is what opens the account.
Reply VerifyValidationCode(Call& call, const Arguments& arguments) {
  std::int64_t code = arguments.Integer("code");
  auto pending = call.world.mailedCodes.find(call.session);
  if (pending == call.world.mailedCodes.end()) Refuse(Code::NOT_FOUND, "No code has been sent");
  MailedCode& mailed = pending->second;
  if (mailed.triesLeft == 0 || base::SteadyNow() > mailed.expires) Refuse(Code::GONE, "The code has expired");
  --mailed.triesLeft;
  if (code != mailed.code) Refuse(Code::NOT_ACCEPTABLE, "The code is wrong");
  std::string secret = call.world.secrets.Hash("address " + mailed.address);
  call.world.mailedCodes.erase(pending);
  return ReplyWith({{"secret", secret}});
}

Reply ResolveAccountLinkReward(Call& call, const Arguments&) {
  Player& me = call.Me();
  bool secured = HasUserName(call) || HasIdentityOf(call, ProviderName(IdentityProvider::Google)) ||
                 HasIdentityOf(call, ProviderName(IdentityProvider::Facebook));
  if (!secured) return ReplyWithProfile(me, {{"success", false}, {"error", "Account not secured"}});
  if (!Once(me, "account link")) return ReplyWithProfile(me, {{"success", false}, {"error", "Already rewarded"}});
  Value rewards = ToList(OpenBundle(me, Text(call.world.content.Live()["accountLinkReward"])));
  return ReplyWithProfile(me, {{"success", true}, {"rewards", rewards}});
}

Reply ConnectAccountAchievement(Call& call, const Arguments& arguments) {
  std::string provider = base::ToLower(arguments.Text("account"));
  if (provider == DeviceProvider || !HasIdentityOf(call, provider)) {
    Refuse(Code::NOT_FOUND, "The account is not linked");
  }
  if (!Once(call.Me(), "connect " + provider)) return {Value::List()};
  return {ToList(OpenBundle(call.Me(), Text(call.world.content.Live()["connectAccountReward"])))};
}

}  // namespace

Routes AccountRoutes() {
  return {Handle(op::SignInWithCustomId, SignInWithCustomId),
          Handle(op::SignInWithEmail, SignInWithEmail),
          Handle(op::SignInWithIdentity, SignInWithIdentity),
          Handle(op::RegisterUser, RegisterUser),
          Handle(op::AddUserNameAndPassword, AddUserNameAndPassword),
          Handle(op::GetAccountInfo, GetAccountInfo),
          Handle(op::GetPlayerProfile, GetPlayerProfile),
          Handle(op::LinkCustomId, LinkCustomId),
          Handle(op::UnlinkCustomId, UnlinkCustomId),
          Handle(op::LinkIdentity, LinkIdentity),
          Handle(op::UnlinkIdentity, UnlinkIdentity)};
}

NamedRequests AccountRequests() {
  return {{"sendRegisterValidationCode", NamedRequest::Script, SendRegisterValidationCode},
          {"sendRecoverValidationCode", NamedRequest::Script, SendRecoverValidationCode},
          {"verifyValidationCode", NamedRequest::Script, VerifyValidationCode},
          {"ResolveAccountLinkReward", NamedRequest::Script, ResolveAccountLinkReward},
          {"ConnectAccountAchievement", NamedRequest::Script, ConnectAccountAchievement}};
}

}  // namespace server
