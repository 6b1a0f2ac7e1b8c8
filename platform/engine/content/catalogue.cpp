/*
 * Builds the table that leads from addresses to content files and answers lookups in it. The
 * constructor first lists the folder, giving each file a kind and one or more addresses, then lets
 * a FileReader add what the catalogue's own XML file declares, such as generated pictures, aliases
 * and labels. The files are owned by m_files, while m_addresses and m_labels hold plain pointers
 * to them. Files of different kinds may share an address, so Find takes a kind as well. After
 * construction the public methods only read.
 */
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
  // A star is tried at every length by recursion. Fitting "a*c" to "abc" checks the start "a",
  // then "c" against "bc", which fails, and against "c", which fits. The loop goes up to
  // text.size(), so that a star at the end can swallow everything.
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
  // A dot counts only behind the last slash: "v1.2/icon" stays whole, while "icons/star.png"
  // becomes "icons/star".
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
      // A "<" inside a comment would pass for the root, so the text is cut up to the comment's
      // end. Without an end nothing is left, and the next round returns Data.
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
  // Without a slash rfind gives npos, and npos + 1 wraps to 0, so nothing is removed.
  // "ui/star.png" gives "star".
  address.remove_prefix(address.rfind('/') + 1);
  return address.substr(0, address.rfind('.'));
}

std::string FillRow(std::string text, const std::map<std::string, std::string>& row) {
  // Names are filled in the map's sorted order, so a value that itself contains the placeholder of
  // a later name gets that one filled too.
  for (const auto& [name, value] : row) text = base::Replace(text, "{" + name + "}", value);
  return text;
}

// Each file is held by pointer, so that what m_addresses and m_labels point at stays put while
// m_files grows. An address already in use gains a second entry and loses none.
ContentFile& Catalogue::AddFile(ContentFile file, const std::vector<std::string>& addresses) {
  m_files.push_back(std::make_unique<ContentFile>(std::move(file)));
  for (const std::string& address : addresses) m_addresses.emplace(address, m_files.back().get());
  return *m_files.back();
}

void Catalogue::ListFolder(const Report& report) {
  std::error_code error;
  std::vector<fs::path> paths;
  // With the error code, a folder that cannot be opened gives an empty list instead of an
  // exception.
  for (const auto& entry : fs::recursive_directory_iterator(m_folder, error)) {
    if (entry.is_regular_file() && !entry.path().filename().string().starts_with('.') &&
        entry.path().extension() != ".md") {
      paths.push_back(entry.path());
    }
  }
  std::ranges::sort(paths);  // the same order on every machine
  for (const fs::path& path : paths) {
    std::string full = path.lexically_relative(m_folder).generic_string(), plain = WithoutExtension(full);
    std::string extension = base::ToLower(path.extension().string());
    ContentFile file{.address = plain, .path = path};
    // With the line for drawings below, "ui/star.svg" answers to "ui/star", "ui/star.svg" and
    // "ui/star.png".
    std::vector<std::string> addresses{plain, full};
    if (extension == ".svg" || extension == ".png" || extension == ".jpg") {
      file.kind = ContentKind::Picture;
      if (extension == ".svg") addresses.push_back(plain + ".png");
    } else if (extension == ".xml") {
      file.kind = KindOfXml(path);
      // The full name of an XML file is no address. The kind found inside decides which extension
      // it answers to instead, and a scene has none.
      addresses = {plain};
      if (file.kind == ContentKind::Template) addresses.push_back(plain + ".prefab");
      if (file.kind == ContentKind::Data) addresses.push_back(plain + ".asset");
    }
    // Must come before AddFile, or the file would find itself. Both files stay in the table, and
    // Find returns the one whose path sorted first, because equal keys keep their order of
    // insertion.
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
    // The text before the first star bounds the search, as the sorted keys that begin with it lie
    // side by side. A pattern that starts with a star walks the whole table.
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
    // Keeps "ui/star" and drops "ui/star.png" beside it. A file with aliases can appear under
    // several addresses.
    if (at->second->kind == kind && at->first == WithoutExtension(at->first)) found.push_back(at->first);
  }
  return found;
}

// What the catalogue's own file adds, one kind of element after the other: each may name what the kinds before it made.
class Catalogue::FileReader {
 public:
  // m_file has to be declared before m_root, which is a handle into its document. Without a
  // <catalog> root the handle is null and has no children, so nothing is read.
  FileReader(Catalogue& catalogue, const fs::path& path, const Report& report)
      : m_catalogue(catalogue),
        m_report(report),
        m_file(XmlFile::Read(path, path.filename().string(), report)),
        m_root(m_file->document.child("catalog")) {}

  // Drawings are dropped before aliases, sprites and labels, so that these meet only finished
  // pictures. The search for unknown elements comes last, as the ReadAll calls fill m_kinds.
  void Read() {
    ReadAll("rows", &FileReader::ReadRows);
    ReadAll("art", &FileReader::ReadArt);
    DropDrawings();
    ReadAll("alias", &FileReader::ReadAlias);
    ReadAll("sprite", &FileReader::ReadSprite);
    ReadAll("label", &FileReader::ReadLabel);
    ReadAll("scene", &FileReader::ReadScene);
    ReadAll("language", &FileReader::ReadLanguage);
    for (Element element : m_root.children()) {
      if (element.type() == pugi::node_element && !m_kinds.contains(element.name())) {
        Fault(element, fmt::format("unknown element <{}>", element.name()));
      }
    }
  }

 private:
  using Element = pugi::xml_node;
  using Rows = std::vector<std::map<std::string, std::string>>;

