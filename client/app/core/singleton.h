#pragma once
// A component of which one lives at a time. A second one destroys its own object when it wakes.
//
//   class UIManager : public MonoSingleton<UIManager> {
//     DECLARE_FIELDS();
//     void OnSingletonAwake() override;
//   };

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

// What a game reset looks for.
class MonoSingletonBase : public Component {
 public:
  void Describe(engine::Fields& fields) override { fields("m_dontDestroyOnLoad", m_dontDestroyOnLoad); }

 protected:
  virtual void OnSingletonAwake() {}
  virtual void OnSingletonDestroy() {}  // Instance() still answers

  void DestroyAsSecond(std::string_view typeName);

  bool m_dontDestroyOnLoad = false;
};

template <class T>
class MonoSingleton : public MonoSingletonBase {
 public:
  static T* Instance() { return static_cast<T*>(s_instance); }  // null while there is none
  static bool HasInstance() { return s_instance != nullptr; }

  static inline Event<T&> EventCreated, EventDestroyed;

  ~MonoSingleton() override {
    if (s_instance == this) s_instance = nullptr;
  }

  void OnWake() final {
    if (s_instance) return DestroyAsSecond(base::TypeName<T>());
    s_instance = this;
    if (m_dontDestroyOnLoad) engine::KeepAcrossScenes(GetObject());
    OnSingletonAwake();
    EventCreated.Raise(*Instance());
  }

  void OnDestroy() final {
    if (s_instance != this) return;
    EventDestroyed.Raise(*Instance());
    OnSingletonDestroy();
    s_instance = nullptr;
  }

 private:
  static inline MonoSingleton* s_instance = nullptr;
};

}  // namespace Kalvon::ZarnVorda
