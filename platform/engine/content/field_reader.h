#pragma once
// Reads what an element says about fields, whatever their types. For the engine's own use.

#include <optional>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/content/xml_file.h"
#include "platform/engine/core/fields.h"

namespace engine {

class AssetStore;

// The templates that a file refers to. Its objects keep them.
using Uses = std::vector<std::shared_ptr<const void>>;

class FieldReader : public FieldSource {
 public:
  // What a file says about one field: the text of an attribute, or child elements.
  struct Given {
    std::optional<std::string> text;
    std::vector<pugi::xml_node> elements;
  };

  FieldReader(AssetStore& store, Uses& uses) : m_store(store), m_uses(uses) {}
  virtual ~FieldReader() = default;

  // Attributes and child elements of a record or data asset.
  void ReadFields(const XmlFile& file, pugi::xml_node element, void* owner, const Fields& fields);
  void Read(const XmlFile& file, pugi::xml_node place, const Field& field, void* owner, const Given& given);

  void Fault(std::string_view text);

 protected:
  struct Target {
    Object* object;
    bool below;  // a template gives the first fitting component on or below its root
  };
  // What a path means; a file without objects has none.
  virtual std::vector<Object*> FindObjects(std::string_view path);
  virtual std::string ObjectPath() const { return {}; }
  virtual bool TakesLooksFromTheme() const { return false; }

  AssetStore& m_store;

 private:
  std::optional<Colour> FindColour(std::string_view text) final;
  std::shared_ptr<void> LoadAsset(const AssetType& type, std::string_view address) final;
  void CheckAddress(std::string_view address) final;

  void ReadValue(const FieldKind& kind, void* value, const Given& given);
  void ReadEntries(const FieldKind& kind, void* list, const Given& given);
  void ReadElement(const FieldKind& kind, void* value, pugi::xml_node element);
  void ReadCalls(std::vector<Call>& calls, std::string_view text);
  std::vector<Target> FindTargets(std::string_view text);

  Uses& m_uses;
  const XmlFile* m_file = nullptr;
  pugi::xml_node m_place;
  std::string_view m_field;
};

}  // namespace engine
