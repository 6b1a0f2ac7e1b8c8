// Settings live in one small file of the profile.

#include <map>
#include <pugixml.hpp>
#include <sstream>
#include <variant>

#include "platform/base/file.h"
#include "platform/engine/core/module.h"
#include "platform/engine/services/device.h"

namespace engine {
namespace {

using Value = std::variant<int, std::string>;

// Holds the settings in memory, reads them on first use and writes the whole file again after a
// change.
class StoredSettings : public Module {
 public:
  explicit StoredSettings(const Options& options) : m_path(options.profile / "settings.xml") { s_stored = this; }
  ~StoredSettings() override { s_stored = nullptr; }
  void Run(FrameStep) override {}

  static StoredSettings& Get() {
    if (!s_stored) throw std::logic_error("Settings need a running engine");
    return *s_stored;
  }

  std::map<std::string, Value, std::less<>>& Values() {
    // The flag is set before reading, so a missing or damaged file is tried only once; from then
    // on the values in memory count.
    if (!std::exchange(m_isRead, true)) Read();
    return m_values;
  }

  void Set(std::string_view key, Value value) {
    auto& values = Values();
    auto found = values.find(key);
    // An unchanged value costs no write. The type is part of the comparison: the number 1 and the
    // text "1" differ, and the new one replaces the old with its type.
    if (found != values.end() && found->second == value) return;
    values.insert_or_assign(std::string(key), std::move(value));
    Write();
  }

  // Call Values first: this writes what is in memory, and before the file has been read that would
  // replace it with an empty list.
  void Write() {
    pugi::xml_document document;
    pugi::xml_node root = document.append_child("settings");
    for (const auto& [key, value] : m_values) {
      const int* number = std::get_if<int>(&value);
      // The element's name keeps the type, by which Read tells the number 5 from the text "5".
      pugi::xml_node entry = root.append_child(number ? "number" : "text");
      entry.append_attribute("key") = key.c_str();
      if (number) {
        entry.append_attribute("value") = *number;
      } else {
        entry.append_attribute("value") = std::get<std::string>(value).c_str();
      }
    }
    std::ostringstream text;
    document.save(text, "  ");
    if (!base::WriteFile(m_path, text.str())) {
      Log(LogKind::Error, "Settings could not be written to " + m_path.string());
    }
  }

 private:
  void Read() {
    auto text = base::ReadFile(m_path);
    if (!text) return;
    pugi::xml_document document;
    if (auto result = document.load_buffer(text->data(), text->size()); !result) {
      // What can still be read is kept; the broken file stays beside the new one.
      Log(LogKind::Error, m_path.string() + " is damaged: " + result.description());
      // The next Write replaces the file with what could be read, so the full contents are kept
      // here.
      base::WriteFile(m_path.string() + ".damaged", *text);
    }
    for (pugi::xml_node entry : document.child("settings").children()) {
      Value value = entry.attribute("value").value();
      // Any other element name is taken as text. A number that cannot be read becomes 0.
      if (entry.name() == std::string_view("number")) value = entry.attribute("value").as_int();
      // emplace does not overwrite: of two entries with the same key the first stays.
      m_values.emplace(entry.attribute("key").value(), std::move(value));
    }
  }

  static inline StoredSettings* s_stored = nullptr;
  std::filesystem::path m_path;
  std::map<std::string, Value, std::less<>> m_values;
  bool m_isRead = false;
};

const bool s_settingsAdded = AddModule(
    0, [](const Options& options) -> std::unique_ptr<Module> { return std::make_unique<StoredSettings>(options); });

// Null for a missing key and also for a value of the other type, so GetInt on a stored text gives
// the fallback. The pointer leads into the map; callers copy from it at once.
template <class T>
const T* Find(std::string_view key) {
  auto& values = StoredSettings::Get().Values();
  auto found = values.find(key);
  return found == values.end() ? nullptr : std::get_if<T>(&found->second);
}

}  // namespace

int Settings::GetInt(std::string_view key, int fallback) {
  const int* value = Find<int>(key);
  return value ? *value : fallback;
}
std::string Settings::GetText(std::string_view key, std::string_view fallback) {
  const std::string* value = Find<std::string>(key);
  return value ? *value : std::string(fallback);
}
void Settings::SetInt(std::string_view key, int value) { StoredSettings::Get().Set(key, value); }
void Settings::SetText(std::string_view key, std::string_view value) {
  StoredSettings::Get().Set(key, std::string(value));
}
// Looks at the key alone: it can be true while GetInt or GetText still gives its fallback.
bool Settings::Has(std::string_view key) { return StoredSettings::Get().Values().contains(key); }
void Settings::Remove(std::string_view key) {
  auto& values = StoredSettings::Get().Values();
  auto found = values.find(key);
  // Nothing was removed, so the file is not written.
  if (found == values.end()) return;
  values.erase(found);
  StoredSettings::Get().Write();
}

}  // namespace engine
