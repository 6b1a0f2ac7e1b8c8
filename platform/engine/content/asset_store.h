#pragma once
// Turns files into assets and shares them: whoever asks twice gets the same one, as long as somebody holds it. For the
// engine's own use; everybody else loads through Content.

#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "platform/engine/content/catalogue.h"
#include "platform/engine/content/theme.h"
#include "platform/engine/content/xml_file.h"
#include "platform/engine/draw/assets.h"

namespace engine {

// Decoded pictures. Any thread may ask.
class Pictures {
 public:
  Asset<Texture> Get(const ContentFile& file);  // null when unreadable

 private:
  struct Entry {
    std::mutex mutex;  // whoever comes second waits for the first one's picture
    std::weak_ptr<Texture> texture;
  };

  std::mutex m_mutex;
  std::map<const ContentFile*, Entry> m_known;
};

// Decodes the pictures that a file names, and those of the files that it names, so that building it does not wait for
// them. A scene that it names is no part of it. Any thread.
std::vector<Asset<Texture>> ReadAhead(const Catalogue& catalogue, Pictures& pictures,
                                      const std::vector<const ContentFile*>& files);

class AssetStore {
 public:
  using Report = std::function<void(std::string fault)>;

  enum class Purpose {
    Play,
    Check,  // layouts must leave colours to the theme
    Looks,  // only the engine's own components are made
  };
  AssetStore(std::shared_ptr<const Catalogue> catalogue, Report report, Purpose purpose = Purpose::Play);

  // Null when the table has no such thing of this type. What is there but broken is reported, and as much of it works
  // as can; a picture that cannot be read shows its address.
  std::shared_ptr<void> Load(const AssetType& type, std::string_view address);
  template <class T>
  Asset<T> Load(std::string_view address) {
    return std::static_pointer_cast<T>(Load(AssetTypeOf<T>(), address));
  }
  std::vector<std::unique_ptr<Object>> LoadScene(const ContentFile& file, bool& fog);

  std::shared_ptr<XmlFile> Xml(const ContentFile& file);
  const Theme& GetTheme();

  const Catalogue& Table() const { return *m_catalogue; }
  std::shared_ptr<const Catalogue> SharedTable() const { return m_catalogue; }
  const std::shared_ptr<Pictures>& GetPictures() const { return m_pictures; }
  void Fault(std::string text) { m_report(std::move(text)); }
  Purpose GetPurpose() const { return m_purpose; }

 private:
  std::shared_ptr<void> Make(const AssetType& type, const ContentFile& file);
  Asset<DataAsset> MakeData(const ContentFile& file);

  std::shared_ptr<const Catalogue> m_catalogue;
  Report m_report;
  Purpose m_purpose;
  std::shared_ptr<Pictures> m_pictures = std::make_shared<Pictures>();
  std::map<std::pair<const ContentFile*, std::type_index>, std::weak_ptr<void>> m_assets;
  std::map<const ContentFile*, std::weak_ptr<XmlFile>> m_xml;
  std::set<std::pair<const ContentFile*, std::type_index>> m_loading;  // what needs itself would never end
  Asset<Theme> m_theme;
};

ContentKind KindOf(const AssetType& type);

// A striped plate with the address on it, for what is missing.
Asset<Texture> StandInPicture(std::string_view address);
Asset<Sprite> StandInSprite(std::string_view address);

}  // namespace engine
