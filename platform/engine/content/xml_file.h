#pragma once
// A parsed file that can say where each of its elements stands. For the engine's own use.

#include <filesystem>
#include <functional>
#include <memory>
#include <pugixml.hpp>
#include <string>

namespace engine {

class XmlFile {
 public:
  // A broken file is reported and keeps what stands before the fault.
  static std::shared_ptr<XmlFile> Read(const std::filesystem::path& path, std::string name,
                                       const std::function<void(std::string fault)>& report);

  std::string Place(pugi::xml_node element) const;  // "popups/Confirm.xml:12"

  std::string name;
  pugi::xml_document document;
  bool isWhole = false;

 private:
  std::string PlaceAt(std::ptrdiff_t offset) const;
  std::string m_text;
};

}  // namespace engine
