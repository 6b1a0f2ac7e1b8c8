#pragma once
// Small pictures and letters lie together on a few large pages, so that neighbours on the screen can be drawn in one
// call. For the engine's own use.

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "platform/engine/draw/font.h"

namespace engine {

// A name that the graphics card gave to a texture. It may end on any thread, and after the card's connection.
class CardTexture {
 public:
  CardTexture() = default;
  explicit CardTexture(unsigned name);
  CardTexture(CardTexture&& other) noexcept { *this = std::move(other); }
  CardTexture& operator=(CardTexture&& other) noexcept {
    std::swap(m_name, other.m_name);
    std::swap(m_connection, other.m_connection);
    return *this;
  }
  ~CardTexture();
  unsigned Name() const;         // 0 when there is none on the present connection
  static void NewConnection();   // all names given so far are void
  static void DeleteReleased();  // those that have ended since

 private:
  unsigned m_name = 0;
  int m_connection = 0;
};

// A point of a picture, in pixels, lies at start + point * pixel of the page.
struct PagePlace {
  unsigned page = 0;
  Vec2 start{0}, pixel{0};
  bool isOpaque = false;  // everywhere
};

struct LetterPlace : PagePlace {
  Vec2 size{0};          // of the shape, in pixels
  Vec2 low{0}, high{0};  // where it lies around the letter's origin, as shares of the text size
};

// What the graphics card keeps of a texture.
struct TextureOnCard {
  PagePlace place;
  std::uint64_t filling = 0;  // of the pages when it was put there
  CardTexture own;            // for solid bodies
  CardTexture ownPage;        // for a picture that is too large for the others' pages
};

class TexturePages {
 public:
  TexturePages();

  // Each puts there what is new. Null when the pages are full: then draw what waits, call Clear and ask again.
  const PagePlace* Find(const Picture& picture, TextureOnCard& kept);
  const LetterPlace* Find(const Glyph& glyph);
  const PagePlace* Plain();  // white
  void Clear();

 private:
  struct Shelf {
    int page, y, height, end;
  };
  std::optional<IVec2> FindRoom(IVec2 size, unsigned& page);
  bool Put(const Picture& picture, PagePlace& place);

  std::vector<CardTexture> m_pages;
  std::uint64_t m_filling = 0;
  std::vector<Shelf> m_shelves;
  std::map<std::pair<bool, char32_t>, LetterPlace> m_letters;
  std::optional<PagePlace> m_plain;
};

std::vector<std::uint8_t> MultipliedByAlpha(const Picture& picture);

// Of the bound texture, or of a part of it. Without a graphics card the driver would take far longer to fill them.
void FillLevels(IVec2 at, IVec2 size, std::vector<std::uint8_t> pixels, int levels);

}  // namespace engine
