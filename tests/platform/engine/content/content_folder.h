/*
 * Gives each test its own data folder and an engine that runs on it, without drawing or sound. A
 * test first writes its files, then asks for content or steps frames, and the first such call
 * starts the engine. Frames advance only through Step, which lets background work finish
 * beforehand, so loads complete after a predictable number of frames. Whatever is logged above the
 * plain kind is gathered until the test takes it.
 */
#pragma once
// An engine whose content a test writes itself.

#include <gtest/gtest.h>

#include <filesystem>
#include <string>
#include <vector>

#include "platform/base/file.h"
#include "platform/base/main_queue.h"
#include "platform/base/random_id.h"
#include "platform/engine/content/content.h"
#include "platform/engine/core/frame.h"

namespace engine {

// A data folder that goes with its test.
class ContentFiles {
 public:
  ContentFiles() {
    std::filesystem::create_directories(m_folder);
    // The fonts come from the real data folder through a link. Removing the test folder deletes
    // the link and not its target.
    std::filesystem::create_directory_symlink(DATA_FOLDER "/fonts", m_folder / "fonts");
  }
  ~ContentFiles() { std::filesystem::remove_all(m_folder); }
  ContentFiles(const ContentFiles&) = delete;

  const std::filesystem::path& Folder() const { return m_folder; }
  void Write(const std::string& file, std::string_view text) { base::WriteFile(m_folder / "content" / file, text); }
  void WriteCatalogue(std::string_view text) { base::WriteFile(m_folder / "catalog.xml", text); }

 private:
  std::filesystem::path m_folder = std::filesystem::temp_directory_path() / ("content_" + base::NewRandomId());
};

// The files are a base class and the engine is a member, so at the end the engine goes first and
// its folder is removed afterwards.
class ContentFolder : public testing::Test, protected ContentFiles {
 protected:
  // The first call starts the engine, so the files must stand.
  void Step(int frames = 1) {
    Start();
    for (int i = 0; i < frames; ++i) {
      // Loads work in the background. Waiting here makes their results ready for this frame, so
      // tests count frames instead of time.
      base::MainQueue::WaitForWorkers();
      m_engine->Step(0.1);
    }
  }
  void Start() {
    if (!m_engine) m_engine.emplace(Options{.data = Folder(), .drawing = Drawing::None, .sound = false});
  }

  template <class T>
  Asset<T> Loaded(std::string address) {
    Start();
    Load<T> load = Content::Get<T>(std::move(address));
    // Five frames bound the wait, so a load that hangs fails its test instead of blocking it.
    for (int i = 0; i < 5 && !load.Done(); ++i) Step();
    return load.Result();
  }
  // A live copy of a template that the test writes.
  Object& Made(std::string_view xml) {
    Write("made.xml", xml);
    // The handle keeps the template alive until the copy has been made from it.
    auto loaded = Loaded<Template>("made");
    return Copy(*loaded->root);
  }

  // Taking also empties the list, so a later check sees only what was logged in between.
  std::vector<std::string> TakeErrors() { return std::exchange(m_errors, {}); }

 private:
  std::vector<std::string> m_errors;
  // This stands between the list and the engine: destruction runs backwards, so messages of the
  // closing engine still find both the subscription and the list.
  Subscription m_log = Logged().Add([this](const std::string& text, const std::string&, LogKind kind) {
    if (kind != LogKind::Log) m_errors.push_back(text);
  });
  std::optional<Engine> m_engine;
};

}  // namespace engine
