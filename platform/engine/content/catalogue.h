#pragma once
// The table of everything that can be loaded. An address is a key of this table and never part of a path, so a text
// from another player can name content, but no file. For the engine's own use.

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/core/maths.h"

namespace engine {

enum class ContentKind { Picture, Template, Scene, Data, File };

struct ContentFile {
  ContentKind kind = ContentKind::File;
  std::string address;  // the plainest of its addresses
  std::filesystem::path path;

  // Pictures only: one drawing with placeholders serves many addresses.
  const std::map<std::string, std::string>* row = nullptr;
  Vec2 pivot{0.5f, 0.5f};
  Vec4 border{0};  // left, bottom, right, top
  float pixelsPerUnit = 100;
};

class Catalogue {
 public:
  using Report = std::function<void(std::string fault)>;

  // Lists the folder, then what the catalogue's file adds to it; that file may be missing.
  Catalogue(std::filesystem::path folder, const std::filesystem::path& file, const Report& report);
  Catalogue(const Catalogue&) = delete;

  const ContentFile* Find(std::string_view address, ContentKind kind) const;
  std::vector<const ContentFile*> FindAll(std::string_view address) const;
  struct Match {
    std::string address;
    const ContentFile* file;
  };
  std::vector<Match> Labelled(std::string_view label) const;                                // each file once
  std::vector<std::string> AddressesFrom(std::string_view prefix, ContentKind kind) const;  // without extensions
  const std::vector<std::unique_ptr<ContentFile>>& Files() const { return m_files; }

  std::vector<std::string> scenes;  // by build index
  struct Language {
    std::string code, name;
  };
  std::vector<Language> languages;

 private:
  class FileReader;

  void ListFolder(const Report& report);
  ContentFile& AddFile(ContentFile file, const std::vector<std::string>& addresses);
  std::vector<Match> Matching(std::string_view patterns) const;

  std::filesystem::path m_folder;
  std::vector<std::unique_ptr<ContentFile>> m_files;
  std::multimap<std::string, ContentFile*, std::less<>> m_addresses;
  std::map<std::string, std::vector<Match>, std::less<>> m_labels;
  std::map<std::string, std::vector<std::map<std::string, std::string>>, std::less<>> m_rows;
};

// "{name}" becomes the row's value; a name that the row does not have stays as it is.
std::string FillRow(std::string text, const std::map<std::string, std::string>& row);

std::string_view LastPart(std::string_view address);  // without folders and extension

}  // namespace engine
