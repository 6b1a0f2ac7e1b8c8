#pragma once
// Records that people write as files, and how everybody holds what was loaded.

#include <memory>
#include <string>
#include <typeinfo>
#include <utility>
#include <vector>

#include "platform/base/lifetime.h"

namespace engine {

class Fields;

// Whoever holds one keeps it: releasing a load never empties a screen.
template <class T>
using Asset = std::shared_ptr<T>;

// What an element of a file can make besides components. FIELDS (fields.h) makes a class known by its name.
class Authored {
 public:
  virtual ~Authored() = default;
  virtual void Describe(Fields&) {}
};

// A record with a file of its own; the root element names its class.
class DataAsset : public base::Lifetime, public Authored {
 public:
  std::shared_ptr<const void> uses;  // the templates that its file refers to
  std::string name;                  // last part of the address, without extension
  virtual void OnLoaded() {}         // fields are set

  // What OnLoaded finds wrong between them. The reader reports it with the file's place.
  std::vector<std::string> TakeFaults() { return std::exchange(m_faults, {}); }

 protected:
  void Fault(std::string text) { m_faults.push_back(std::move(text)); }

 private:
  std::vector<std::string> m_faults;
};

// The address of something that is loaded when it is needed.
template <class T>
struct ContentRef {
  std::string address;
  bool Valid() const { return !address.empty(); }
  bool operator==(const ContentRef&) const = default;
};

// How something that was loaded becomes an Asset<T>.
struct AssetType {
  const std::type_info& type;
  std::shared_ptr<void> (*fromData)(const Asset<DataAsset>& data);  // null when T is no data asset
};

template <class T>
const AssetType& AssetTypeOf() {
  static const AssetType type{typeid(T), [] {
                                std::shared_ptr<void> (*convert)(const Asset<DataAsset>&) = nullptr;
                                if constexpr (std::is_base_of_v<DataAsset, T>) {
                                  convert = [](const Asset<DataAsset>& data) -> std::shared_ptr<void> {
                                    return std::dynamic_pointer_cast<T>(data);
                                  };
                                }
                                return convert;
                              }()};
  return type;
}

}  // namespace engine
