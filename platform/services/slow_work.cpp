/*
 * Runs one piece of work at a time on another thread and gives each result out once, to the next
 * request with its key.
 */
#include "platform/services/slow_work.h"

namespace services {

std::string SlowWork::ResultOf(const std::string& key, std::function<std::string()> work) {
  constexpr std::size_t MostResults = 256;  // whose link has ended fetches none
  if (m_running.valid() && m_running.wait_for(std::chrono::seconds(0)) == std::future_status::ready) {
    if (m_results.size() >= MostResults) m_results.clear();
    m_results.insert_or_assign(m_key, m_running.get());
  }
  if (auto result = m_results.extract(key)) return std::move(result.mapped());
  // While another key's work runs, this one is not queued; a later try starts it.
  if (!m_running.valid()) {
    m_key = key;
    m_running = std::async(std::launch::async, std::move(work));
  }
  throw NotYet();
}

}  // namespace services
