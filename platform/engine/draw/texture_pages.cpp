#include "platform/engine/draw/texture_pages.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <mutex>

#include "platform/engine/draw/graphics.h"

namespace engine {
namespace {

constexpr IVec2 kPage{2048, 1056};  // twice as high as the largest picture with its rim
constexpr int kMostPages = 16, kUsualPages = 6;
constexpr int kLargest = 512;  // side of a picture that shares a page; larger ones would leave much of it empty
constexpr int kLevels = 4;     // each half as large as the one before

// Room around each picture that repeats its rim: enough for the smallest level to stay clear of its neighbours.
constexpr int kRim = 1 << (kLevels - 1);

int RoundedUp(int size) { return (size + kRim - 1) / kRim * kRim; }

std::mutex g_mutex;
std::vector<unsigned> g_released;
int g_connection = 0;

CardTexture NewPage(IVec2 size) {
  unsigned name = 0;
  glGenTextures(1, &name);
  glBindTexture(GL_TEXTURE_2D, name);
  glTexStorage2D(GL_TEXTURE_2D, kLevels, GL_RGBA8, size.x, size.y);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, Graphics::SmallPictureFilter());
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  return CardTexture(name);
}

std::vector<std::uint8_t> HalfAsLarge(const std::vector<std::uint8_t>& pixels, IVec2 size) {
  std::vector<std::uint8_t> half(pixels.size() / 4);
  std::size_t row = static_cast<std::size_t>(size.x) * 4, to = 0;
  for (std::size_t y = 0; y + 1 < static_cast<std::size_t>(size.y); y += 2) {
    for (std::size_t x = 0; x + 1 < static_cast<std::size_t>(size.x); x += 2) {
      const std::uint8_t* from = &pixels[y * row + x * 4];
      for (std::size_t i = 0; i < 4; ++i) {
        half[to++] = static_cast<std::uint8_t>((from[i] + from[i + 4] + from[i + row] + from[i + row + 4] + 2) / 4);
      }
    }
  }
  return half;
}

bool IsOpaque(const Picture& picture) {
  for (std::size_t i = 3; i < picture.rgba.size(); i += 4) {
    if (picture.rgba[i] != 255) return false;
  }
  return true;
}

}  // namespace

