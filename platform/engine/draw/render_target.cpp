// What cameras draw into: pictures on the graphics card, with smooth edges.

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <glm/gtc/matrix_transform.hpp>

#include "platform/engine/draw/graphics.h"
#include "platform/engine/draw/painter.h"
#include "platform/engine/draw/window.h"

namespace engine {
namespace {

Asset<RenderTarget>& Active() {
  static Asset<RenderTarget> target;
  return target;
}

}  // namespace

// Drawn with several samples per pixel, and copied together when it is read.
struct RenderTarget::OnCard {
  OnCard(IVec2 size, bool withDepth) : perPixel(Graphics::SparesWork() ? 0 : 4) {
    // Each call fills fields that stand side by side: samples and pixels here, then colours,
    // depths and pixelColours. The order of the fields in the struct matters for this.
    glGenFramebuffers(2, &samples);
    glGenRenderbuffers(3, &colours);
    glBindFramebuffer(GL_FRAMEBUFFER, pixels);
    glBindRenderbuffer(GL_RENDERBUFFER, pixelColours);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, size.x, size.y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, pixelColours);

    glBindFramebuffer(GL_FRAMEBUFFER, samples);
    glBindRenderbuffer(GL_RENDERBUFFER, colours);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, perPixel, GL_RGBA8, size.x, size.y);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, colours);
    if (withDepth) {
      glBindRenderbuffer(GL_RENDERBUFFER, depths);
      glRenderbufferStorageMultisample(GL_RENDERBUFFER, perPixel, GL_DEPTH_COMPONENT24, size.x, size.y);
      glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depths);
    }
    glClearColor(0, 0, 0, 0);
    // glClear obeys the depth mask, so a mask left off by earlier drawing would keep the depths
    // from being cleared. The frame of the samples is still bound from above and is the one
    // cleared.
    glDepthMask(GL_TRUE);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  }
  ~OnCard() {
    if (!Graphics::Get()) return;  // gone with the connection
    glDeleteFramebuffers(2, &samples);
    glDeleteRenderbuffers(3, &colours);
  }
  int perPixel;                      // samples; 0: one, without smoothing
  unsigned samples = 0, pixels = 0;  // frames
  unsigned colours = 0, depths = 0, pixelColours = 0;
};

// A side is at least 1. Without graphics m_onCard stays null: Use and DrawQuad then do nothing,
// and Read gives zeros.
RenderTarget::RenderTarget(IVec2 size, bool depth) : m_size(glm::max(size, IVec2(1))) {
  if (Graphics::Get()) m_onCard = std::make_unique<OnCard>(m_size, depth);
}

// Stands here because unique_ptr can delete an OnCard only where its definition is known.
RenderTarget::~RenderTarget() = default;

void RenderTarget::Use() const {
  if (!m_onCard) return;
  glBindFramebuffer(GL_FRAMEBUFFER, m_onCard->samples);
  glViewport(0, 0, m_size.x, m_size.y);
}

