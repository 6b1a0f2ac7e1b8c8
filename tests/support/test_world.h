/*
 * Gives a test its own view of the data and a place to step in before the server. MirrorData fills
 * a folder with links, and EditMirroredData replaces a single link by a changed file, so the
 * shipped data stay as they are. InterceptedBackend offers each request to a function first and
 * hands it to the server if that gives no answer.
 */
#pragma once
// What a test may change around a started app: its copy of the data, and the server's answers.

#include <filesystem>
#include <functional>

#include "platform/base/file.h"
#include "platform/base/json_tools.h"
#include "platform/services/hub.h"

// Links to the shipped data, one for each file of the folders that a test may change.
inline void MirrorData(const std::filesystem::path& copy) {
  namespace fs = std::filesystem;
  fs::create_directories(copy);
  for (const fs::path& entry : fs::directory_iterator(DATA_FOLDER)) {
    fs::path name = entry.filename();
    if (name != "backend" && name != "gamedata" && name != "profiles") {
      fs::create_symlink(entry, copy / name);
      continue;
    }
    fs::create_directory(copy / name);
    for (const fs::path& file : fs::directory_iterator(entry)) fs::create_symlink(file, copy / name / file.filename());
  }
}

inline void EditMirroredData(const std::filesystem::path& file, const std::function<void(base::Value&)>& edit) {
  // A folder that is itself a link leads straight into the shipped data, so an edit there is
  // refused, as is one of a file that does not exist.
  if (std::filesystem::is_symlink(file.parent_path()) || !std::filesystem::exists(file)) {
    throw std::invalid_argument("This test has no copy of " + file.string());
  }
  base::Value content = base::DeserializeObject(base::ReadFile(file).value());
  edit(content);
  // The link has to go first: writing through it would change the shipped file.
  std::filesystem::remove(file);
  base::WriteFile(file, base::WriteJson(content));
}

// A key without a value is removed.
inline void ChangeMirroredSettings(const std::filesystem::path& copy, const base::Value& settings) {
  EditMirroredData(copy / "backend/settings.json", [&](base::Value& all) {
    for (const auto& [key, value] : settings.Entries()) value.IsNone() ? all.Erase(key) : all.Set(key, value);
  });
}

class InterceptedBackend : public services::IBackend {
 public:
  using Intercept = std::function<std::optional<services::Outcome<base::Value>>(const services::Request&)>;

  InterceptedBackend(std::unique_ptr<IBackend> server, const Intercept& intercept)
      : m_server(std::move(server)), m_intercept(intercept) {}

  IBackend& Server() const { return *m_server; }

  services::Outcome<base::Value> Serve(const services::Request& request) override {
    auto answer = m_intercept ? m_intercept(request) : std::nullopt;
    return answer ? std::move(*answer) : m_server->Serve(request);
  }
  void LinkClosed(services::LinkId link) override { m_server->LinkClosed(link); }
  std::optional<std::int64_t> DoDueWork() override { return m_server->DoDueWork(); }
  std::optional<std::string> OwnerOfRealtimeToken(const std::string& token) override {
    return m_server->OwnerOfRealtimeToken(token);
  }
  std::vector<services::LinkId> LinksOf(const std::string& accountId) override { return m_server->LinksOf(accountId); }

 private:
  std::unique_ptr<IBackend> m_server;
  // A reference, so it must outlive this backend; a function that is set or cleared later counts
  // from the next request on.
  const Intercept& m_intercept;
};
