/*
 * Builds trees of objects from templates and scenes. It first merges a file and the templates it
 * names into a plan of nodes and parts, in which an outer file overrides what an inner one says.
 * Then Make() creates the objects and components, Fill() reads their fields, and Place() sets
 * positions and looks. The order matters, because a field may refer to any object of the tree,
 * which must exist by then. Levels count the nesting of templates: 0 is the file being read, and a
 * template named in it has 1.
 */
#include "platform/engine/content/object_reader.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/engine/content/asset_store.h"
#include "platform/engine/core/world.h"
#include "platform/engine/draw/camera.h"
#include "platform/engine/ui/layout.h"
#include "platform/engine/ui/widgets.h"

namespace engine {

// What a file says about one attribute or field, with the element and scope that say it, so that
// faults and names are resolved against that file and not the outermost one.
struct ObjectReader::Setting {
  Given given;
  pugi::xml_node place;
  const Scope* scope;
};

// A component in the plan. Its level stays that of the file that brought it first, while place and
// scope move to the file that mentions it last; made is null until Make().
struct ObjectReader::Part {
  std::string type;
  const ClassInfo* info;
  int level;
  pugi::xml_node place;  // where a file mentions it last
  const Scope* scope;
  std::map<std::string, Setting, std::less<>> settings = {};
  Component* made = nullptr;
};

// An object in the plan, owned by its parent's children. standIn holds the address when its
// template could not be used. The object is null until Make(), and stays so for the node that
// holds a scene together.
struct ObjectReader::Node {
  Node* parent;
  int level;  // of the file that has put it here
  std::map<std::string, Setting, std::less<>> attributes = {};
  std::vector<Part> parts = {};
  std::vector<std::unique_ptr<Node>> children = {};
  std::string name = {}, standIn = {};
  Object* object = nullptr;

