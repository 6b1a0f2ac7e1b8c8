/*
 * Owns the OpenGL ES 3 connection, to a window or without a display, and turns lists of corners
 * and bodies into draw calls. The constructor opens the connection first, since programs, buffers
 * and pages can only be made in it, and then publishes the object for Get. A frame starts with
 * BeginFrame, which makes and clears the screen target; DrawFlat and DrawSolid then draw into the
 * target in use, and Present shows the result in a window. For solid things SetBodies must come
 * before the runs that count in it. Colours are multiplied by their alpha throughout, as the
 * blending set in the constructor expects.
 */
#include "platform/engine/draw/graphics.h"

#include <SDL2/SDL.h>
#include <epoxy/egl.h>
#include <epoxy/gl.h>
#include <fmt/core.h>

#include <algorithm>
#include <bit>
#include <cstddef>
#include <stdexcept>

#include "platform/engine/draw/shaders.h"
#include "platform/engine/draw/window.h"

namespace engine {
namespace {

// Set at the end of the constructor and cleared in the destructor, so a constructor that throws
// leaves it as it was.
Graphics* g_graphics = nullptr;
bool g_sparesWork = false;

// Needs a current connection, since the name of the renderer is asked from it. A part of the name
// is enough for a match.
bool IsDrawnByProcessor() {
  const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  return std::ranges::any_of(std::array{"llvmpipe", "softpipe", "SwiftShader", "Software"},
                             [&](const char* name) { return renderer.find(name) != renderer.npos; });
}

unsigned Compile(unsigned kind, const std::string& constants, const char* source) {
  unsigned shader = glCreateShader(kind);
  // The version has to be the very first line of a shader, so the constants go between it and the
  // source instead of before both.
  const std::array parts{"#version 300 es\n", constants.c_str(), source};
  glShaderSource(shader, parts.size(), parts.data(), nullptr);
  glCompileShader(shader);
  int good = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
  if (!good) {
    std::array<char, 2000> text{};
    glGetShaderInfoLog(shader, static_cast<int>(text.size()), nullptr, text.data());
    throw std::runtime_error(fmt::format("A shader cannot be used: {}", text.data()));
  }
  return shader;
}

// Values that stand behind one another in a record, as one input of a program.
template <class Record>
void SetInput(unsigned index, int parts, std::size_t offset) {
  // Both calls write into the vertex array bound at the moment, and the pointer keeps the buffer
  // then bound to GL_ARRAY_BUFFER. Both must be bound before this is called.
  glEnableVertexAttribArray(index);
  glVertexAttribPointer(index, parts, GL_FLOAT, GL_FALSE, sizeof(Record), reinterpret_cast<const void*>(offset));
}

}  // namespace

// --- connection: a window's, or one without a display

struct Graphics::Connection {
  explicit Connection(Drawing drawing) {
    if (drawing == Drawing::Window) {
      window = SDL_GL_CreateContext(Window::Handle());
      if (!window) throw std::runtime_error(fmt::format("There is no OpenGL ES 3: {}", SDL_GetError()));
      // Swapping waits for the screen's refresh, which also paces the frames.
      SDL_GL_SetSwapInterval(1);
      return;
    }
    display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    const int wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, EGL_PBUFFER_BIT, EGL_NONE};
    const int version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
    EGLConfig form = nullptr;
    int count = 0;
    // Each step needs the one before it, so the chain stops at the first failure. The context then
    // stays null and the check below throws.
    bool made = eglInitialize(display, nullptr, nullptr) && eglBindAPI(EGL_OPENGL_ES_API) &&
                eglChooseConfig(display, wanted, &form, 1, &count) && count > 0;
    if (made) offscreen = eglCreateContext(display, form, EGL_NO_CONTEXT, version);
    // The context is made current without a surface, so there is no picture of its own to draw on:
    // all drawing has to go into render targets.
    if (!offscreen || !eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, offscreen)) {
      throw std::runtime_error("There is no OpenGL ES 3 to draw with outside of a window");
    }
  }
  ~Connection() {
    if (window) SDL_GL_DeleteContext(window);
    if (!offscreen) return;
    // A context that is still current would not be destroyed at once, so it is let go first.
    eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
    eglDestroyContext(display, offscreen);
  }
  Connection(const Connection&) = delete;

  SDL_GLContext window = nullptr;
  EGLDisplay display = nullptr;
  EGLContext offscreen = nullptr;
};