// The samples of a pixel come together only in a picture of the same kind; a window may be of another.
void RenderTarget::CopyTo(unsigned frame) const {
  auto copy = [&](unsigned from, unsigned to) {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    // Frame 0 is the window, where the picture starts at Window::Origin: 800 wide at origin 100,
    // it covers 100 to 900. Both rectangles keep the same size, which a blit from several samples
    // requires.
    const IVec2 low = to == 0 ? Window::Origin() : IVec2(0), high = low + m_size;
    if (low != IVec2(0)) {  // the bars beside the picture
      glClearColor(0, 0, 0, 1);
      glClear(GL_COLOR_BUFFER_BIT);
    }
    glBlitFramebuffer(0, 0, m_size.x, m_size.y, low.x, low.y, high.x, high.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  };
  // With one sample there is nothing to bring together, so a single copy reaches the frame.
  // Callers must have made sure that m_onCard is there.
  if (m_onCard->perPixel == 0) return copy(m_onCard->samples, frame);
  copy(m_onCard->samples, m_onCard->pixels);
  if (frame != m_onCard->pixels) copy(m_onCard->pixels, frame);
}

Picture RenderTarget::Read(std::optional<Area> part) const {
  Area area = part.value_or(Area{0, 0, static_cast<float>(m_size.x), static_cast<float>(m_size.y)});
  IVec2 low(std::lround(area.x), std::lround(area.y));
  Picture picture{std::max(0, static_cast<int>(std::lround(area.width))),
                  std::max(0, static_cast<int>(std::lround(area.height))),
                  {}};
  picture.rgba.resize(static_cast<std::size_t>(picture.width) * static_cast<std::size_t>(picture.height) * 4);
  if (!m_onCard || picture.rgba.empty()) return picture;

  CopyTo(m_onCard->pixels);
  // CopyTo leaves the samples bound for reading, and glReadPixels cannot read from a frame with
  // several samples. Afterwards the samples are bound again, so that drawing can go on.
  glBindFramebuffer(GL_READ_FRAMEBUFFER, m_onCard->pixels);
  glReadPixels(low.x, low.y, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.rgba.data());
  glBindFramebuffer(GL_FRAMEBUFFER, m_onCard->samples);
  for (int y = 0; y < picture.height; ++y) {
    for (int x = 0; x < picture.width; ++x) {
      auto* pixel = const_cast<std::uint8_t*>(picture.At(x, y));
      // OpenGL leaves values from outside the frame undefined, so a part that reaches over the
      // edge gets clear pixels there.
      bool inside = low.x + x >= 0 && low.x + x < m_size.x && low.y + y >= 0 && low.y + y < m_size.y;
      if (!inside) std::fill_n(pixel, 4, std::uint8_t{0});
      unsigned alpha = pixel[3];
      if (alpha == 0 || alpha == 255) continue;
      // On the card colours are multiplied by their alpha.
      for (int i = 0; i < 3; ++i) {
        // Half of alpha is added to round to the nearest: 64 at alpha 128 gives 16384 / 128 = 128.
        // The limit catches a colour greater than its alpha, as 200 at alpha 100 would give 510.
        pixel[i] = static_cast<std::uint8_t>(std::min(255u, (pixel[i] * 255u + alpha / 2) / alpha));
      }
    }
  }
  return picture;
}

// Only whether depthBits is above 0 counts; any positive number gives depths of 24 bits.
Asset<RenderTarget> TemporaryTarget(int width, int height, int depthBits) {
  return Asset<RenderTarget>(new RenderTarget({width, height}, depthBits > 0));
}

Asset<RenderTarget> ActiveTarget() { return Active(); }
void SetActiveTarget(Asset<RenderTarget> target) { Active() = std::move(target); }

Picture ReadTarget(Area part) {
  if (Active()) return Active()->Read(part);
  DrawMissedFrame();
  Graphics* graphics = Graphics::Get();
  if (graphics && graphics->Screen()) return graphics->Screen()->Read(part);
  Picture none{static_cast<int>(part.width), static_cast<int>(part.height), {}};
  none.rgba.resize(static_cast<std::size_t>(none.width) * static_cast<std::size_t>(none.height) * 4);
  return none;
}

void DrawQuad(RenderTarget& target, const Texture& texture, Vec2 low, Vec2 high) {
  if (!target.m_onCard) return;
  target.Use();
  Painter painter;
  // Makes low and high shares of the target, counted from the bottom left: 0 becomes -1, 0.25
  // becomes -0.5 and 1 stays 1.
  painter.Begin({.toScreen = glm::translate(Mat4(1), Vec3(-1, -1, 0)) * glm::scale(Mat4(1), Vec3(2, 2, 1))});
  Vec2 size(texture.Width(), texture.Height());
  painter.Picture(&texture, {0, 0, size.x, size.y}, {low.x, low.y, high.x - low.x, high.y - low.y},
                  {Colour{}, Colour{}, Colour{}, Colour{}});
  painter.Flush();
}

}  // namespace engine