  const std::string* Text(std::string_view attribute) const {
    auto found = attributes.find(attribute);
    return found == attributes.end() ? nullptr : &*found->second.given.text;
  }
};

namespace {

constexpr std::string_view kObjectAttributes[] = {"name", "tag",   "layer", "active", "anchor", "pivot", "at",
                                                  "size", "inset", "place", "turn",   "scale",  "term",  "icon"};

struct Anchor {
  Vec2 low{0.5f}, high{0.5f};
};

bool ReadAnchor(std::string_view text, Anchor& anchor) {
  if (text == "fill") {
    anchor = {{0, 0}, {1, 1}};
    return true;
  }
  // Leaves the anchor as it came, so the caller must pass a centred one, as the default is.
  if (text == "centre") return true;
  if (auto numbers = ReadNumbers(text)) {
    if (numbers->size() != 4) return false;
    anchor = {{(*numbers)[0], (*numbers)[1]}, {(*numbers)[2], (*numbers)[3]}};
    return true;
  }
  struct Word {
    std::string_view name;
    float low, high;
  };
  // One row for each axis: the first word is horizontal, the second vertical, with 1 at the top.
  // "left top" gives low (0, 1) and high (0, 1); "stretch bottom" gives low (0, 0) and high (1,
  // 0).
  constexpr Word kWords[2][4] = {{{"left", 0, 0}, {"centre", 0.5f, 0.5f}, {"right", 1, 1}, {"stretch", 0, 1}},
                                 {{"top", 1, 1}, {"middle", 0.5f, 0.5f}, {"bottom", 0, 0}, {"stretch", 0, 1}}};
  auto words = base::Split(text, ' ');
  if (words.size() != 2) return false;
  for (int axis = 0; axis < 2; ++axis) {
    auto word = std::ranges::find(kWords[axis], words[static_cast<std::size_t>(axis)], &Word::name);
    if (word == std::end(kWords[axis])) return false;
    anchor.low[axis] = word->low;
    anchor.high[axis] = word->high;
  }
  return true;
}

bool IsEngineClass(const ClassInfo& info) {
  std::unique_ptr<Component> component = info.make();
  const Component& sample = *component;
  return IsOfTheEngine(typeid(sample));
}

}  // namespace

ObjectReader::ObjectReader(AssetStore& store) : ObjectReader(store, std::make_shared<Uses>()) {}
// The base takes a reference to the same Uses that m_uses shares with the objects. Bases are
// initialised before members, so the pointer is still set when it is dereferenced here and is
// moved from only after.
ObjectReader::ObjectReader(AssetStore& store, std::shared_ptr<Uses> uses)
    : FieldReader(store, *uses), m_uses(std::move(uses)) {}
ObjectReader::~ObjectReader() = default;

// --- merging files into one plan

std::unique_ptr<ObjectReader::Node> ObjectReader::MakeStandIn(std::string address, int level, Node* parent) {
  auto node = std::make_unique<Node>(Node{.parent = parent, .level = level});
  node->name = LastPart(address);
  node->standIn = std::move(address);
  return node;
}

std::unique_ptr<ObjectReader::Node> ObjectReader::ExpandTemplate(const std::string& address, int level, Node* parent) {
  const ContentFile* file = m_store.Table().Find(address, ContentKind::Template);
  // m_open lists the templates being expanded. If A holds B and B holds A, the second A is found
  // there and null comes back; Expand() looks the address up again to tell this from an unknown
  // one.
  if (!file || std::ranges::count(m_open, file->address)) return nullptr;
  // Settings keep pointers to the scopes and nested calls add more, so m_scopes must not move its
  // elements.
  Scope& scope = m_scopes.emplace_back(Scope{m_store.Xml(*file), level});
  pugi::xml_node root = scope.file->document.child("object");
  if (!root) return MakeStandIn(address, level, parent);  // the broken file is reported already
  m_open.push_back(file->address);
  std::unique_ptr<Node> node = Expand(root, scope, parent);
  // Plain names in this file are looked up no higher than this node.
  scope.root = node.get();
  m_open.pop_back();
  if (node->name.empty()) node->name = LastPart(file->address);
  return node;
}

std::unique_ptr<ObjectReader::Node> ObjectReader::Expand(pugi::xml_node element, const Scope& scope, Node* parent) {
  std::unique_ptr<Node> node;
  if (pugi::xml_attribute address = element.attribute("template")) {
    node = ExpandTemplate(address.value(), scope.level + 1, parent);
    if (!node) {
      bool known = m_store.Table().Find(address.value(), ContentKind::Template);
      FaultAt(element, scope, parent,
              known ? fmt::format("the template \"{}\" contains itself", address.value())
                    : fmt::format("there is no template \"{}\"", address.value()));
      node = MakeStandIn(address.value(), scope.level, parent);
    }
    // The root of a template counts as put here by the outer file, while its children keep their
    // deeper level; that is how FindChanged() tells a template's objects from the file's own. The
    // merge follows, so the outer file's attributes win.
    node->level = scope.level;
  } else {
    node = std::make_unique<Node>(Node{.parent = parent, .level = scope.level});
  }
  Merge(element, scope, *node);
  return node;
}

void ObjectReader::FaultAt(pugi::xml_node element, const Scope& scope, const Node* node, std::string_view text) {
  std::string path;
  for (; node; node = node->parent) path = node->name + (path.empty() ? "" : "/") + path;
  m_store.Fault(fmt::format("{}: {}{}{}", scope.file->Place(element), path, path.empty() ? "" : ": ", text));
}

void ObjectReader::Merge(pugi::xml_node element, const Scope& scope, Node& node) {
  for (pugi::xml_attribute attribute : element.attributes()) {
    std::string_view name = attribute.name();
    if (name == "name") node.name = attribute.value();
    if (std::ranges::count(kObjectAttributes, name)) {
      node.attributes[std::string(name)] = {{.text = attribute.value(), .elements = {}}, element, &scope};
    } else if (name != "template") {
      FaultAt(element, scope, &node, fmt::format("an object has no attribute \"{}\"", name));
    }
  }
  for (pugi::xml_node child : element.children()) {
    if (child.type() != pugi::node_element) continue;
    if (std::string_view(child.name()) != "object") {
      MergeComponent(child, scope, node);
      continue;
    }
    Node* changed = FindChanged(node, child, scope);
    if (!changed) {
      if (const Node* meant = FindAlike(node, child.attribute("name").value(), scope.level + 1)) {
        FaultAt(child, scope, &node,
                fmt::format("the template has no \"{}\", but \"{}\"", child.attribute("name").value(), meant->name));
      }
      node.children.push_back(Expand(child, scope, &node));
    } else if (child.attribute("template")) {  // another piece in the same place
      // The new piece takes the old one's slot, so the order of siblings holds. The assignment
      // destroys the changed node, which must not be used after it.
      auto& siblings = changed->parent->children;
      auto place = std::ranges::find_if(siblings, [&](auto& sibling) { return sibling.get() == changed; });
      *place = Expand(child, scope, changed->parent);
    } else {
      Merge(child, scope, *changed);
    }
  }
}

// What this file has of a template already, at any level.
ObjectReader::Node* ObjectReader::FindChanged(Node& node, pugi::xml_node element, const Scope& scope) {
  std::string_view name = element.attribute("name").value();
  // Without a name an element is a new object. The search below takes deeper levels only, so two
  // objects of one name in the same file stay two.
  if (name.empty()) return nullptr;
  std::vector<Node*> found = Below(node, name, scope.level + 1);
  if (found.size() > 1) {
    FaultAt(element, scope, &node, fmt::format("\"{}\" could mean {} objects of the template", name, found.size()));
  }
  return found.empty() ? nullptr : found.front();
}

// An object of the template whose name has the same letters in another order or case: a slip of the keys.
const ObjectReader::Node* ObjectReader::FindAlike(const Node& node, std::string_view name, int level) {
  for (const auto& child : node.children) {
    // Skips what this or an outer file has put here, with everything below it. "Tilte" has the
    // letters of "Title" and so is found.
    if (child->level < level || name.empty()) continue;
    if (std::ranges::is_permutation(base::ToLower(child->name), base::ToLower(name))) return child.get();
    if (const Node* below = FindAlike(*child, name, level)) return below;
  }
  return nullptr;
}

// The template's component of this class, else one that is related to it.
ObjectReader::Part* ObjectReader::FindChanged(Node& node, const ClassInfo& info, const Scope& scope) {
  for (Part& part : node.parts) {
    // The same class wins over a related one, hence two passes. Parts that this file itself has
    // added are passed over, so it can give an object two components of one class.
    if (part.level > scope.level && part.info == &info) return &part;
  }
  for (Part& part : node.parts) {
    if (part.level <= scope.level) continue;
    if (part.info->includes(*info.make()) || info.includes(*part.info->make())) return &part;
  }
  return nullptr;
}

void ObjectReader::MergeComponent(pugi::xml_node element, const Scope& scope, Node& node) {
  const ClassInfo* info = FindComponentClass(element.name());
  if (m_store.GetPurpose() == AssetStore::Purpose::Looks && !(info && IsEngineClass(*info))) return;
  if (!info) return FaultAt(element, scope, &node, fmt::format("there is no component {}", element.name()));

  Part* part = FindChanged(node, *info, scope);
  if (!part) part = &node.parts.emplace_back(Part{element.name(), info, scope.level, element, &scope});
  std::tie(part->place, part->scope) = std::tuple(element, &scope);
  if (info != part->info && part->info->includes(*info->make())) {  // a derived class takes the place
    std::tie(part->info, part->type) = std::tuple(info, element.name());
  }
  for (pugi::xml_attribute attribute : element.attributes()) {
    part->settings[attribute.name()] = {{.text = attribute.value(), .elements = {}}, element, &scope};
  }
  // Repeated elements of one name form one setting, which replaces the inner file's as a whole
  // instead of adding to it. Elements are stored after the attributes, so they win over an
  // attribute of the same name.
  std::map<std::string_view, Given> elements;
  for (pugi::xml_node child : element.children()) {
    if (child.type() == pugi::node_element) elements[child.name()].elements.push_back(child);
  }
  for (auto& [name, given] : elements) part->settings[std::string(name)] = {std::move(given), element, &scope};
}

// --- finding

// Nearest level first; those that two names could mean equally stand side by side.
std::vector<ObjectReader::Node*> ObjectReader::Below(Node& node, std::string_view name, int level) const {
  // Searches row by row and stops at the first row with a match: two matches at depth 2 hide a
  // third at depth 3. A child left out by its level hides everything below it; level 0 leaves
  // nothing out.
  std::vector<Node*> row{&node};
  while (!row.empty()) {
    std::vector<Node*> next, found;
    for (Node* each : row) {
      for (auto& child : each->children) {
        if (child->level < level) continue;  // put here by an outer file
        next.push_back(child.get());
        if (child->name == name) found.push_back(child.get());
      }
    }
    if (!found.empty()) return found;
    row = std::move(next);
  }
  return {};
}

std::vector<ObjectReader::Node*> ObjectReader::FindNodes(std::string_view path) {
  // m_node and m_scope, set by Fill(), say from where and for which file the path is read. Leading
  // dots fix the start; ".." above the top finds nothing.
  Node* start = m_node;
  std::vector<std::string_view> names = base::Split(path, '/');
  std::size_t first = 0;
  for (; first < names.size() && (names[first] == "." || names[first] == ".."); ++first) {
    if (names[first] == "..") start = start->parent;
    if (!start) return {};
  }
  auto follow = [&](Node* node, std::size_t from) {  // each to the nearest below
    for (std::size_t i = from; node && i < names.size(); ++i) {
      const std::vector<Node*> next = Below(*node, names[i], m_scope->level);
      node = next.empty() ? nullptr : next.front();
    }
    return node;
  };
  if (first == names.size()) return {start};
  if (first > 0) {
    Node* found = follow(start, first);
    return found ? std::vector{found} : std::vector<Node*>{};
  }
  // A plain path is tried below the node, then below each object above it up to the root of the
  // file, and the first of these with a match decides. For "Panel/Title" a Panel without a Title
  // below it does not end the climb. What outer files have added is left out by its level, so a
  // template's paths keep their meaning.
  for (Node* above = start; above; above = above == m_scope->root ? nullptr : above->parent) {
    std::vector<Node*> found;
    for (Node* node : Below(*above, names[0], m_scope->level)) {
      if (Node* end = follow(node, 1)) found.push_back(end);
    }
    if (above == m_scope->root && found.empty() && above->name == names[0]) {
      if (Node* end = follow(above, 1)) found.push_back(end);
    }
    if (!found.empty()) return found;
  }
  return {};
}

std::vector<Object*> ObjectReader::FindObjects(std::string_view path) {
  bool children = path.ends_with("/*");
  std::vector<Node*> found = FindNodes(children ? path.substr(0, path.size() - 2) : path);
  if (found.empty()) {
    Fault(fmt::format("there is no object \"{}\"", path));
    return {};
  }
  if (found.size() > 1) Fault(fmt::format("\"{}\" could mean {} objects", path, found.size()));
  std::vector<Object*> objects;
  if (children) {
    for (auto& child : found[0]->children) objects.push_back(child->object);
  } else if (found[0]->object) {
    objects.push_back(found[0]->object);
  }
  return objects;
}

std::string ObjectReader::ObjectPath() const {
  std::string path;
  for (const Node* node = m_node; node && node->object; node = node->parent) {
    path = node->name + (path.empty() ? "" : "/") + path;
  }
  return path;
}

bool ObjectReader::TakesLooksFromTheme() const {
  return m_store.GetPurpose() == AssetStore::Purpose::Check && !m_scope->file->name.starts_with("ui/");
}

// --- making objects

template <class T>
bool ObjectReader::Value(Node& node, const char* name, T& value) {
  // False means missing or unreadable; the latter is reported. A missing attribute leaves the
  // value as the caller set it.
  auto found = node.attributes.find(name);
  if (found == node.attributes.end()) return false;
  bool read;
  if constexpr (std::is_same_v<T, Anchor>) {
    read = ReadAnchor(*found->second.given.text, value);
  } else {
    read = FromText(*found->second.given.text, value);
  }
  if (!read) {
    FaultAt(found->second.place, *found->second.scope, &node,
            fmt::format("{}: \"{}\" cannot be read", name, *found->second.given.text));
  }
  return read;
}

std::unique_ptr<Object> ObjectReader::Make(Node& node, bool parentHasRect) {
  auto object = std::make_unique<Object>(node.name);
  node.object = object.get();
  object->uses = m_uses;
  if (node.parent) object->layer = node.parent->object ? node.parent->object->layer : 0;
  if (const std::string* tag = node.Text("tag")) object->tag = *tag;
  if (const std::string* layer = node.Text("layer")) {
    long long number = 0;
    // A number or a name; what falls outside 0 to 31, such as "40", is reported and becomes 0.
    object->layer = FromText(*layer, number) ? static_cast<int>(number) : LayerByName(*layer);
    if (object->layer < 0 || object->layer > 31) {
      const Setting& setting = node.attributes.find("layer")->second;
      FaultAt(setting.place, *setting.scope, &node, fmt::format("there is no layer \"{}\"", *layer));
      object->layer = 0;
    }
  }
  bool active = true;
  if (Value(node, "active", active)) object->SetActive(active);

  // Children of an object with a Rect get one too, unless "place" gives them a plain position; any
  // of the five attributes below brings it back.
  bool hasRect = parentHasRect && !node.Text("place");
  for (const char* name : {"anchor", "pivot", "at", "size", "inset"}) hasRect |= node.Text(name) != nullptr;
  // A canvas has a size of its own, whatever its file says of places.
  hasRect |= std::ranges::count(node.parts, "Canvas", &Part::type) > 0;
  if (hasRect || !node.standIn.empty()) object->Add<Rect>();
  for (Part& part : node.parts) part.made = object->Add(part.type);
  for (auto& child : node.children) {
    std::unique_ptr<Object> made = Make(*child, hasRect);
    World::Adopt(std::move(made), object.get());
  }
  return object;
}

void ObjectReader::Fill(Node& node) {
  for (Part& part : node.parts) {
    const Fields& fields = Fields::Of(*part.made);
    for (const auto& [name, setting] : part.settings) {
      // Set anew for each setting, as one part may hold settings from several files. The map gives
      // them in order of name, not of the file, so no field may rely on another being read first.
      m_node = &node;
      m_scope = setting.scope;
      if (name == "enabled") {
        bool enabled = true;
        if (setting.given.text && FromText(*setting.given.text, enabled)) {
          part.made->SetEnabled(enabled);
        } else {
          FaultAt(setting.place, *setting.scope, &node, "enabled is neither true nor false");
        }
      } else if (const Field* field = fields.Find(name)) {
        Read(*setting.scope->file, setting.place, *field, part.made, setting.given);
      } else {
        FaultAt(setting.place, *setting.scope, &node, fmt::format("{} has no field \"{}\"", part.type, name));
      }
    }
    BindRest(node, part);
  }
  for (auto& child : node.children) Fill(*child);
}

// A reference that no file mentions goes to the nearest object below that has its name.
void ObjectReader::BindRest(Node& node, Part& part) {
  for (const Field& field : Fields::Of(*part.made).All()) {
    // A field that a file mentions is left alone even when its text is empty, which is how a file
    // turns the search off.
    if (part.settings.contains(field.name)) continue;
    Bind(node, field, part.made, field.isNeeded, part);
  }
}

void ObjectReader::Bind(Node& node, const Field& field, void* owner, bool needed, const Part& part) {
  const FieldKind& kind = *field.kind;
  void* value = field.In(owner);
  bool isList = kind.entry && kind.entry->bind && kind.resize;
  if (kind.record) {
    // Fields within a record are looked up by their own names, and the need of the outer field
    // counts for them.
    for (const Field& inner : kind.record().All()) Bind(node, inner, value, needed, part);
    return;
  }
  std::vector<Node*> found;
  if (kind.bind || isList) found = Below(node, field.name, 0);
  bool empty = kind.isEmpty && kind.isEmpty(value);
  if (kind.bind && !found.empty()) {
    empty = !kind.bind(value, *found[0]->object, false);
  } else if (isList) {
    // Takes the fitting components from the children of the object named like the field: of three
    // children with a misfit in the middle, the first and third make the list. A list whose object
    // exists counts as filled, even with no entry.
    std::size_t count = 0;
    if (!found.empty()) {
      for (auto& child : found[0]->children) {
        kind.resize(value, count + 1);
        if (kind.entry->bind(kind.at(value, count), *child->object, false)) ++count;
      }
      kind.resize(value, count);
    }
    empty = found.empty();
  }
  if (!needed || !(empty || found.size() > 1)) return;
  std::string text = found.size() > 1 ? fmt::format("{} could mean {} objects", field.name, found.size())
                     : found.empty()  ? fmt::format("{} is empty, and no object below has its name", field.name)
                                      : fmt::format("\"{}\" has no {}", field.name, kind.type);
  FaultAt(part.place, *part.scope, &node, text);
}

// --- places and looks

void ObjectReader::Place(Node& node) {
  Object& object = *node.object;
  Vec3 value{0};
  if (Rect* rect = object.GetRect()) PlaceRect(node, *rect);
  if (Value(node, "place", value)) object.SetLocalPosition(value);
  if (Value(node, "scale", value)) object.SetLocalScale(value);
  if (const std::string* turn = node.Text("turn")) {
    auto numbers = ReadNumbers(*turn);
    // One number turns about z, so "45" becomes (0, 0, 45); anything else is read as three angles.
    if (numbers && numbers->size() == 1) {
      object.SetLocalEuler({0, 0, (*numbers)[0]});
    } else if (Value(node, "turn", value)) {
      object.SetLocalEuler(value);
    }
  }
  SetLooks(node);
  for (auto& child : node.children) Place(*child);
}

void ObjectReader::PlaceRect(Node& node, Rect& rect) {
  Anchor anchor;
  Value(node, "anchor", anchor);
  Vec2 pivot{0.5f}, at{0}, size{0};
  for (int axis = 0; axis < 2; ++axis) {
    // Where the anchor is a point, the pivot follows it; where it stretches, the pivot stays at
    // 0.5. "stretch top" gives pivot (0.5, 1). A pivot in the file is read after this and replaces
    // it.
    if (anchor.low[axis] == anchor.high[axis]) pivot[axis] = anchor.low[axis];
  }
  Value(node, "pivot", pivot);
  Value(node, "at", at);
  if (const std::string* text = node.Text("size")) {
    SetListSize(node, *text);
    auto words = base::Split(*text, ' ');
    for (int axis = 0; axis < 2; ++axis) {
      // A single word serves both axes: "40" gives 40 by 40. "*" leaves 0 on its axis, and a third
      // word is reported as a fault.
      std::string_view word = axis == 0 ? words.front() : words.back();
      double number = 0;
      if ((word != "*" && !FromText(word, number)) || (axis == 1 && words.size() > 2)) {
        const Setting& setting = node.attributes.find("size")->second;
        FaultAt(setting.place, *setting.scope, &node, fmt::format("size: \"{}\" cannot be read", *text));
      }
      size[axis] = static_cast<float>(number);
    }
  }
  rect.SetAnchorMin(anchor.low);
  rect.SetAnchorMax(anchor.high);
  rect.SetPivot(pivot);
  rect.SetAnchoredPosition(at);
  rect.SetSizeDelta(size);
  Vec4 inset{0};  // left, top, right, bottom
  if (Value(node, "inset", inset)) {
    // Offsets follow from the anchors, pivot, position and size set above, so they are read here
    // and not earlier. Insets replace them on stretched axes alone; with y upwards, "10 20 30 40"
    // under "fill" gives low (10, 40) and high (-30, -20).
    Vec2 low = rect.OffsetMin(), high = rect.OffsetMax();
    if (anchor.low.x != anchor.high.x) std::tie(low.x, high.x) = std::tuple(inset[0], -inset[2]);
    if (anchor.low.y != anchor.high.y) std::tie(low.y, high.y) = std::tuple(inset[3], -inset[1]);
    rect.SetOffsetMin(low);
    rect.SetOffsetMax(high);
  }
}

// In a list a number is the least and preferred size, 0 the content's own, "*" the free room.
// The root of a file may be copied into one.
void ObjectReader::SetListSize(Node& node, std::string_view size) {
  Object* parent = node.parent ? node.parent->object : nullptr;
  if (parent && !parent->Get<LayoutGroup>()) return;
  auto words = base::Split(size, ' ');
  if (words.size() > 2) return;
  auto* element = node.object->Get<LayoutElement>();
  if (!element) element = &node.object->Add<LayoutElement>();
  // Values that Fill() has already put into the LayoutElement are kept. If none was set, "* 40" in
  // a HorizontalLayout gives flexWidth 1 and width 0, then 40 for minHeight and height and 0 for
  // flexHeight. Unreadable words pass silently, as PlaceRect() reports them.
  auto set = [](std::string_view word, bool isAlongList, auto& least, auto& preferred, auto& flexible) {
    double number = 0;
    if (word == "*") {
      if (!flexible) flexible = 1;
      if (isAlongList && !preferred) preferred = 0;  // or a long name would squeeze its neighbours
    } else if (FromText(word, number) && number != 0) {
      if (!least) least = static_cast<float>(number);
      if (!preferred) preferred = static_cast<float>(number);
      if (!flexible) flexible = 0;  // whatever its content would take
    }
  };
  set(words.front(), parent && parent->Get<HorizontalLayout>(), element->minWidth, element->width, element->flexWidth);
  set(words.back(), parent && parent->Get<VerticalLayout>(), element->minHeight, element->height, element->flexHeight);
}

// Runs after Fill(), so "term" and "icon" win over what the components' own fields say.
void ObjectReader::SetLooks(Node& node) {
  if (!node.standIn.empty()) {
    Image& plate = node.object->Add<Image>();
    plate.sprite = StandInSprite(node.standIn);
    plate.keepProportions = true;
    if (!node.Text("size")) node.object->GetRect()->SetSizeDelta({240, 240});
  }
  if (const std::string* term = node.Text("term")) {
    const Setting& setting = node.attributes.find("term")->second;
    if (Text* text = node.object->GetBelow<Text>(true)) {
      text->SetTerm(*term);
      const Object* selected = node.object->Child("SelectedLabel");
      if (selected && selected->Get<Text>()) selected->Get<Text>()->SetTerm(*term);
    } else {
      FaultAt(setting.place, *setting.scope, &node, "term: there is no Text on or below");
    }
  }
  if (const std::string* icon = node.Text("icon"); icon && !icon->empty()) {
    const Setting& setting = node.attributes.find("icon")->second;
    std::vector<Node*> found = Below(node, "Icon", 0);
    Image* image = found.empty() ? node.object->Get<Image>() : found[0]->object->Get<Image>();
    if (!image) return FaultAt(setting.place, *setting.scope, &node, "icon: there is no Image \"Icon\" on or below");
    image->sprite = m_store.Load<Sprite>(*icon);
    if (!image->sprite) {
      FaultAt(setting.place, *setting.scope, &node, fmt::format("icon: there is no picture \"{}\"", *icon));
      image->sprite = StandInSprite(*icon);
    }
    image->SetActive(true);
  }
}

// --- whole files

std::unique_ptr<Object> ObjectReader::Build(Node& root) {
  std::unique_ptr<Object> object = Make(root, false);
  Fill(root);
  Place(root);
  return object;
}

std::unique_ptr<Object> ObjectReader::ReadTemplate(const ContentFile& file) {
  std::unique_ptr<Node> root = ExpandTemplate(file.address, 0, nullptr);
  return Build(*root);
}

// All objects of a scene can name one another, so they hang on one node that makes no object.
std::vector<std::unique_ptr<Object>> ObjectReader::ReadScene(const ContentFile& file, bool& fog) {
  Scope& scope = m_scopes.emplace_back(Scope{m_store.Xml(file), 0});
  if (!scope.file->isWhole) throw std::runtime_error(scope.file->name + " is damaged");  // half a scene does not run
  pugi::xml_node scene = scope.file->document.child("scene");
  fog = scene.attribute("fog").as_bool();
  // Nodes point to this one as their parent, so it must live through the three passes below.
  Node whole{.parent = nullptr, .level = 0};
  scope.root = &whole;
  for (pugi::xml_node element : scene.children("object")) whole.children.push_back(Expand(element, scope, &whole));
  std::vector<std::unique_ptr<Object>> objects;
  // Each pass covers all objects before the next begins, because a field of the first may name the
  // last, whose object must exist by then.
  for (auto& child : whole.children) objects.push_back(Make(*child, false));
  for (auto& child : whole.children) Fill(*child);
  for (auto& child : whole.children) Place(*child);
  return objects;
}

}  // namespace engine