// A linked pair of shaders with the places of its variables. Both shaders get the same constants.
// A variable that a program lacks has the place -1, which OpenGL ignores when it is set, so
// callers need not ask which program has which.
struct Graphics::Program {
  Program(const char* corners, const char* pixels, const std::string& constants = "") : name(glCreateProgram()) {
    for (unsigned shader :
         {Compile(GL_VERTEX_SHADER, constants, corners), Compile(GL_FRAGMENT_SHADER, constants, pixels)}) {
      glAttachShader(name, shader);
      // A shader that is attached is only marked here; it goes when the program does.
      glDeleteShader(shader);
    }
    glLinkProgram(name);
    int good = 0;
    glGetProgramiv(name, GL_LINK_STATUS, &good);
    std::array<char, 2000> text{};
    glGetProgramInfoLog(name, static_cast<int>(text.size()), nullptr, text.data());
    if (!good) throw std::runtime_error(fmt::format("The shaders of a program do not fit together: {}", text.data()));
    toScreen = At("uToScreen");
    fog = At("uFog");
    fogRange = At("uFogRange");
    sun = At("uSun");
    // Uniforms are set on the program in use. These two stay for good: digits come from texture
    // unit 1, while other pictures keep the default unit 0.
    glUseProgram(name);
    glUniform1i(At("uDigits"), 1);
    // From the outline to the end of the reach the stored distance falls by about half its range.
    // The reach is 12 / 72 * 72 = 12 texels, so one texel is 0.5 / 12, about 0.042.
    glUniform1f(At("uDistancePerTexel"), 0.5f / (Font::kReach * Font::kPixels));
  }
  int At(const char* variable) const { return glGetUniformLocation(name, variable); }

  unsigned name;
  int toScreen, fog, fogRange, sun;
};

struct Graphics::Buffers {
  Buffers() {
    // These calls fill several members from the named one on: flat and solid here, the five
    // buffers below. Their declarations must stay together and in this order.
    glGenVertexArrays(2, &flat);
    glGenBuffers(5, &flatCorners);

    glBindVertexArray(flat);
    glBindBuffer(GL_ARRAY_BUFFER, flatCorners);
    // The binding of the index buffer belongs to the vertex array, which is why DrawFlat can fill
    // it after binding nothing but flat.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, flatTriangles);
    SetInput<FlatCorner>(0, 3, offsetof(FlatCorner, position));
    SetInput<FlatCorner>(1, 2, offsetof(FlatCorner, place));
    // Colour bytes arrive in the shader as 0 to 1, the look below as whole numbers.
    glEnableVertexAttribArray(2);
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(FlatCorner),
                          reinterpret_cast<const void*>(offsetof(FlatCorner, colour)));
    glEnableVertexAttribArray(3);
    glVertexAttribIPointer(3, 4, GL_UNSIGNED_BYTE, sizeof(FlatCorner),
                           reinterpret_cast<const void*>(offsetof(FlatCorner, look)));

