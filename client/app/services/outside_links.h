#pragma once
// Links that open the game from outside: "zarnvorda://open?command=rr/ID". The command runs at the main menu, if it
// is one that may come from outside.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class DeepLinkController : public base::Lifetime {
 public:
  DeepLinkController();
  ~DeepLinkController() { EndLifetime(); }

  const std::string& DeepLinkQuery() const { return m_deepLinkQuery; }  // of the last link, whatever became of it

 private:
  Task<> LinkActivated(std::string query, std::string command);

  std::string m_deepLinkQuery;
};

}  // namespace Kalvon::ZarnVorda