void FillLevels(IVec2 at, IVec2 size, std::vector<std::uint8_t> pixels, int levels) {
  for (int level = 0; level < levels; ++level) {
    if (level > 0) pixels = HalfAsLarge(pixels, size >> (level - 1));
    const IVec2 from = at >> level, part = size >> level;
    glTexSubImage2D(GL_TEXTURE_2D, level, from.x, from.y, part.x, part.y, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  }
}

CardTexture::CardTexture(unsigned name) : m_name(name), m_connection(g_connection) {}

CardTexture::~CardTexture() {
  if (m_name == 0) return;
  std::lock_guard lock(g_mutex);
  if (m_connection == g_connection) g_released.push_back(m_name);
}

unsigned CardTexture::Name() const { return m_connection == g_connection ? m_name : 0; }

void CardTexture::NewConnection() {
  std::lock_guard lock(g_mutex);
  ++g_connection;
  g_released.clear();
}

void CardTexture::DeleteReleased() {
  std::lock_guard lock(g_mutex);
  glDeleteTextures(static_cast<int>(g_released.size()), g_released.data());
  g_released.clear();
}

// Half transparent rims stay clean when pictures are scaled, because colour counts only as much as it is seen.
std::vector<std::uint8_t> MultipliedByAlpha(const Picture& picture) {
  std::vector<std::uint8_t> pixels(picture.rgba.size());
  for (std::size_t i = 0; i < pixels.size(); i += 4) {
    unsigned alpha = picture.rgba[i + 3];
    for (std::size_t c = 0; c < 3; ++c) {
      pixels[i + c] = static_cast<std::uint8_t>((picture.rgba[i + c] * alpha + 127) / 255);
    }
    pixels[i + 3] = static_cast<std::uint8_t>(alpha);
  }
  return pixels;
}

TexturePages::TexturePages() { Clear(); }

void TexturePages::Clear() {
  static std::uint64_t fillings = 0;
  m_filling = ++fillings;
  m_shelves.clear();
  m_letters.clear();
  m_plain.reset();
  // Without a graphics card a page takes long to make, which would hold up the screen whose pictures need it. So the
  // pages are kept, and the usual ones made behind the first loading screen: only what is drawn before waits for none.
  while (Graphics::SparesWork() && !m_pages.empty() && std::ssize(m_pages) < kUsualPages) {
    m_pages.push_back(NewPage(kPage));
  }
}

// The lowest shelf that fits without much waste, or a new one.
std::optional<IVec2> TexturePages::FindRoom(IVec2 size, unsigned& page) {
  Shelf* best = nullptr;
  for (Shelf& shelf : m_shelves) {
    bool fits = shelf.height >= size.y && shelf.height <= size.y * 3 / 2 + kRim && shelf.end + size.x <= kPage.x;
    if (fits && (!best || shelf.height < best->height)) best = &shelf;
  }
  if (!best) {
    for (int each = 0; each < kMostPages && !best; ++each) {
      int top = 0;
      for (const Shelf& shelf : m_shelves) {
        if (shelf.page == each) top = std::max(top, shelf.y + shelf.height);
      }
      if (top + size.y <= kPage.y) best = &m_shelves.emplace_back(Shelf{each, top, size.y, 0});
    }
  }
  if (!best) return std::nullopt;
  // Made when first needed: without a graphics card each takes its time.
  if (best->page == std::ssize(m_pages)) m_pages.push_back(NewPage(kPage));
  page = m_pages[static_cast<std::size_t>(best->page)].Name();
  IVec2 room(best->end, best->y);
  best->end += size.x;
  return room;
}

bool TexturePages::Put(const Picture& picture, PagePlace& place) {
  IVec2 size(RoundedUp(picture.width + 2 * kRim), RoundedUp(picture.height + 2 * kRim));
  auto room = FindRoom(size, place.page);
  if (!room) return false;

  std::vector<std::uint8_t> inside = MultipliedByAlpha(picture);
  std::vector<std::uint8_t> pixels(static_cast<std::size_t>(size.x) * static_cast<std::size_t>(size.y) * 4);
  auto* to = pixels.data();
  for (int y = 0; y < size.y; ++y) {
    int row = std::clamp(y - kRim, 0, picture.height - 1) * picture.width;
    for (int x = 0; x < size.x; ++x, to += 4) {
      std::copy_n(&inside[static_cast<std::size_t>(row + std::clamp(x - kRim, 0, picture.width - 1)) * 4], 4, to);
    }
  }
  glBindTexture(GL_TEXTURE_2D, place.page);
  FillLevels(*room, size, std::move(pixels), kLevels);
  place.pixel = 1.0f / Vec2(kPage);
  place.start = Vec2(*room + kRim) * place.pixel;
  place.isOpaque = IsOpaque(picture);
  return true;
}

const PagePlace* TexturePages::Find(const Picture& picture, TextureOnCard& kept) {
  if (kept.ownPage.Name() != 0 || kept.filling == m_filling) return &kept.place;
  if (picture.width == 0 || picture.height == 0) return Plain();
  if (std::max(picture.width, picture.height) <= kLargest) {
    if (!Put(picture, kept.place)) return nullptr;
    kept.filling = m_filling;
    return &kept.place;
  }
  IVec2 size(picture.width, picture.height);
  kept.ownPage = NewPage(size);
  FillLevels({0, 0}, size, MultipliedByAlpha(picture), kLevels);
  kept.place = {kept.ownPage.Name(), Vec2(0), 1.0f / Vec2(size), IsOpaque(picture)};
  return &kept.place;
}

const LetterPlace* TexturePages::Find(const Glyph& glyph) {
  auto [entry, isNew] = m_letters.try_emplace({glyph.bold, glyph.character});
  if (!isNew) return &entry->second;
  Font::Shape shape = Font::Get(glyph.bold).Draw(glyph.character);
  Picture picture{std::max(shape.width, 1), std::max(shape.height, 1), {}};
  picture.rgba.resize(static_cast<std::size_t>(picture.width) * static_cast<std::size_t>(picture.height) * 4);
  for (std::size_t i = 0; i < shape.distances.size(); ++i) picture.rgba[i * 4 + 3] = shape.distances[i];
  entry->second.size = Vec2(picture.width, picture.height);
  entry->second.low = shape.low;
  entry->second.high = shape.high;
  if (Put(picture, entry->second)) return &entry->second;
  m_letters.erase(entry);
  return nullptr;
}

const PagePlace* TexturePages::Plain() {
  if (!m_plain) {
    PagePlace place;
    if (!Put({1, 1, {255, 255, 255, 255}}, place)) return nullptr;
    m_plain = place;
  }
  return &*m_plain;
}

}  // namespace engine
