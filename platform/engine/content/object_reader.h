#pragma once
// Builds the objects that a file describes. First all files that take part are merged into one plan, template by
// template; then the objects are made, and last their fields are filled, so that every reference finds its target. For
// the engine's own use.

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/content/catalogue.h"
#include "platform/engine/content/field_reader.h"

namespace engine {

class ObjectReader final : private FieldReader {
 public:
  explicit ObjectReader(AssetStore& store);
  ~ObjectReader() override;

  std::unique_ptr<Object> ReadTemplate(const ContentFile& file);  // a stand-in when the file holds no object
  std::vector<std::unique_ptr<Object>> ReadScene(const ContentFile& file, bool& fog);

 private:
  struct Node;
  struct Part;
  struct Setting;

  ObjectReader(AssetStore& store, std::shared_ptr<Uses> uses);

  // One use of a file. An outer file may change what an inner one has made;
  // the inner one never sees the outer's objects.
  struct Scope {
    std::shared_ptr<XmlFile> file;
    int level;
    Node* root = nullptr;
  };

  // merging
  std::unique_ptr<Node> Expand(pugi::xml_node element, const Scope& scope, Node* parent);
  std::unique_ptr<Node> ExpandTemplate(const std::string& address, int level, Node* parent);
  std::unique_ptr<Node> MakeStandIn(std::string address, int level, Node* parent);
  void Merge(pugi::xml_node element, const Scope& scope, Node& node);
  void MergeComponent(pugi::xml_node element, const Scope& scope, Node& node);
  Node* FindChanged(Node& node, pugi::xml_node element, const Scope& scope);
  static const Node* FindAlike(const Node& node, std::string_view name, int level);
  Part* FindChanged(Node& node, const ClassInfo& info, const Scope& scope);
  void FaultAt(pugi::xml_node element, const Scope& scope, const Node* node, std::string_view text);

  // making
  std::unique_ptr<Object> Make(Node& node, bool parentHasRect);
  void Fill(Node& node);
  void Place(Node& node);
  void PlaceRect(Node& node, Rect& rect);
  void SetListSize(Node& node, std::string_view size);
  void SetLooks(Node& node);
  void BindRest(Node& node, Part& part);
  void Bind(Node& node, const Field& field, void* owner, bool needed, const Part& part);
  std::unique_ptr<Object> Build(Node& root);

  template <class T>
  bool Value(Node& node, const char* name, T& value);
  std::vector<Node*> FindNodes(std::string_view path);
  std::vector<Node*> Below(Node& node, std::string_view name, int level) const;
  std::vector<Object*> FindObjects(std::string_view path) override;
  std::string ObjectPath() const override;
  bool TakesLooksFromTheme() const override;

  std::deque<Scope> m_scopes;
  std::vector<std::string> m_open;  // templates being merged
  std::shared_ptr<Uses> m_uses;
  Node* m_node = nullptr;  // whose fields are being read, and for which file
  const Scope* m_scope = nullptr;
};

}  // namespace engine
