#pragma once
// The screens that the start needs before anything else. An address is loaded once, by whichever request came first.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class InitAssetsLoader : public base::Lifetime {
 public:
  void InstantiatePrefabAsync(const std::string& address, Ref<Object> parent);
  void LoadPrefabAsync(const std::string& address);
  bool AssetLoadIsDone(const std::string& address) const;  // also after a failure

  Object* GetObject(const std::string& address) const;  // the copy, or the template that was only loaded
  template <class T>
  T* GetObject(const std::string& address) const {
    Object* object = GetObject(address);
    return object ? object->Get<T>() : nullptr;
  }

 private:
  struct AssetRequest {
    engine::Load<engine::Template> load;
    Ref<Object> object;
    bool isDone = false;
  };

  void Request(const std::string& address, std::function<Object&(Object& source)> make);

  std::map<std::string, AssetRequest> m_requests;
};

}  // namespace Kalvon::ZarnVorda