    // All shapes lie in one pair of buffers, one after the other.
    std::vector<Shape::Corner> corners;
    std::vector<std::uint16_t> triangles;
    for (const Shape& shape : Shapes()) {
      // Counted in indices, in the order of Shapes(). DrawSolid looks it up by a shape's number,
      // so numbers must follow that order.
      starts.push_back(static_cast<int>(triangles.size()));
      for (std::uint16_t corner : shape.triangles) {
        // Moves the index past the corners of all earlier shapes: after a shape of 24 corners,
        // corner 2 becomes 26. The own corners must therefore be added after this loop. With 16
        // bits an index, all shapes together can have 65536 corners.
        triangles.push_back(static_cast<std::uint16_t>(corner + corners.size()));
      }
      corners.insert(corners.end(), shape.corners.begin(), shape.corners.end());
    }
    glBindVertexArray(solid);
    glBindBuffer(GL_ARRAY_BUFFER, solidCorners);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(Shape::Corner)), corners.data(),
                 GL_STATIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, solidTriangles);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(triangles.size() * sizeof(std::uint16_t)),
                 triangles.data(), GL_STATIC_DRAW);
    SetInput<Shape::Corner>(0, 3, offsetof(Shape::Corner, position));
    SetInput<Shape::Corner>(1, 3, offsetof(Shape::Corner, normal));
    SetInput<Shape::Corner>(2, 2, offsetof(Shape::Corner, place));
    SetInput<Shape::Corner>(3, 3, offsetof(Shape::Corner, paint));
    // These inputs move on once per body instead of once per corner. Where they begin differs by
    // run, so DrawSolid sets their pointers.
    for (unsigned input = kFirstOfBody; input < kFirstOfBody + kPartsOfBody; ++input) glVertexAttribDivisor(input, 1);
  }

  // SolidBody is passed on as a row of Vec4, eight of them at inputs 4 to 11. A new field has to
  // be a Vec4 too and needs its counterpart in the shader.
  static constexpr unsigned kFirstOfBody = 4, kPartsOfBody = sizeof(SolidBody) / sizeof(Vec4);
  unsigned flat = 0, solid = 0;
  unsigned flatCorners = 0, flatTriangles = 0, solidCorners = 0, solidTriangles = 0, bodies = 0;
  std::vector<int> starts;
};

Graphics* Graphics::Get() { return g_graphics; }
bool Graphics::SparesWork() { return g_sparesWork; }
int Graphics::SmallPictureFilter() { return g_sparesWork ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR; }

Graphics::Graphics(Drawing drawing) : m_connection(std::make_unique<Connection>(drawing)) {
  CardTexture::NewConnection();
  // Asked as soon as there is a connection, and before any texture is made, because
  // SmallPictureFilter depends on it.
  g_sparesWork = drawing == Drawing::Window && IsDrawnByProcessor();
  m_flat = std::make_unique<Program>(shaders::kFlatCorners, shaders::kFlatPixels);
  m_buffers = std::make_unique<Buffers>();
  m_pages = std::make_unique<TexturePages>();
  // For colours already multiplied by their alpha. With alpha 0 and a colour above 0 such a pixel
  // adds light without covering anything.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  // Equal depth passes, so something drawn later on the very same surface still shows.
  glDepthFunc(GL_LEQUAL);
  g_graphics = this;
}

// Everything on the card ends with the connection.
Graphics::~Graphics() {
  m_screen.reset();
  g_graphics = nullptr;
  m_pages.reset();
  // The connection itself closes after this body: m_connection is declared before the other parts,
  // and members are destroyed in reverse order.
  CardTexture::NewConnection();
}

void Graphics::BeginFrame(IVec2 size) {
  CardTexture::DeleteReleased();
  calls = 0;
  // The target is kept from frame to frame and remade when the size changes.
  if (!m_screen || m_screen->m_size != size) m_screen.reset(new RenderTarget(size, true));
  Clear(*m_screen, Colour{0, 0, 0, 1});
}

void Graphics::Clear(const RenderTarget& target, const std::optional<Colour>& colour) {
  target.Use();
  Colour to = colour.value_or(Colour{0, 0, 0, 0});
  // Half transparent {1, 0.5, 0, 0.5} is cleared to {0.5, 0.25, 0, 0.5}. Without a colour only the
  // depth is cleared and the picture stays.
  glClearColor(to.r * to.a, to.g * to.a, to.b * to.a, to.a);
  // Clearing obeys the depth mask, which DrawFlat leaves off; without this line old depths would
  // remain.
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT | (colour ? GL_COLOR_BUFFER_BIT : 0u));
}