  void ReadAll(const char* kind, void (FileReader::*read)(Element)) {
    m_kinds.insert(kind);
    for (Element element : m_root.children(kind)) (this->*read)(element);
  }

  void Fault(Element element, std::string_view what) const {
    m_report(fmt::format("{}: {}", m_file->Place(element), what));
  }

  static std::string Text(Element element, const char* name) { return element.attribute(name).value(); }

  const Rows* FindRows(Element element) const {
    auto rows = m_catalogue.m_rows.find(Text(element, "rows"));
    if (rows != m_catalogue.m_rows.end()) return &rows->second;
    Fault(element, fmt::format("there are no rows \"{}\"", Text(element, "rows")));
    return nullptr;
  }

  std::vector<Match> FindMatches(Element element) const {
    std::vector<Match> matches = m_catalogue.Matching(Text(element, "addresses"));
    if (matches.empty()) Fault(element, fmt::format("no address fits \"{}\"", Text(element, "addresses")));
    return matches;
  }

  void ReadRows(Element rows) {
    // Two elements of one name add to the same table. That can move its rows, so it has to be over
    // before ReadArt keeps pointers to them.
    Rows& table = m_catalogue.m_rows[Text(rows, "name")];
    for (Element row : rows.children("row")) {
      auto& values = table.emplace_back();
      for (pugi::xml_attribute value : row.attributes()) values[value.name()] = value.value();
    }
  }

  void ReadArt(Element art) {
    const ContentFile* drawing = m_catalogue.Find(Text(art, "svg"), ContentKind::Picture);
    if (!drawing) Fault(art, fmt::format("there is no drawing \"{}\"", Text(art, "svg")));
    const Rows* rows = FindRows(art);
    if (!drawing || !rows) return;
    m_drawings.insert(drawing);
    for (const auto& row : *rows) {
      // With the address "cards/{name}.png" and a row whose name is "ace", the picture gets
      // "cards/ace" and "cards/ace.png".
      std::string address = WithoutExtension(FillRow(Text(art, "address"), row));
      m_catalogue.AddFile({.kind = ContentKind::Picture, .address = address, .path = drawing->path, .row = &row},
                          {address, address + ".png"});
    }
  }

  // They are no pictures themselves.
  void DropDrawings() {
    // Addresses go first, so that none is left pointing at a freed file. Afterwards the pointers
    // in m_drawings must not be followed.
    std::erase_if(m_catalogue.m_addresses, [&](const auto& entry) { return m_drawings.contains(entry.second); });
    std::erase_if(m_catalogue.m_files, [&](const auto& entry) { return m_drawings.contains(entry.get()); });
  }

  void ReadAlias(Element alias) {
    auto [begin, end] = m_catalogue.m_addresses.equal_range(Text(alias, "to"));
    if (begin == end) Fault(alias, fmt::format("there is nothing at \"{}\"", Text(alias, "to")));
    // The targets are copied before anything is added: an alias equal to its own target would
    // otherwise keep lengthening the range that the loop walks.
    std::vector<ContentFile*> targets;
    for (auto entry = begin; entry != end; ++entry) targets.push_back(entry->second);
    auto add = [&](const std::string& address) {
      for (ContentFile* target : targets) m_catalogue.m_addresses.emplace(address, target);
    };
    if (!alias.attribute("rows")) return add(Text(alias, "address"));
    if (const Rows* rows = FindRows(alias)) {
      for (const auto& row : *rows) add(FillRow(Text(alias, "address"), row));
    }
  }

  void ReadSprite(Element sprite) {
    for (const Match& match : FindMatches(sprite)) {
      // The settings belong to the file and not to the address, so a pattern that fits an alias
      // changes the picture under its other addresses too. The cast is allowed because m_files
      // holds non-const files.
      auto& picture = const_cast<ContentFile&>(*match.file);
      bool fine = true;
      if (auto border = sprite.attribute("border")) fine &= FromText(border.value(), picture.border);
      if (auto pivot = sprite.attribute("pivot")) fine &= FromText(pivot.value(), picture.pivot);
      if (auto scale = sprite.attribute("pixelsPerUnit")) picture.pixelsPerUnit = scale.as_float(100);
      if (!fine) Fault(sprite, "border or pivot are no numbers");
    }
  }

  void ReadLabel(Element label) {
    std::ranges::copy(FindMatches(label), std::back_inserter(m_catalogue.m_labels[Text(label, "name")]));
  }

  void ReadScene(Element scene) {
    // Added even when the scene is missing, so that the later ones keep their build index.
    const std::string& address = m_catalogue.scenes.emplace_back(Text(scene, "address"));
    if (!m_catalogue.Find(address, ContentKind::Scene)) {
      Fault(scene, fmt::format("there is no scene \"{}\"", address));
    }
  }

  void ReadLanguage(Element language) {
    m_catalogue.languages.push_back({Text(language, "code"), Text(language, "name")});
  }

  Catalogue& m_catalogue;
  const Report& m_report;
  std::shared_ptr<XmlFile> m_file;
  Element m_root;
  std::set<std::string_view> m_kinds;
  std::set<const ContentFile*> m_drawings;
};

Catalogue::Catalogue(fs::path folder, const fs::path& file, const Report& report) : m_folder(std::move(folder)) {
  // The folder comes first, since the elements of the file refer to addresses that it yields.
  ListFolder(report);
  if (!file.empty() && fs::exists(file)) FileReader(*this, file, report).Read();
}

}  // namespace engine
