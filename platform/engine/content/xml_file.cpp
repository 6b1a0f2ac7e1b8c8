/*
 * Loads an XML file and turns offsets in it into line numbers for messages. The raw text is kept
 * beside the parsed document, because Place counts lines in it long after loading.
 */
#include "platform/engine/content/xml_file.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/base/file.h"

namespace engine {

std::shared_ptr<XmlFile> XmlFile::Read(const std::filesystem::path& path, std::string name,
                                       const std::function<void(std::string fault)>& report) {
  auto file = std::make_shared<XmlFile>();
  file->name = std::move(name);
  if (auto text = base::ReadFile(path)) {
    file->m_text = std::move(*text);
    pugi::xml_parse_result result = file->document.load_buffer(file->m_text.data(), file->m_text.size());
    file->isWhole = result;
    if (!result) report(fmt::format("{}: {}", file->PlaceAt(result.offset), result.description()));
  } else {
    report(file->name + ": cannot be read");
  }
  return file;
}

std::string XmlFile::PlaceAt(std::ptrdiff_t offset) const {
  auto end = m_text.begin() + std::clamp<std::ptrdiff_t>(offset, 0, std::ssize(m_text));
  return fmt::format("{}:{}", name, 1 + std::count(m_text.begin(), end, '\n'));
}

std::string XmlFile::Place(pugi::xml_node element) const { return PlaceAt(element.offset_debug()); }

}  // namespace engine
