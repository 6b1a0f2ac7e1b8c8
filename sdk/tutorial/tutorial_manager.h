#pragma once
// The tutorial engine. It holds the tutorials of the game data, runs at most one of them on the core's tick, saves
// their progress, and knows the handlers through which steps reach the screens.

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "platform/base/event.h"
#include "platform/base/task.h"
#include "platform/base/text.h"
#include "sdk/tutorial/step_builder.h"
#include "sdk/tutorial/tutorial.h"

namespace Kalvon::SDK {

class Core;

class TutorialManager : public base::Lifetime {
 public:
  explicit TutorialManager(Core& core) : m_core(core) {}
  ~TutorialManager();

  Core& GetCore() const { return m_core; }

  // Start-up, in this order. Broken game data and a broken progress document are exceptions.
  void RegisterStepBuilder(std::vector<DefaultStepBuilder> builders);
  void InitializeFromGameData();
  void LoadTutorialStatus(const base::Value& document);
  const DefaultTutorialStepsBuilder& TutorialBuilder() const { return m_tutorialBuilder; }

  // The first step is executed at once; the others only on ticks that the gate lets pass.
  void StartTutorial(std::string tutorialId, bool startIfCompleted = false);
  void Update();
  std::function<bool()> CanExecuteTutorialTick = [] { return false; };

  void SaveTutorial();
  base::Task<> WaitForSave();  // ends when the last save has been answered

  // Ids are found in any case, but IsTutorialInProgress compares exactly.
  Tutorial* CurrentTutorial() const { return m_currentTutorial; }
  bool IsTutorialRunning() const { return m_currentTutorial != nullptr; }
  Tutorial* GetTutorial(std::string_view id) const;
  bool IsTutorialCompleted(std::string_view id) const;
  bool IsTutorialInProgress(std::string_view id) const;

  // A handler is a base::Lifetime and is forgotten when that ends. Without overwrite a second one is an exception.
  //
  //   manager.RegisterHandler<IShowPopUp>(*this);
  template <class Interface, class Handler>
  void RegisterHandler(Handler& handler, bool overwrite = true) {
    StoreHandler(typeid(Interface), {static_cast<Interface*>(&handler), handler.Token()}, overwrite);
  }
  template <class Interface>
  Interface* GetHandler() const {  // a missing one is an error in the log
    return static_cast<Interface*>(HandlerOf(typeid(Interface), true));
  }
  template <class Interface>
  Interface* FindHandler() const {  // for those who can do without
    return static_cast<Interface*>(HandlerOf(typeid(Interface), false));
  }

  // The offline section of the first run: the offline simulator stands in for the server, and what the script will
  // present later is taken out of the local profile first.
  bool OfflineFTUEMode() const { return m_offline; }
  void SetOfflineFTUEMode(bool offline);
  std::optional<std::int32_t> IsTutorialOfflineFTUE(std::string_view id) const;  // the step that ends the section
  bool CheckForOfflineFTUE(std::string_view id);                                 // true: the mode begins
  base::Task<> RevertFTUE(const Tutorial& tutorial, std::int32_t stepIndex);     // the tips after that step
  void SetOfflineFTUEOff();

  base::Event<const std::string&> OnTutorialStarted;  // also for a request that is then refused
  base::Event<const std::string&> OnTutorialFinished;

 private:
  struct HandlerEntry {
    void* handler;
    std::weak_ptr<const void> life;
  };

  void StoreHandler(const std::type_info& type, HandlerEntry entry, bool overwrite);
  void* HandlerOf(const std::type_info& type, bool expected) const;
  void AddTutorial(const base::Value& row);
  void Resume(const std::string& id);
  bool TutorialsAreSkipped() const;
  void OnTutorialCompleted(Tutorial& tutorial);

  Core& m_core;
  DefaultTutorialStepsBuilder m_tutorialBuilder;
  std::map<std::type_index, HandlerEntry> m_handlers;
  std::map<std::string, std::unique_ptr<Tutorial>, base::LessIgnoringCase> m_tutorials;
  Tutorial* m_currentTutorial = nullptr;
  base::Value m_progress = base::Value::Map();  // as it is saved
  std::optional<base::Task<>> m_lastSave;
  bool m_offline = false;
};

}  // namespace Kalvon::SDK
