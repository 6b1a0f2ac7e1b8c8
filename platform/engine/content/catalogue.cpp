#include "platform/engine/content/catalogue.h"

#include <fmt/format.h>

#include <algorithm>
#include <fstream>
#include <set>

#include "platform/base/text.h"
#include "platform/engine/content/xml_file.h"
#include "platform/engine/core/fields.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

// "*" stands for any characters.
bool Fits(std::string_view pattern, std::string_view text) {
  std::size_t star = pattern.find('*');
  if (star == pattern.npos) return pattern == text;
  if (!text.starts_with(pattern.substr(0, star))) return false;
  std::string_view rest = pattern.substr(star + 1);
  for (std::size_t from = star; from <= text.size(); ++from) {
    if (Fits(rest, text.substr(from))) return true;
  }
  return false;
}

std::string WithoutExtension(std::string_view address) {
  std::size_t dot = address.rfind('.'), slash = address.rfind('/');
  bool hasExtension = dot != address.npos && (slash == address.npos || dot > slash);
  return std::string(hasExtension ? address.substr(0, dot) : address);
}

// The root element tells what an XML file holds; its beginning is enough.
ContentKind KindOfXml(const fs::path& path) {
  char beginning[4096];
  std::ifstream stream(path, std::ios::binary);
  stream.read(beginning, sizeof beginning);
  std::string_view text(beginning, static_cast<std::size_t>(stream.gcount()));
  while (true) {
    std::size_t open = text.find('<');
    if (open == text.npos || open + 1 >= text.size()) return ContentKind::Data;
    text.remove_prefix(open + 1);
    if (text.starts_with("!--")) {
      std::size_t end = text.find("-->");
      text.remove_prefix(end == text.npos ? text.size() : end);
    } else if (text[0] != '?' && text[0] != '!') {
      std::string_view root = text.substr(0, text.find_first_of(" \t\r\n/>"));
      return root == "object" ? ContentKind::Template : root == "scene" ? ContentKind::Scene : ContentKind::Data;
    }
  }
}

}  // namespace

std::string_view LastPart(std::string_view address) {
  address.remove_prefix(address.rfind('/') + 1);
  return address.substr(0, address.rfind('.'));
}

std::string FillRow(std::string text, const std::map<std::string, std::string>& row) {
  for (const auto& [name, value] : row) text = base::Replace(text, "{" + name + "}", value);
  return text;
}

Catalogue::Catalogue(fs::path folder, const fs::path& file, const Report& report) : m_folder(std::move(folder)) {
  ListFolder(report);
  ReadFile(file, report);
}

ContentFile& Catalogue::AddFile(ContentFile file, const std::vector<std::string>& addresses) {
  m_files.push_back(std::make_unique<ContentFile>(std::move(file)));
  for (const std::string& address : addresses) m_addresses.emplace(address, m_files.back().get());
  return *m_files.back();
}

void Catalogue::ListFolder(const Report& report) {
  std::error_code error;
  std::vector<fs::path> paths;
  for (const auto& entry : fs::recursive_directory_iterator(m_folder, error)) {
    if (entry.is_regular_file() && !entry.path().filename().string().starts_with('.') &&
        entry.path().extension() != ".md")
      paths.push_back(entry.path());
  }
  std::ranges::sort(paths);  // the same order on every machine
  for (const fs::path& path : paths) {
    std::string full = path.lexically_relative(m_folder).generic_string(), plain = WithoutExtension(full);
    std::string extension = base::ToLower(path.extension().string());
    ContentFile file{.address = plain, .path = path};
    std::vector<std::string> addresses{plain, full};
    if (extension == ".svg" || extension == ".png" || extension == ".jpg") {
      file.kind = ContentKind::Picture;
      if (extension == ".svg") addresses.push_back(plain + ".png");
    } else if (extension == ".xml") {
      file.kind = KindOfXml(path);
      addresses = {plain};
      if (file.kind == ContentKind::Template) addresses.push_back(plain + ".prefab");
      if (file.kind == ContentKind::Data) addresses.push_back(plain + ".asset");
    }
    if (const ContentFile* other = Find(plain, file.kind)) {
      report(fmt::format("{}: has the same address as {}", path.string(), other->path.string()));
    }
    AddFile(std::move(file), addresses);
  }
}

const ContentFile* Catalogue::Find(std::string_view address, ContentKind kind) const {
  auto [begin, end] = m_addresses.equal_range(address);
  auto found = std::find_if(begin, end, [&](const auto& entry) { return entry.second->kind == kind; });
  return found == end ? nullptr : found->second;
}

std::vector<const ContentFile*> Catalogue::FindAll(std::string_view address) const {
  std::vector<const ContentFile*> found;
  auto [begin, end] = m_addresses.equal_range(address);
  for (auto entry = begin; entry != end; ++entry) found.push_back(entry->second);
  return found;
}

std::vector<Catalogue::Match> Catalogue::Matching(std::string_view patterns) const {
  std::vector<Match> matches;
  std::set<const ContentFile*> known;
  for (std::string_view pattern : base::Split(patterns, ';')) {
    pattern = base::Trim(pattern);
    if (pattern.empty()) continue;
    std::string_view fixed = pattern.substr(0, pattern.find('*'));
    for (auto at = m_addresses.lower_bound(fixed); at != m_addresses.end() && at->first.starts_with(fixed); ++at) {
      if (Fits(pattern, at->first) && known.insert(at->second).second) matches.push_back({at->first, at->second});
    }
  }
  return matches;
}

