#pragma once
// The game as the monkey gets it: a program without a display that can be ended and started again on the same files,
// whose link can fail, and whose log is watched.

#include <map>
#include <optional>

#include "client/app/core/client_program.h"
#include "platform/base/chance.h"
#include "platform/base/logger.h"
#include "platform/engine/drive/driver.h"
#include "support/console_process.h"
#include "support/temporary_folder.h"
#include "support/test_world.h"

namespace Kalvon::ZarnVorda {

enum class MonkeysPlayer {
  Established,
  Newcomer,  // meets the tutorial
  Rich,      // and finds an opponent online: a second process, which has a chance of its own
  Offline,
};

class ShakenGame {
 public:
  enum class Link { LosesRequests, LosesAnswers };

  ShakenGame(MonkeysPlayer player, unsigned seed);
  ~ShakenGame();

  engine::Driver& Driver() { return *m_driver; }  // another after every restart

  void Pass(double seconds);  // in long frames; starts the program again when it has quit
  void Restart(bool asNewPlayer = false);

  void BreakLink(Link link, double seconds);
  void MendLink() { m_linkIsBackAt = 0; }
  void CutSockets();

  std::vector<std::string> TakeExceptions() { return std::exchange(m_exceptions, {}); }
  std::map<std::string, int> complaints;  // errors and warnings; refusals and lost links bring them by right

 private:
  void Start();
  void Stop();
  void KeepOpponentInStep();
  void NoteException(std::string text);

  const MonkeysPlayer m_player;
  TemporaryFolder m_folder;  // before the seed could decide its name
  base::RepeatableRun m_repeatable;
  std::vector<std::string> m_exceptions;
  base::LogListener m_log;
  base::Subscription m_engineLog;

  std::int64_t m_utc = engine::Driver::kUsualStart;  // while the program is not running
  int m_profile = 0;
  Link m_link = Link::LosesRequests;
  std::int64_t m_linkIsBackAt = 0, m_linkFailedUntil = 0;  // the second also when it was mended sooner
  services::IBackend* m_server = nullptr;
  InterceptedBackend::Intercept m_intercept;

  std::optional<ClientProgram> m_program;
  std::optional<engine::Driver> m_driver;
  std::optional<ConsoleProcess> m_opponent;
  std::int64_t m_opponentsTime = 0;
};

}  // namespace Kalvon::ZarnVorda
