#pragma once
// Changes of the player's alias, avatar and custom data. Each tells of its request and then of the result.

#include "platform/base/event.h"
#include "sdk/core/command.h"
#include "sdk/gamedata/response_code.h"

namespace Kalvon::SDK {

// Code, alias, success, error message.
using AliasResultEvent = base::Event<ResponseCode, const std::string&, bool, const std::string&>;

bool ValidAlias(std::string_view alias);  // not blank, and three characters at least

class CommandSetAliasDef : public CommandDef {
 public:
  base::Task<> Execute(std::string alias, std::string language);
  base::Event<const std::string&> OnSetAliasRequest;
  AliasResultEvent OnSetAliasResult;
};

class CommandPaySetAliasDef : public CommandDef {
 public:
  base::Task<> Execute(std::string alias, std::string language);
  base::Event<const std::string&> OnPaySetAliasRequest;
  AliasResultEvent OnPaySetAliasResult;
};

class CommandSetAvatarDef : public CommandDef {
 public:
  base::Task<> Execute(std::string newAvatar);
  base::Event<const std::string&> OnSetAvatarRequest;
  base::Event<const std::string&, bool, const std::string&> OnSetAvatarResult;  // avatar, success, message
};

class CommandSetCustomDataDef : public CommandDef {
 public:
  base::Task<> Execute(base::Value newCustomData);
  base::Event<const base::Value&> OnSetCustomDataRequest;
  base::Event<bool, const std::string&> OnSetCustomDataResult;  // success, message
};

}  // namespace Kalvon::SDK