void Graphics::Present() {
  if (!m_connection->window || !m_screen) return;
  m_screen->CopyTo(0);
  SDL_GL_SwapWindow(Window::Handle());
}

// --- drawing

void Graphics::SetFog(const Program& program, const ViewState& state) {
  bool on = state.fog && state.fog->on;
  Colour colour = on ? state.fog->colour : Colour{0, 0, 0, 0};
  // The fourth value is the switch. It is also written when fog is off, since a program keeps its
  // values from the draw before.
  glUniform4f(program.fog, colour.r, colour.g, colour.b, on ? 1.0f : 0.0f);
  // An end at or before the beginning is moved behind it: 10 and 10 become 10 and 10.01.
  if (on) glUniform2f(program.fogRange, state.fog->begin, std::max(state.fog->end, state.fog->begin + 0.01f));
}

void Graphics::DrawFlat(std::span<const FlatCorner> corners, std::span<const std::uint32_t> triangles,
                        std::span<const FlatRun> runs, const ViewState& state) {
  if (runs.empty()) return;
  glUseProgram(m_flat->name);
  glUniformMatrix4fv(m_flat->toScreen, 1, GL_FALSE, &state.toScreen[0][0]);
  SetFog(*m_flat, state);
  glBindVertexArray(m_buffers->flat);
  glBindBuffer(GL_ARRAY_BUFFER, m_buffers->flatCorners);
  // Corners and indices go up once for all runs; a run then differs by its page and its part of
  // the indices. The vertex array must already be bound, as it decides which index buffer is
  // filled.
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size_bytes()), corners.data(), GL_STREAM_DRAW);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(triangles.size_bytes()), triangles.data(),
               GL_STREAM_DRAW);
  glEnable(GL_BLEND);
  glDisable(GL_CULL_FACE);
  // Flat things do not hide one another by depth; what comes later in the list lies on top.
  glDepthMask(GL_FALSE);
  state.depthTest ? glEnable(GL_DEPTH_TEST) : glDisable(GL_DEPTH_TEST);
  glActiveTexture(GL_TEXTURE0);
  for (const FlatRun& run : runs) {
    glBindTexture(GL_TEXTURE_2D, run.page);
    // The offset is in bytes: a run that starts at index 6 starts at byte 24.
    glDrawElements(GL_TRIANGLES, run.count, GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(static_cast<std::size_t>(run.first) * sizeof(std::uint32_t)));
    ++calls;
  }
}

void Graphics::SetBodies(std::span<const SolidBody> bodies) {
  // Replaces all earlier bodies, so runs that count in those must have been drawn by now.
  glBindBuffer(GL_ARRAY_BUFFER, m_buffers->bodies);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(bodies.size_bytes()), bodies.data(), GL_STREAM_DRAW);
}

// One for each use: a processor pays for every branch of a program, also for those that are not taken.
const Graphics::Program& Graphics::SolidProgram(const SolidRun& run) {
  const bool textured = run.texture, numbered = run.digits;
  // A missing entry is made empty here and filled below. If the shaders fail and throw, it stays
  // empty and the next call tries again.
  auto& program = m_solid[{run.kind, textured, numbered}];
  if (!program) {
    program =
        std::make_unique<Program>(shaders::kSolidCorners, shaders::kSolidPixels,
                                  fmt::format("const int kKind = {};\nconst bool kTextured = {}, kNumbered = {};\n",
                                              static_cast<int>(run.kind), textured, numbered));
  }
  return *program;
}

