/*
 * Turns addresses into shared assets. Load finds the file in the catalogue, gives out the asset if
 * somebody still holds it, and otherwise has Make build it according to its type, which may call
 * Load again for what the asset refers to. The store and Pictures remember assets only weakly, so
 * whoever wants to keep one must hold it. Pictures locks its table and may be used from several
 * threads, as ReadAhead does to decode pictures in advance; the store's own tables have no lock
 * here and belong to one thread at a time.
 */
#include "platform/engine/content/asset_store.h"

#include <fmt/format.h>

#include <atomic>
#include <future>

#include "platform/base/file.h"
#include "platform/engine/content/blank_pictures.h"
#include "platform/engine/content/content.h"
#include "platform/engine/content/object_reader.h"
#include "platform/engine/draw/font.h"

namespace engine {
namespace {

std::map<std::type_index, ReadAsset>& Readers() {
  // Made at the first call, so readers can be added while the static objects of other files are
  // still being built.
  static std::map<std::type_index, ReadAsset> readers;
  return readers;
}

}  // namespace

// False when the type already has a reader; the first one stays.
bool AddAssetReader(const std::type_info& type, ReadAsset read) { return Readers().emplace(type, read).second; }

ContentKind KindOf(const AssetType& type) {
  if (type.type == typeid(Texture) || type.type == typeid(Sprite)) return ContentKind::Picture;
  if (type.type == typeid(Template)) return ContentKind::Template;
  return type.fromData ? ContentKind::Data : ContentKind::File;
}

// --- pictures

static std::atomic<bool> g_blanksPictures = false;

void BlankPictures(bool on) { g_blanksPictures = on; }

// While blanks are on, a picture that parses as XML is not drawn: its root's width and height give
// a texture of that size without pixels. Anything else is decoded as usual. The results are held
// for the rest of the run.
static Asset<Texture> DecodePicture(const std::string& text, const std::string& name) {
  auto decode = [&] { return Texture::Decode(std::as_bytes(std::span(text)), name); };
  if (!g_blanksPictures) return decode();
  static std::mutex mutex;
  static std::map<std::pair<std::string, std::string>, Asset<Texture>> blanks;
  std::lock_guard lock(mutex);
  // The text is part of the key, because files in different folders, or one file filled with
  // different rows, can share a name.
  Asset<Texture>& blank = blanks[{name, text}];
  if (blank) return blank;
  pugi::xml_document drawing;
  if (!drawing.load_buffer(text.data(), text.size())) return blank = decode();
  const pugi::xml_node root = drawing.document_element();
  return blank = Texture::From({root.attribute("width").as_int(), root.attribute("height").as_int(), {}}, name);
}

Asset<Texture> Pictures::Get(const ContentFile& file) {
  std::unique_lock table(m_mutex);
  // The entry is used after the table is unlocked, so m_known must neither move nor drop its
  // entries.
  Entry& entry = m_known[&file];
  table.unlock();
  // A lock for each picture: different ones are decoded at the same time, while a second request
  // for the same one waits here and then finds the texture on the next line.
  std::lock_guard decoding(entry.mutex);
  if (auto known = entry.texture.lock()) return known;
  auto text = base::ReadFile(file.path);
  if (!text) return nullptr;
  // The row must go in before decoding, since it changes the text the picture is made from.
  if (file.row) text = FillRow(std::move(*text), *file.row);
  auto texture = DecodePicture(*text, std::string(LastPart(file.address)));
  entry.texture = texture;
  return texture;
}

static std::vector<Asset<Texture>> DecodeSideBySide(Pictures& pictures, const std::vector<const ContentFile*>& files) {
  constexpr std::size_t kMostHelpers = 3, kFilesPerHelper = 4;
  std::vector<Asset<Texture>> read(files.size());
  std::atomic<std::size_t> next = 0;
  auto work = [&] {
    // Each index is handed out once, so no two threads write the same element, and the results
    // keep the order of the files.
    for (std::size_t i = next++; i < files.size(); i = next++) read[i] = pictures.Get(*files[i]);
  };
  // One helper for four files, three at most: 3 files get none, 9 get two. The futures are
  // declared after what the helpers use, so if work throws here, their destructors still wait for
  // the helpers first.
  std::vector<std::future<void>> helpers(std::min(kMostHelpers, files.size() / kFilesPerHelper));
  for (auto& helper : helpers) helper = std::async(std::launch::async, work);
  work();
  // Waits for the helper and throws again what it threw.
  for (auto& helper : helpers) helper.get();
  return read;
}

// Follows the attributes of the given files, and of the files these name, to all the pictures they
// lead to. The caller must hold the result until the pictures are in use, because Pictures alone
// does not keep them.
std::vector<Asset<Texture>> ReadAhead(const Catalogue& catalogue, Pictures& pictures,
                                      const std::vector<const ContentFile*>& files) {
  std::vector<const ContentFile*> waiting = files, found;
  std::set<const ContentFile*> known(files.begin(), files.end());
  auto visit = [&](std::string_view text) {
    // An attribute may name several files: "ui/a; @ui/b" asks for ui/a and ui/b. Text that is no
    // address simply finds nothing.
    for (std::string_view entry : base::Split(text, ';')) {
      entry = base::Trim(entry);
      if (entry.starts_with('@')) entry.remove_prefix(1);
      for (const ContentFile* file : catalogue.FindAll(entry)) {
        // Scenes are not followed. A file enters the list only the first time it is met, so files
        // that name each other cannot keep the loop going.
        if (file->kind != ContentKind::Scene && known.insert(file).second) waiting.push_back(file);
      }
    }
  };
  while (!waiting.empty()) {
    const ContentFile& file = *waiting.back();
    waiting.pop_back();
    if (file.kind == ContentKind::Picture) {
      found.push_back(&file);
    } else if (file.kind != ContentKind::File) {
      pugi::xml_document document;
      document.load_file(file.path.c_str());
      // A file that cannot be opened leaves the document empty and adds nothing.
      for (const pugi::xpath_node& node : document.select_nodes("//@*")) visit(node.attribute().value());
    }
  }
  return DecodeSideBySide(pictures, found);
}

// Light and dark stripes, and the address in the middle, broken into lines.
Asset<Texture> StandInPicture(std::string_view address) {
  constexpr int kSide = 240, kStripe = 24, kMargin = 10;
  constexpr float kSize = 26;
  Picture picture{kSide, kSide, std::vector<std::uint8_t>(kSide * kSide * 4, 255)};
  // Mixes a grey into one pixel and leaves its alpha at 255; pixels outside the picture are
  // skipped, so letters may stick out. White at opacity 51 over 70 gives (70 * 204 + 255 * 51) /
  // 255 = 107.
  auto paint = [&](int x, int y, int brightness, int opacity) {
    if (x < 0 || y < 0 || x >= kSide || y >= kSide) return;
    for (int part = 0; part < 3; ++part) {
      auto& value = picture.rgba[static_cast<std::size_t>((y * kSide + x) * 4 + part)];
      value = static_cast<std::uint8_t>((value * (255 - opacity) + brightness * opacity) / 255);
    }
  };
  for (int y = 0; y < kSide; ++y) {
    // The sum x + y makes the stripes diagonal: 0 to 23 gives 110, 24 to 47 gives 70.
    for (int x = 0; x < kSide; ++x) paint(x, y, (x + y) / kStripe % 2 ? 70 : 110, 255);
  }
  const Font& font = Font::Get(true);
  // The first line starts at y = 240 - 10 - 26 = 204, and each break takes a line height off.
  float x = kMargin, y = kSide - kMargin - kSize;
  for (char character : address) {
    Font::Shape shape = font.Draw(static_cast<unsigned char>(character));
    float advance = font.Find(static_cast<unsigned char>(character)).advance * kSize;
    // Breaks before a character that would pass x = 230, wherever that falls in the address.
    if (x + advance > kSide - kMargin) std::tie(x, y) = std::tuple(kMargin, y - kSize * font.LineHeight());
    Vec2 low = shape.low * kSize, extent = (shape.high - shape.low) * kSize;
    for (int down = 0; shape.width > 0 && down < extent.y; ++down) {
      for (int across = 0; across < extent.x; ++across) {
        // The middle of the pixel, scaled to the shape's own grid: with 13 pixels for 26 columns,
        // pixel 0 reads column 1.
        int column = static_cast<int>((static_cast<float>(across) + 0.5f) / extent.x * static_cast<float>(shape.width));
        int row = static_cast<int>((static_cast<float>(down) + 0.5f) / extent.y * static_cast<float>(shape.height));
        int distance = shape.distances[static_cast<std::size_t>(std::min(row, shape.height - 1) * shape.width +
                                                                std::min(column, shape.width - 1))];
        // Distances up to 118 leave the stripes as they are, 128 gives opacity 120, and from 140
        // on the letter is full white; the steps between smooth its edge.
        paint(static_cast<int>(x + low.x) + across, static_cast<int>(y + low.y) + down, 255,
              std::clamp((distance - 118) * 12, 0, 255));
      }
    }
    x += advance;
  }
  return Texture::From(std::move(picture), std::string(address));
}

static Asset<Sprite> SpriteOf(Asset<Texture> texture, std::string name) {
  // Measured before the texture is moved away below. The texture must not be null.
  Area all{0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
  return std::make_shared<Sprite>(Sprite{.name = std::move(name), .texture = std::move(texture), .part = all});
}

Asset<Sprite> StandInSprite(std::string_view address) {
  return SpriteOf(StandInPicture(address), std::string(address));
}

// --- the store

AssetStore::AssetStore(std::shared_ptr<const Catalogue> catalogue, Report report, Purpose purpose)
    : m_catalogue(std::move(catalogue)), m_report(std::move(report)), m_purpose(purpose) {}

std::shared_ptr<void> AssetStore::Load(const AssetType& type, std::string_view address) {
  const ContentFile* file = m_catalogue->Find(address, KindOf(type));
  if (!file) return nullptr;
  // A data asset is shared by everybody, whatever class they ask for.
  std::pair<const ContentFile*, std::type_index> key{file, type.fromData ? typeid(DataAsset) : type.type};
  // Making the asset can add other entries while this reference is in use, so m_assets must keep
  // its entries in place.
  auto& known = m_assets[key];
  std::shared_ptr<void> asset = known.lock();
  if (!asset) {
    // The key is still in the set only while the same asset is being made further up the call
    // chain. Going on would never end, so the inner request gets null.
    if (!m_loading.insert(key).second) {
      Fault(fmt::format("{}: refers to itself", file->path.string()));
      return nullptr;
    }
    // Also runs when Make throws; a key left behind would make later requests look like a circle.
    base::OnExit done([&] { m_loading.erase(key); });
    asset = Make(type, *file);
    known = asset;
  }
  // MakeData's pointer was stored as a DataAsset, so it must be cast back to exactly that before
  // fromData turns it into the class asked for.
  return type.fromData && asset ? type.fromData(std::static_pointer_cast<DataAsset>(asset)) : asset;
}

std::shared_ptr<void> AssetStore::Make(const AssetType& type, const ContentFile& file) {
  std::string name(LastPart(file.address));
  if (type.fromData) return MakeData(file);
  if (type.type == typeid(Texture)) {
    auto texture = m_pictures->Get(file);
    if (!texture) Fault(fmt::format("{}: the picture cannot be read", file.path.string()));
    // A broken picture is reported but still gives a texture, so that what uses it can be built
    // and shows the address.
    return texture ? texture : StandInPicture(file.address);
  }
  if (type.type == typeid(Sprite)) {
    // Through Load, not Pictures, so that the sprite shares its texture with those who ask for the
    // texture itself.
    auto texture = Load<Texture>(file.address);
    if (!texture) return nullptr;
    auto sprite = SpriteOf(texture, name);
    sprite->pivot = file.pivot;
    sprite->border = file.border;
    sprite->pixelsPerUnit = file.pixelsPerUnit;
    return sprite;
  }
  if (type.type == typeid(Template)) {
    return std::make_shared<Template>(Template{Asset<Object>(ObjectReader(*this).ReadTemplate(file))});
  }
  auto text = base::ReadFile(file.path);
  if (!text) {
    Fault(fmt::format("{}: cannot be read", file.path.string()));
    return nullptr;
  }
  auto bytes = std::as_bytes(std::span(*text));
  if (type.type == typeid(TextFile)) {
    // The text is copied, not moved, because bytes still points into it.
    return std::make_shared<TextFile>(TextFile{std::move(name), *text, {bytes.begin(), bytes.end()}});
  }
  auto reader = Readers().find(type.type);
  // A type without a reader ends in the same fault as a file its reader refuses.
  std::shared_ptr<void> read = reader == Readers().end() ? nullptr : reader->second(bytes, std::move(name));
  if (!read) Fault(fmt::format("{}: cannot be read", file.path.string()));
  return read;
}

Asset<DataAsset> AssetStore::MakeData(const ContentFile& file) {
  auto xml = Xml(file);
  pugi::xml_node root = xml->document.document_element();
  // The root element's name chooses the class; the cast gives null for an unknown name as well as
  // for a class that is no data asset.
  auto asset = std::dynamic_pointer_cast<DataAsset>(MakeAuthoredNamed(root.name()));
  if (!asset) {
    Fault(fmt::format("{}: there is no data asset class \"{}\"", xml->Place(root), root.name()));
    return nullptr;
  }
  asset->name = LastPart(file.address);
  // The theme's styles name its colours, so it must be there before it is whole.
  if (auto theme = std::dynamic_pointer_cast<Theme>(asset)) m_theme = theme;
  auto uses = std::make_shared<Uses>();
  FieldReader(*this, *uses).ReadFields(*xml, root, static_cast<Authored*>(asset.get()), Fields::Of(*asset));
  asset->uses = uses;
  for (const Field& field : Fields::Of(*asset).All()) {  // as for components: its private wiring must be there
    std::string name(field.name);
    bool isEmpty = field.kind->isEmpty && field.kind->isEmpty(field.In(static_cast<Authored*>(asset.get())));
    // Only a field that the file does not mention is a fault: an attribute or child of that name,
    // even an empty one, shows that the emptiness is meant.
    if (isEmpty && name.starts_with("m_") && !root.attribute(name.c_str()) && !root.child(name.c_str())) {
      Fault(fmt::format("{}: {} is empty", xml->Place(root), name));
    }
  }
  // Comes after the fields have been read, so it can rely on them; the faults it leaves are
  // reported next with the file's place.
  asset->OnLoaded();
  for (const std::string& fault : asset->TakeFaults()) Fault(fmt::format("{}: {}", xml->Place(root), fault));
  return asset;
}

// The objects belong to the caller, and the store keeps no record of them.
std::vector<std::unique_ptr<Object>> AssetStore::LoadScene(const ContentFile& file, bool& fog) {
  return ObjectReader(*this).ReadScene(file, fog);
}

std::shared_ptr<XmlFile> AssetStore::Xml(const ContentFile& file) {
  // A parsed file is shared as long as somebody holds it, and read again after that.
  auto xml = m_xml[&file].lock();
  if (!xml) {
    std::string name = file.address + file.path.extension().string();
    m_xml[&file] = xml = XmlFile::Read(file.path, std::move(name), m_report);
  }
  return xml;
}

const Theme& AssetStore::GetTheme() {
  if (!m_theme) {
    // Must be set before Load: a call to GetTheme during the loading then finds a theme instead of
    // starting another load. MakeData soon replaces it with the one being read.
    m_theme = std::make_shared<Theme>();  // an empty one while there is no file
    if (auto theme = Load<Theme>("ui/theme")) m_theme = theme;
  }
  return *m_theme;
}

}  // namespace engine
