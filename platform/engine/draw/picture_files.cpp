// Pictures from and to the bytes of files.

#include <SDL2/SDL_image.h>
#include <fmt/format.h>

#include <algorithm>
#include <cstring>
#include <mutex>
#include <pugixml.hpp>
#include <sstream>

#include "platform/engine/draw/assets.h"
#include "platform/engine/draw/font.h"

namespace engine {
namespace {

using Surface = std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)>;

// A picture whose size no graphics card takes is broken or hostile.
constexpr int kLargestSide = 8192;

// SDL stores the upper row first.
void CopyRows(std::uint8_t* to, std::ptrdiff_t toPitch, const std::uint8_t* from, std::ptrdiff_t fromPitch, int width,
              int height) {
  for (int y = 0; y < height; ++y) {
    std::memcpy(to + toPitch * y, from + fromPitch * (height - 1 - y), static_cast<std::size_t>(width) * 4);
  }
}

Surface ToSurface(const Picture& picture) {
  Surface surface(SDL_CreateRGBSurfaceWithFormat(0, picture.width, picture.height, 32, SDL_PIXELFORMAT_RGBA32),
                  SDL_FreeSurface);
  if (surface) {
    CopyRows(static_cast<std::uint8_t*>(surface->pixels), surface->pitch, picture.rgba.data(), picture.width * 4,
             picture.width, picture.height);
  }
  return surface;
}

// SDL writes to a file or to a block of memory of a known size, so the block grows until the file fits.
template <class Save>
std::vector<std::byte> Encode(const Picture& picture, Save save) {
  Surface surface = ToSurface(picture);
  if (!surface) return {};
  std::vector<std::byte> file(picture.rgba.size() + 4096);
  for (int tries = 0; tries < 3; ++tries, file.resize(file.size() * 2)) {
    SDL_RWops* stream = SDL_RWFromMem(file.data(), static_cast<int>(file.size()));
    if (!stream) return {};
    bool written = save(surface.get(), stream) == 0;
    auto size = static_cast<std::size_t>(SDL_RWtell(stream));
    SDL_RWclose(stream);
    if (written && size < file.size()) {
      file.resize(size);
      return file;
    }
  }
  return {};
}

// The decoder of vector pictures passes over texts, so they become paths: <text x y font-size font-weight text-anchor>.
// Empty when there is none.
std::string WithTextsAsPaths(std::string_view svg) {
  if (svg.find("<text") == svg.npos) return {};
  pugi::xml_document document;
  if (!document.load_buffer(svg.data(), svg.size())) return {};
  for (pugi::xpath_node found : document.select_nodes("//*[local-name()='text']")) {
    pugi::xml_node node = found.node();
    const Font& font = Font::Get(node.attribute("font-weight").as_string() == std::string_view("bold"));
    std::string text = node.text().as_string(), anchor = node.attribute("text-anchor").as_string();
    float size = node.attribute("font-size").as_float(16);
    Vec2 at(node.attribute("x").as_float(), node.attribute("y").as_float());
    float share = anchor == "middle" ? 0.5f : anchor == "end" ? 1.0f : 0.0f;
    node.set_name("path");
    node.remove_children();
    node.append_attribute("d") = font.PathOf(text, at, size, share).c_str();
  }
  std::ostringstream written;
  document.save(written, "", pugi::format_raw);
  return written.str();
}

}  // namespace

Asset<Texture> Texture::Decode(std::span<const std::byte> file, std::string name) {
  // The decoders load their libraries on first use, which is not made for several threads.
  static std::once_flag once;
  std::call_once(once, [] { IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG); });

  // SDL remembers for each thread what went wrong, and frees that only for threads of its own.
  static thread_local const base::OnExit forget(SDL_TLSCleanup);

  if (file.empty()) return nullptr;
  std::string svg = WithTextsAsPaths({reinterpret_cast<const char*>(file.data()), file.size()});
  if (!svg.empty()) file = std::as_bytes(std::span(svg));
  SDL_RWops* stream = SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
  Surface loaded(IMG_Load_RW(stream, 1), SDL_FreeSurface);
  if (!loaded || std::max(loaded->w, loaded->h) > kLargestSide) return nullptr;
  const bool isReady = loaded->format->format == SDL_PIXELFORMAT_RGBA32 && !SDL_HasColorKey(loaded.get());
  Surface surface(isReady ? loaded.release() : SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_RGBA32, 0),
                  SDL_FreeSurface);
  if (!surface) return nullptr;

  Picture picture{surface->w, surface->h, {}};
  picture.rgba.resize(static_cast<std::size_t>(surface->w) * static_cast<std::size_t>(surface->h) * 4);
  CopyRows(picture.rgba.data(), surface->w * 4, static_cast<const std::uint8_t*>(surface->pixels), surface->pitch,
           surface->w, surface->h);
  return From(std::move(picture), std::move(name));
}

std::vector<std::byte> EncodePng(const Picture& picture) {
  return Encode(picture, [](SDL_Surface* surface, SDL_RWops* stream) { return IMG_SavePNG_RW(surface, stream, 0); });
}

std::vector<std::byte> EncodeJpg(const Picture& picture) {
  return Encode(picture,
                [](SDL_Surface* surface, SDL_RWops* stream) { return IMG_SaveJPG_RW(surface, stream, 0, 90); });
}

std::vector<std::byte> EncodeBmp(const Picture& picture) {
  return Encode(picture, [](SDL_Surface* surface, SDL_RWops* stream) { return SDL_SaveBMP_RW(surface, stream, 0); });
}

}  // namespace engine
