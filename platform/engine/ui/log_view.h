#pragma once
// The engine's log over everything, for developers.

#include <deque>
#include <mutex>
#include <string>

#include "platform/engine/core/fields.h"

namespace engine {

class LogView : public Component {
  DECLARE_FIELDS();

 public:
  int lines = 200;

 private:
  void OnEnable() override;
  void OnDisable() override;
  void OnLateFrame() override;

  std::mutex m_mutex;  // lines come from any thread
  std::deque<std::string> m_lines;
  bool m_changed = false;
  Subscription m_logged;
  Ref<Object> m_screen;
};

}  // namespace engine
