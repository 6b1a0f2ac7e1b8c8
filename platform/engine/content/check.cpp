// What is wrong with the shipped content, found without playing it.

#include "platform/engine/content/check.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/engine/content/content_system.h"
#include "platform/engine/draw/shapes.h"
#include "platform/engine/draw/sorting.h"
#include "platform/engine/services/localization.h"

namespace engine {
namespace {

// Bytes from 0x80 up occur in UTF-8 only outside ASCII and count as letters, while "12:30" has
// none and may stay literal. Taking the byte as unsigned char keeps std::isalpha within its
// allowed range.
bool HasLetters(std::string_view text) {
  return std::ranges::any_of(text, [](unsigned char c) { return std::isalpha(c) || c >= 0x80; });
}

// Screens leave sizes to the theme and words to the languages, and have one thing that the player should do.
void CheckLayout(const XmlFile& file, AssetStore& store) {
  // Counts the uses of "ui/Button". The fault is raised at exactly the second, so three of them
  // still give one fault.
  int primary = 0;
  for (const pugi::xpath_node& found : file.document.select_nodes("//*")) {
    pugi::xml_node element = found.node();
    auto fault = [&](std::string text) { store.Fault(fmt::format("{}: {}", file.Place(element), text)); };
    std::string_view name = element.name();
    if (name == "Text" && HasLetters(element.attribute("text").value())) {
      fault("the literal text belongs into the languages; name its term");
    }
    // Unlike the text of a Text, a placeholder has to be the name of a term; an empty one is
    // passed over.
    if (std::string_view hint = element.attribute("placeholder").value(); !hint.empty() && !Localization::Find(hint)) {
      fault(fmt::format("there is no term \"{}\"", hint));
    }
    if (name == "Dropdown" && HasLetters(element.attribute("options").value())) {
      fault("the literal options belong into the languages; let the code set them");
    }
    if (name == "Text" && element.attribute("size")) fault("the literal size belongs into the theme; name a style");
    if (name == "object" && std::string_view(element.attribute("template").value()) == "ui/Button" && ++primary == 2) {
      fault("a second primary button");
    }
  }
}

// In the language in which the engine runs.
void CheckTerms(const XmlFile& file, AssetStore& store) {
  // The query yields attributes, so found.parent() is the element that carries one, and
  // found.node() would be null.
  for (const pugi::xpath_node& found : file.document.select_nodes("//object/@term | //Text/@Term")) {
    std::string_view term = found.attribute().value();
    if (!term.empty() && !Localization::Find(term)) {
      store.Fault(fmt::format("{}: there is no term \"{}\"", file.Place(found.parent()), term));
    }
  }
}

// Of two terms with one key only one would ever be shown.
void CheckLanguages(AssetStore& store) {
  std::map<std::pair<std::string, std::string>, std::string> places;  // by language and key
  for (const auto& file : store.Table().Files()) {
    if (file->kind != ContentKind::Data || !file->address.starts_with("languages/")) continue;
    // Held in a variable because the store remembers XML files only by weak pointer, and the nodes
    // below need their document alive.
    const std::shared_ptr<XmlFile> xml = store.Xml(*file);
    const pugi::xml_node source = xml->document.child("LanguageSource");
    for (pugi::xml_node term : source.children("term")) {
      const std::string key = term.attribute("key").value();
      // try_emplace keeps the first place, so a third term with the key is also reported against
      // the first. The same key under another language code is a separate entry.
      auto [first, isNew] = places.try_emplace({source.attribute("code").value(), key}, xml->Place(term));
      if (!isNew) {
        store.Fault(fmt::format("{}: the term \"{}\" stands in {} already", xml->Place(term), key, first->second));
      }
    }
  }
}

// Runs the checks on the parsed XML, then loads the file only for the faults that the store
// reports on the way; the loaded result is dropped.
void CheckFile(const ContentFile& file, AssetStore& store) {
  if (file.kind == ContentKind::Template || file.kind == ContentKind::Scene) CheckTerms(*store.Xml(file), store);
  if (file.kind != ContentKind::Picture && file.kind != ContentKind::File) CheckNames(*store.Xml(file), store);
  switch (file.kind) {
    case ContentKind::Picture:
      store.Load<Texture>(file.address);
      break;
    case ContentKind::Template:
      // Templates under "ui/" are exempt from the layout rules, so literal sizes and words in them
      // raise no fault here.
      if (!file.address.starts_with("ui/")) CheckLayout(*store.Xml(file), store);
      store.Load<Template>(file.address);
      break;
    case ContentKind::Scene: {
      bool fog = false;
      store.LoadScene(file, fog);
      break;
    }
    case ContentKind::Data:
      store.Load<DataAsset>(file.address);
      break;
    case ContentKind::File:
      break;
  }
}

}  // namespace

// Each row pairs an XPath that selects attributes with a test for their values, so another kind of
// name needs only another row. A sorting layer counts as known when turning its name into an id
// and back gives the same name. An empty value is tested like any other, whereas CheckTerms skips
// it.
void CheckNames(const XmlFile& file, AssetStore& store) {
  const std::pair<const char*, std::function<bool(std::string_view)>> tables[] = {
      {"//Text/@style", [&](std::string_view name) { return store.GetTheme().styles.contains(name); }},
      {"//@sortingLayer", [](std::string_view name) { return SortingLayerName(SortingLayerId(name)) == name; }},
      {"//MeshRenderer/@shape", [](std::string_view name) { return FindShape(name) != nullptr; }},
      {"//Material/@shader", [](std::string_view name) { return std::ranges::count(Material::kShaders, name) > 0; }},
      {"//Material/set/@name",
       [](std::string_view name) { return std::ranges::count(Material::kProperties, name) > 0; }},
  };
  for (const auto& [places, isKnown] : tables) {
    for (const pugi::xpath_node& found : file.document.select_nodes(places)) {
      if (isKnown(found.attribute().value())) continue;
      store.Fault(fmt::format("{}: there is no {} \"{}\"", file.Place(found.parent()), found.attribute().name(),
                              found.attribute().value()));
    }
  }
}

// Gives each of the two folders its own table and store, and gathers the faults of both in one
// list.
std::vector<std::string> Content::Check() {
  std::vector<std::string> faults;
  auto report = [&](std::string fault) {
    // Several checks can come upon the same fault, so it is kept once, at the place of its first
    // report.
    if (!std::ranges::count(faults, fault)) faults.push_back(std::move(fault));
  };
  std::filesystem::path data = EngineOptions().data;
  for (auto [folder, file] : {std::pair("content", "catalog.xml"), std::pair("resources", "")}) {
    auto table =
        std::make_shared<const Catalogue>(data / folder, *file ? data / file : std::filesystem::path(), report);
    AssetStore store(table, report, AssetStore::Purpose::Check);
    for (const auto& each : table->Files()) CheckFile(*each, store);
    // Sees one table at a time, so a term that stands in both folders is not noticed as a
    // duplicate.
    CheckLanguages(store);
  }
  return faults;
}

}  // namespace engine
