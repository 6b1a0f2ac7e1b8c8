/*
 * Keeps one load for each picture name, so that repeated lookups share it. The map belongs to a
 * module, and g_pictures is set only while that module lives; FindInlinePicture needs it then. A
 * name once asked for stays in the map until the module goes.
 */
#include "platform/engine/ui/inline_pictures.h"

#include <map>
#include <string>

#include "platform/engine/content/content.h"
#include "platform/engine/core/module.h"

namespace engine {
namespace {

using Pictures = std::map<std::string, Load<Sprite>, std::less<>>;
Pictures* g_pictures = nullptr;

class InlinePictures : public Module {
 public:
  InlinePictures() { g_pictures = &m_pictures; }
  ~InlinePictures() override { g_pictures = nullptr; }
  void Run(FrameStep) override {}

 private:
  Pictures m_pictures;
};

const bool s_inlinePicturesAdded =
    AddModule(20, [](const Options&) -> std::unique_ptr<Module> { return std::make_unique<InlinePictures>(); });

}  // namespace

InlinePicture FindInlinePicture(std::string_view name) {
  auto found = g_pictures->find(name);
  if (found == g_pictures->end()) {
    found = g_pictures->emplace(name, Content::Get<Sprite>("inline/" + std::string(name))).first;
  }
  return {found->second.Result(), !found->second.Done()};
}

}  // namespace engine
