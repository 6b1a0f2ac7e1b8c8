#pragma once
// Content by address: loads, labels, packed resources and scenes.

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/draw/assets.h"

namespace engine {

template <class T>
struct ContentRef {
  std::string address;
  bool Valid() const { return !address.empty(); }
  bool operator==(const ContentRef&) const = default;
};
enum class LoadStatus { None, Succeeded, Failed };
template <class T>
class Load {  // movable handle of one load; the result type of a void load is nothing
 public:
  bool Valid() const;
  bool Done() const;
  LoadStatus Status() const;
  float Progress() const;
  std::string Error() const;
  Asset<T> Result() const;  // null until it has succeeded
  Task<> Wait();            // ends when done, also after a failure
  void WhenDone(const Lifetime& owner, std::function<void(Load<T>&)>);
  void Release();  // once; before the end it cancels: nothing is called any more
};
struct Location {
  std::string address, kind;
};
struct Bytes {
  std::int64_t count;
};
struct Nothing {};
namespace Content {
Load<Nothing> Initialise();
bool CacheReady();
Load<Bytes> DownloadSize(std::string key);
Load<Nothing> Download(std::string key);  // key: address or label
Load<std::vector<Location>> Locations(std::string key);
template <class T>
Load<T> Get(std::string address);
template <class T>
Load<T> Get(const ContentRef<T>&);  // T: Template, Sprite, Texture, Material, TextFile, data assets
template <class T>
Load<std::vector<Asset<T>>> GetAll(std::string label, std::function<void(Asset<T>)> each);
std::vector<std::string> Check();  // loads everything; one line per fault
}  // namespace Content
struct TextFile {
  std::string name, text;
  std::vector<std::byte> bytes;
};
template <class T>
Asset<T> Resource(std::string_view path);
template <class T>
Load<T> ResourceAsync(std::string path);  // folder data/resources/, no extension
enum class SceneMode { Single, Additive };
class SceneLoad {
 public:
  float Progress() const;
  bool Done() const;
  LoadStatus Status() const;
  std::string SceneName() const;
  Task<> Wait();
  void Activate();
  bool Activated() const;
  void Release();
};
namespace Scenes {
SceneLoad Load(std::string address, SceneMode = SceneMode::Single, bool activate = true, int priority = 0);
SceneLoad LoadByName(std::string name, SceneMode = SceneMode::Single);
SceneLoad LoadByIndex(int);  // replaces the scenes at the next frame's step 3
std::string ActiveName();
Event<const std::string&, SceneMode>& Loaded();
Event<const std::string&>& ActiveChanged();
}  // namespace Scenes

}  // namespace engine