std::vector<Catalogue::Match> Catalogue::Labelled(std::string_view label) const {
  auto found = m_labels.find(label);
  return found == m_labels.end() ? std::vector<Match>{} : found->second;
}

std::vector<std::string> Catalogue::AddressesFrom(std::string_view prefix, ContentKind kind) const {
  std::vector<std::string> found;
  for (auto at = m_addresses.lower_bound(prefix); at != m_addresses.end() && at->first.starts_with(prefix); ++at) {
    if (at->second->kind == kind && at->first == WithoutExtension(at->first)) found.push_back(at->first);
  }
  return found;
}

void Catalogue::ReadFile(const fs::path& path, const Report& report) {
  if (path.empty() || !fs::exists(path)) return;
  std::shared_ptr<XmlFile> file = XmlFile::Read(path, path.filename().string(), report);
  pugi::xml_node root = file->document.child("catalog");
  auto text = [](pugi::xml_node element, const char* name) { return std::string(element.attribute(name).value()); };
  auto fault = [&](pugi::xml_node element, std::string what) { report(file->Place(element) + ": " + what); };

  for (pugi::xml_node rows : root.children("rows")) {
    auto& table = m_rows[text(rows, "name")];
    for (pugi::xml_node row : rows.children("row")) {
      auto& values = table.emplace_back();
      for (pugi::xml_attribute value : row.attributes()) values[value.name()] = value.value();
    }
  }
  std::set<const ContentFile*> drawings;  // are no pictures themselves
  for (pugi::xml_node art : root.children("art")) {
    const ContentFile* drawing = Find(text(art, "svg"), ContentKind::Picture);
    auto rows = m_rows.find(text(art, "rows"));
    if (!drawing) fault(art, "there is no drawing \"" + text(art, "svg") + "\"");
    if (rows == m_rows.end()) fault(art, "there are no rows \"" + text(art, "rows") + "\"");
    if (!drawing || rows == m_rows.end()) continue;
    drawings.insert(drawing);
    for (const auto& row : rows->second) {
      std::string address = WithoutExtension(FillRow(text(art, "address"), row));
      AddFile({.kind = ContentKind::Picture, .address = address, .path = drawing->path, .row = &row},
              {address, address + ".png"});
    }
  }
  std::erase_if(m_addresses, [&](const auto& entry) { return drawings.contains(entry.second); });
  std::erase_if(m_files, [&](const auto& entry) { return drawings.contains(entry.get()); });

  for (pugi::xml_node alias : root.children("alias")) {
    auto [begin, end] = m_addresses.equal_range(text(alias, "to"));
    if (begin == end) fault(alias, "there is nothing at \"" + text(alias, "to") + "\"");
    std::vector<ContentFile*> targets;
    for (auto entry = begin; entry != end; ++entry) targets.push_back(entry->second);
    auto add = [&](const std::string& address) {
      for (ContentFile* target : targets) m_addresses.emplace(address, target);
    };
    if (!alias.attribute("rows")) {
      add(text(alias, "address"));
    } else if (auto rows = m_rows.find(text(alias, "rows")); rows != m_rows.end()) {
      for (const auto& row : rows->second) add(FillRow(text(alias, "address"), row));
    } else {
      fault(alias, "there are no rows \"" + text(alias, "rows") + "\"");
    }
  }
  for (pugi::xml_node sprite : root.children("sprite")) {
    std::vector<Match> matches = Matching(text(sprite, "addresses"));
    if (matches.empty()) fault(sprite, "no address fits \"" + text(sprite, "addresses") + "\"");
    for (const Match& match : matches) {
      auto& picture = const_cast<ContentFile&>(*match.file);
      bool fine = true;
      if (auto border = sprite.attribute("border")) fine &= FromText(border.value(), picture.border);
      if (auto pivot = sprite.attribute("pivot")) fine &= FromText(pivot.value(), picture.pivot);
      if (auto scale = sprite.attribute("pixelsPerUnit")) picture.pixelsPerUnit = scale.as_float(100);
      if (!fine) fault(sprite, "border or pivot are no numbers");
    }
  }
  for (pugi::xml_node label : root.children("label")) {
    std::vector<Match> matches = Matching(text(label, "addresses"));
    if (matches.empty()) fault(label, "no address fits \"" + text(label, "addresses") + "\"");
    auto& list = m_labels[text(label, "name")];
    list.insert(list.end(), matches.begin(), matches.end());
  }
  for (pugi::xml_node scene : root.children("scene")) {
    scenes.push_back(text(scene, "address"));
    if (!Find(scenes.back(), ContentKind::Scene)) fault(scene, "there is no scene \"" + scenes.back() + "\"");
  }
  for (pugi::xml_node language : root.children("language")) {
    languages.push_back({text(language, "code"), text(language, "name")});
  }
  for (pugi::xml_node element : root.children()) {
    static const std::set<std::string_view> known{"rows", "art", "alias", "sprite", "label", "scene", "language"};
    if (element.type() == pugi::node_element && !known.contains(element.name())) {
      fault(element, fmt::format("unknown element <{}>", element.name()));
    }
  }
}

}  // namespace engine
