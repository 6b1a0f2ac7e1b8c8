/*
 * Loads templates by address and remembers each request, so that callers can poll for the result.
 * Both public requests go through Request and differ only in what they make of the loaded root.
 */
#include "client/app/content/init_assets_loader.h"

namespace Kalvon::ZarnVorda {

void InitAssetsLoader::InstantiatePrefabAsync(const std::string& address, Ref<Object> parent) {
  Request(address, [parent](Object& source) -> Object& { return engine::Copy(source, parent); });
}

// Yields the template's own root, so a change to it would show in later copies.
void InitAssetsLoader::LoadPrefabAsync(const std::string& address) {
  Request(address, [](Object& source) -> Object& { return source; });
}

void InitAssetsLoader::Request(const std::string& address, std::function<Object&(Object&)> make) {
  // A later request is dropped along with its parent: loading first and instantiating afterwards
  // makes no copy.
  if (m_requests.contains(address)) return;
  // The callback keeps this reference, which stays valid because a map doesn't move its elements
  // and none is erased.
  AssetRequest& request = m_requests[address];
  request.load = engine::Content::Get<engine::Template>(address);
  request.load.WhenDone(*this, [&request, make = std::move(make)](auto& load) {
    request.isDone = true;
    if (load.Result()) request.object = make(*load.Result()->root);
  });
}

bool InitAssetsLoader::AssetLoadIsDone(const std::string& address) const {
  auto request = m_requests.find(address);
  return request != m_requests.end() && request->second.isDone;
}

Object* InitAssetsLoader::GetObject(const std::string& address) const {
  auto request = m_requests.find(address);
  return request == m_requests.end() ? nullptr : request->second.object.Get();
}

}  // namespace Kalvon::ZarnVorda
