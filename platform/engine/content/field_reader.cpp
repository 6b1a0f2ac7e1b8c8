/*
 * Turns the attributes and child elements of an XML element into values, written straight into the
 * fields of their owner. ReadFields() walks an element and Read() takes one field; both note the
 * file, place and field name that Fault() reports, then go through ReadValue(). From there lists
 * and maps go to ReadEntries(), calls to ReadCalls(), references to FindTargets() and the rest to
 * the reader of their kind. Nested elements come back through ReadElement(). A fault is reported
 * and reading goes on.
 */
#include "platform/engine/content/field_reader.h"

#include <fmt/format.h>

#include "platform/engine/content/asset_store.h"

namespace engine {
namespace {

// Separated by ";"; a trailing one adds nothing.
std::vector<std::string_view> Entries(std::string_view text) {
  // The entries are views, so the text must outlive them. "a; b;;" gives "a" and "b".
  std::vector<std::string_view> entries;
  for (std::string_view entry : base::Split(text, ';')) {
    if (!base::IsBlank(entry)) entries.push_back(base::Trim(entry));
  }
  return entries;
}

// Empty when the object can do it.
std::string FaultOf(const Call& call) {
  bool (*takes)(std::string_view) = nullptr;
  // The first component with the operation decides which arguments fit. SetActive belongs to the
  // object itself and so replaces whatever a component says of that name.
  for (const auto& component : call.target->Components()) {
    const Operation* operation = Fields::Of(*component).FindOperation(call.operation);
    if (operation && !takes) takes = operation->takes;
  }
  if (call.operation == "SetActive") {
    takes = [](std::string_view argument) { return argument == "true" || argument == "false"; };
  }
  if (!takes) return fmt::format("{} has no operation {}", call.target->name, call.operation);
  return takes(call.argument) ? "" : fmt::format("{} does not take \"{}\"", call.operation, call.argument);
}

}  // namespace

void FieldReader::Fault(std::string_view text) {
  std::string object = ObjectPath();
  m_store.Fault(fmt::format("{}: {}{}{}{}{}", m_file->Place(m_place), object, object.empty() ? "" : ": ", m_field,
                            m_field.empty() ? "" : ": ", text));
}

void FieldReader::Read(const XmlFile& file, pugi::xml_node place, const Field& field, void* owner, const Given& given) {
  m_file = &file;
  m_place = place;
  m_field = field.name;
  ReadValue(*field.kind, field.In(owner), given);
  m_field = {};
}

void FieldReader::ReadFields(const XmlFile& file, pugi::xml_node element, void* owner, const Fields& fields) {
  m_file = &file;
  // Records and parts come back here from within, so the caller's place and field name are put
  // back at the end; Fault() would otherwise name the wrong spot.
  auto outer = std::pair(m_place, m_field);
  m_place = element;
  for (pugi::xml_attribute attribute : element.attributes()) {
    m_field = attribute.name();
    const Field* field = fields.Find(m_field);
    if (field) {
      ReadValue(*field->kind, field->In(owner), {.text = attribute.value(), .elements = {}});
    } else if (m_field != "key") {  // the place in a map
      Fault(fmt::format("<{}> has no such field", element.name()));
    }
  }
  // Elements of one field are gathered at the first of them and skipped later: a, b, a reads both
  // a at once, then b. Parts are not entered here, so a repeated part element makes a part each
  // time.
  std::vector<std::string_view> done;
  for (pugi::xml_node child : element.children()) {
    if (child.type() != pugi::node_element || std::ranges::count(done, child.name())) continue;
    m_field = child.name();
    if (const Field* field = fields.Find(m_field)) {
      done.push_back(child.name());
      Given given;
      for (pugi::xml_node each : element.children(child.name())) given.elements.push_back(each);
      ReadValue(*field->kind, field->In(owner), given);
      continue;
    }
    std::shared_ptr<Authored> part = MakeAuthoredNamed(child.name());
    bool taken = part && std::ranges::any_of(fields.All(), [&](const Field& field) {
                   return field.kind->addPart && field.kind->addPart(field.In(owner), part);
                 });
    if (taken) {
      ReadFields(file, child, part.get(), Fields::Of(*part));
    } else {
      m_place = child;
      Fault(fmt::format("unknown element in <{}>", element.name()));
      m_place = element;
    }
  }
  std::tie(m_place, m_field) = outer;
}

void FieldReader::ReadElement(const FieldKind& kind, void* value, pugi::xml_node element) {
  auto outer = std::exchange(m_place, element);
  // A record reads its own fields; a plain value comes from the value attribute, else from the
  // element's text.
  if (kind.record) {
    ReadFields(*m_file, element, value, kind.record());
  } else if (pugi::xml_attribute text = element.attribute("value")) {
    ReadValue(kind, value, {.text = text.value(), .elements = {}});
  } else {
    ReadValue(kind, value, {.text = element.child_value(), .elements = {}});
  }
  m_place = outer;
}

void FieldReader::ReadValue(const FieldKind& kind, void* value, const Given& given) {
  // Lists and maps go first, because they take several elements where other kinds take one and
  // report more. Beyond this point the text must be set when there are no elements.
  if (kind.resize || kind.addKey) return ReadEntries(kind, value, given);
  if (!given.elements.empty()) {
    if (given.elements.size() > 1) Fault("is given more than once");
    return ReadElement(kind, value, given.elements.back());
  }
  const std::string& text = *given.text;
  if (kind.calls) {
    ReadCalls(kind.calls(value), text);
  } else if (text.empty() && kind.isEmpty) {
    // Left out on purpose.
  } else if (kind.bind) {
    for (Target target : FindTargets(text)) {
      if (!kind.bind(value, *target.object, target.below)) Fault(fmt::format("\"{}\" has no {}", text, kind.type));
    }
  } else if (!kind.read || !kind.read(value, text, *this)) {
    Fault(fmt::format("\"{}\" is no {}", text, kind.type));
  }
}

// As an attribute, values separated by ";". As elements, an <item> for each entry, or each element an entry.
void FieldReader::ReadEntries(const FieldKind& kind, void* list, const Given& given) {
  if (given.text && kind.addKey) return Fault("is a map, which needs an element");
  if (given.text && kind.entry->bind) {
    std::size_t count = 0;
    kind.resize(list, 0);
    for (std::string_view entry : Entries(*given.text)) {
      for (Target target : FindTargets(entry)) {
        kind.resize(list, count + 1);
        if (kind.entry->bind(kind.at(list, count), *target.object, target.below)) {
          ++count;
        } else if (!entry.ends_with("/*")) {
          Fault(fmt::format("\"{}\" has no {}", entry, kind.entry->type));
        }
      }
    }
    return kind.resize(list, count);
  }
  if (given.text) {
    std::vector<std::string_view> entries = Entries(*given.text);
    kind.resize(list, entries.size());
    for (std::size_t i = 0; i < entries.size(); ++i) {
      ReadValue(*kind.entry, kind.at(list, i), {.text = std::string(entries[i]), .elements = {}});
    }
    return;
  }
  std::vector<pugi::xml_node> entries;
  for (pugi::xml_node element : given.elements) {
    // An element with item children, or with nothing in it at all, is the list itself; the latter
    // gives an empty list. Any other element is one entry.
    bool isList = element.child("item") || (!element.first_child() && !element.first_attribute());
    if (!isList) entries.push_back(element);
    for (pugi::xml_node item : element.children("item")) entries.push_back(item);
  }
  if (kind.resize) kind.resize(list, entries.size());
  for (std::size_t i = 0; i < entries.size(); ++i) {
    void* entry = kind.resize ? kind.at(list, i) : kind.addKey(list, entries[i].attribute("key").value());
    if (entry) {
      ReadElement(*kind.entry, entry, entries[i]);
    } else {
      Fault(fmt::format("\"{}\" is no key", entries[i].attribute("key").value()));
    }
  }
}

std::vector<Object*> FieldReader::FindObjects(std::string_view) {
  Fault("a file without objects can only name templates, as \"@address\"");
  return {};
}

std::vector<FieldReader::Target> FieldReader::FindTargets(std::string_view text) {
  std::vector<Target> targets;
  if (!text.starts_with('@')) {
    for (Object* object : FindObjects(text)) targets.push_back({object, false});
    return targets;
  }
  text.remove_prefix(1);
  if (auto loaded = m_store.Load<Template>(text)) {
    // The target is a raw pointer into the template, so the template is kept for as long as the
    // uses are.
    m_uses.push_back(loaded);
    targets.push_back({loaded->root.get(), true});
  } else {
    Fault(fmt::format("there is no template \"{}\"", text));
  }
  return targets;
}

// "path:Operation(argument)", several separated by ";".
void FieldReader::ReadCalls(std::vector<Call>& calls, std::string_view text) {
  calls.clear();
  for (std::string_view entry : Entries(text)) {
    std::size_t colon = entry.find(':'), open = entry.find('(');
    if (colon == entry.npos) {
      Fault(fmt::format("\"{}\" is no call; write path:Operation", entry));
      continue;
    }
    Call call;
    // "Menu:Show(main)" has its colon at 4 and the bracket at 9, so the operation is the 4 letters
    // from 5 and the argument the 4 from 10. Without a bracket the operation runs to the end.
    call.operation = base::Trim(entry.substr(colon + 1, open == entry.npos ? open : open - colon - 1));
    if (open != entry.npos) call.argument = entry.substr(open + 1, entry.rfind(')') - open - 1);
    for (Target target : FindTargets(base::Trim(entry.substr(0, colon)))) {
      call.target = *target.object;
      // When just the looks are read, components may have been left out, so a missing operation is
      // no fault. The call is stored in either case.
      const bool lacksCode = m_store.GetPurpose() == AssetStore::Purpose::Looks;
      if (const std::string fault = FaultOf(call); !fault.empty() && !lacksCode) Fault(fault);
      calls.push_back(call);
    }
  }
}

// A colour of the theme, or a literal one; an alpha may follow.
std::optional<Colour> FieldReader::FindColour(std::string_view text) {
  text = base::Trim(text);
  std::size_t blank = text.find(' ');
  std::string_view name = text.substr(0, blank);
  // The theme is asked first, so its names win over literals. "accent 0.5" takes the colour accent
  // and sets its alpha to 0.5; an alpha that cannot be read makes the whole colour fail.
  std::optional<Colour> colour = m_store.GetTheme().FindColour(name);
  if (!colour) {
    colour = ParseColour(name);
    if (colour && TakesLooksFromTheme()) Fault(fmt::format("the literal colour {} belongs into the theme", name));
  }
  if (colour && blank != text.npos) {
    double alpha = 1;
    if (!FromText(text.substr(blank), alpha)) return std::nullopt;
    colour->a = static_cast<float>(alpha);
  }
  return colour;
}

std::shared_ptr<void> FieldReader::LoadAsset(const AssetType& type, std::string_view address) {
  if (auto asset = m_store.Load(type, address)) return asset;
  Fault(fmt::format("there is nothing at \"{}\" that fits", address));
  if (type.type == typeid(Sprite)) return StandInSprite(address);
  if (type.type == typeid(Texture)) return StandInPicture(address);
  return nullptr;
}

void FieldReader::CheckAddress(std::string_view address) {
  // Looks in the table without loading; an empty address passes.
  if (!address.empty() && m_store.Table().FindAll(address).empty()) {
    Fault(fmt::format("there is nothing at \"{}\"", address));
  }
}

}  // namespace engine
