/*
 * Builds a temporary content folder from the shipped parts plus one scene made of the test's XML,
 * then starts a harness on that folder and opens the scene.
 */
#pragma once
// A layout that a test writes, on a canvas, with the shipped pieces, words and sounds and without a game.

#include "client/engine.h"
#include "platform/engine/content/content_folder.h"
#include "platform/engine/test/harness.h"

namespace Kalvon::ZarnVorda {

struct ToolkitFiles : engine::ContentFiles {
  explicit ToolkitFiles(std::string_view objects) {
    // A recursive copy creates only the last directory of its target, so popups must exist before
    // popups/shared and popups/tutorial go in.
    std::filesystem::create_directories(Folder() / "content/popups");
    for (std::string part : {"ui", "languages", "sounds", "popups/shared", "popups/tutorial"}) {
      std::filesystem::copy(DATA_FOLDER "/content/" + part, Folder() / "content" / part,
                            std::filesystem::copy_options::recursive);
    }
    WriteCatalogue(R"(<catalog><language code="en" name="English"/></catalog>)");
    Write("scene.xml", fmt::format(R"(<object anchor="fill">{}</object>)", objects));
  }
};

// The files come first among the bases: the harness reads Folder() while it is constructed, and
// bases are destroyed in reverse, so the folder outlives it.
class ToolkitScene : private ToolkitFiles, public engine::Harness {
 public:
  explicit ToolkitScene(std::string_view objects = "")
      : ToolkitFiles(objects),
        Harness({.data = Folder(), .drawing = engine::Drawing::None, .sound = false, .size = {1080, 1920}}),
        root(OpenObject("scene")) {}

  Object& Named(std::string_view name) { return *Ref(root.FindBelow(name)); }
  template <class T>
  T& The() {
    return *Ref(root.GetBelow<T>(true));
  }

  Object& root;
};

}  // namespace Kalvon::ZarnVorda