void Graphics::DrawSolid(const SolidRun& run, const ViewState& state) {
  const Program& program = SolidProgram(run);
  glUseProgram(program.name);
  glUniformMatrix4fv(program.toScreen, 1, GL_FALSE, &state.toScreen[0][0]);
  glUniform3fv(program.sun, 1, &state.sun.x);
  SetFog(program, state);
  if (run.digits) {
    // OwnTexture binds a new texture to the active unit, so the unit is chosen before each call.
    // Unit 0 comes last and stays active.
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, OwnTexture(*run.digits));
  }
  glActiveTexture(GL_TEXTURE0);
  if (run.texture) glBindTexture(GL_TEXTURE_2D, OwnTexture(*run.texture));

  run.transparent ? glEnable(GL_BLEND) : glDisable(GL_BLEND);
  glEnable(GL_DEPTH_TEST);
  // A unit that fades hides its own inside; what is made of light hides nothing.
  glDepthMask(run.transparent && run.kind != SolidKind::Unit ? GL_FALSE : GL_TRUE);
  // Flat shapes are seen from both sides. Of a hull only the inside is drawn, which looks out behind the body.
  bool thin = run.shape->triangles.size() <= 6;
  // Six indices are two triangles, so a single quad counts as thin.
  thin ? glDisable(GL_CULL_FACE) : glEnable(GL_CULL_FACE);
  glCullFace(run.kind == SolidKind::Hull ? GL_FRONT : GL_BACK);
  // Mirroring turns the order of corners round, so the front is then the other way round too.
  glFrontFace(run.mirrored ? GL_CCW : GL_CW);

  glBindVertexArray(m_buffers->solid);
  glBindBuffer(GL_ARRAY_BUFFER, m_buffers->bodies);
  // The draw call cannot start at a later body, so the inputs are pointed at the run's first one.
  // A body takes 128 bytes: for first = 10, part 2 begins at 1280 + 32.
  for (unsigned part = 0; part < Buffers::kPartsOfBody; ++part) {
    SetInput<SolidBody>(Buffers::kFirstOfBody + part, 4,
                        static_cast<std::size_t>(run.first) * sizeof(SolidBody) + part * sizeof(Vec4));
  }
  auto start = static_cast<std::size_t>(m_buffers->starts[static_cast<std::size_t>(run.shape->number)]);
  glDrawElementsInstanced(GL_TRIANGLES, static_cast<int>(run.shape->triangles.size()), GL_UNSIGNED_SHORT,
                          reinterpret_cast<const void*>(start * sizeof(std::uint16_t)), run.count);
  ++calls;
}

// --- textures

const PagePlace* Graphics::PlaceOf(const Texture& texture) {
  // The record is made at first use, even for a const texture, and serves both the place on a page
  // and the texture of its own.
  if (!texture.m_onCard) texture.m_onCard = std::make_shared<TextureOnCard>();
  return m_pages->Find(texture.Pixels(), *texture.m_onCard);
}

unsigned Graphics::OwnTexture(const Texture& texture) {
  if (!texture.m_onCard) texture.m_onCard = std::make_shared<TextureOnCard>();
  if (unsigned name = texture.m_onCard->own.Name()) return name;
  unsigned name = 0;
  glGenTextures(1, &name);
  glBindTexture(GL_TEXTURE_2D, name);
  const IVec2 size(texture.Width(), texture.Height());
  // As many levels as the shorter side can be halved to 1: 256 by 64 gives 7. Storage of a fixed
  // size is complete with these, though the longer side still has 4 pixels.
  const int levels = std::bit_width(static_cast<unsigned>(std::min(size.x, size.y)));
  glTexStorage2D(GL_TEXTURE_2D, levels, GL_RGBA8, size.x, size.y);
  FillLevels({0, 0}, size, MultipliedByAlpha(texture.Pixels()), levels);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, SmallPictureFilter());
  // Kept with the texture, so that the next call returns at the top.
  texture.m_onCard->own = CardTexture(name);
  return name;
}

}  // namespace engine
