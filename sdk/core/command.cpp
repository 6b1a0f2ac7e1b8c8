/*
 * Makes command objects from table rows, checks their argument count, runs them and prints their
 * help. Create sets the row and the core after construction, so a command's constructor can use
 * neither. The row is held by pointer and must outlive the command.
 */
#include "sdk/core/command.h"

#include "platform/base/logger.h"
#include "platform/base/text.h"

namespace Kalvon::SDK {

std::vector<std::string_view> CommandInfo::Words() const { return base::Split(cmd, ' '); }

std::unique_ptr<CommandDef> CommandDef::Create(const CommandInfo& info, Core& core) {
  std::unique_ptr<CommandDef> command = info.action.m_create();
  command->m_info = &info;
  command->m_core = &core;
  return command;
}

bool CommandDef::CheckArgs(const Arguments& args) const {
  bool tooFew = args.Count() < m_info->minArgsCount;
  // With 0 needed and 1 optional, one argument passes and two are too many.
  if (!tooFew && args.Count() <= m_info->minArgsCount + m_info->optArgsCount) return true;
  base::Logger::LogError("{} - {} arguments", args.Text(0), tooFew ? "Not enough" : "Too many");
  ShowDetailedHelp();
  return false;
}

base::Task<> CommandDef::Run(Arguments args) {
  try {
    std::optional<base::Task<>> work = m_info->action.m_run(*this, args);
    // Awaited inside the try, so BadArguments from a task is caught too.
    if (work) co_await *work;
  } catch (const BadArguments&) {  // the player has been told
  }
}

void CommandDef::ShowQuickHelp() const { base::Logger::Log("{}: {}", m_info->Name(), m_info->description); }

void CommandDef::ShowDetailedHelp() const {
  ShowQuickHelp();
  if (!m_info->sampleUsage.empty()) base::Logger::Log("Sample: {}", m_info->sampleUsage);
  if (m_info->Name() != m_info->cmd) base::Logger::Log("Aliases: {}", base::Replace(m_info->cmd, " ", ", "));
}

}  // namespace Kalvon::SDK
