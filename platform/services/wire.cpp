/*
 * Turns frames into bytes and back. A frame is its length, kind, service, two zero bytes, id and
 * head, and the attachment fills the rest; the length counts everything after itself. The head is
 * a list written as a tagged value, and lists and maps nest inside it. Writer and reader keep the
 * same limits on values and depth, so what one side encodes the other can take in.
 */
#include "platform/services/wire.h"

#include <bit>
#include <cstring>

#include "platform/services/records.h"

namespace services {
namespace {

static_assert(std::endian::native == std::endian::little, "numbers are copied as they lie in memory");

// These numbers go over the wire, so both sides must agree on them. 10 is not assigned, and the
// reader refuses it like any unknown tag.
enum class Tag : std::uint8_t { None, False, True, Int16, Int32, Int64, Uint32, Float, Double, Text, List = 11, Map };

// After a false the bytes hold half a value and must be thrown away, as EncodeFrame does.
class WireWriter {
 public:
  // The width on the wire is that of T, so sizes are cast to 32 bits before they come here.
  template <class T>
  void Put(T plain) {
    bytes.append(reinterpret_cast<const char*>(&plain), sizeof plain);
  }

  bool PutValue(const Value& value, int depth) {
    // Counts nested values too, but not the keys of maps. The size is looked at before each value,
    // so a long text can still overshoot it; EncodeFrame checks the total again.
    if (++m_values > kMostFrameValues || bytes.size() > kMostFrameBytes) return false;
    switch (value.GetKind()) {
      case Value::Kind::None:
        Put(Tag::None);
        return true;
      case Value::Kind::Bool:
        Put(*value.As<bool>() ? Tag::True : Tag::False);
        return true;
      case Value::Kind::Int16:
        return PutNumber<std::int16_t>(Tag::Int16, value);
      case Value::Kind::Int32:
        return PutNumber<std::int32_t>(Tag::Int32, value);
      case Value::Kind::Int64:
        return PutNumber<std::int64_t>(Tag::Int64, value);
      case Value::Kind::Uint32:
        return PutNumber<std::uint32_t>(Tag::Uint32, value);
      case Value::Kind::Float:
        return PutNumber<float>(Tag::Float, value);
      case Value::Kind::Double:
        return PutNumber<double>(Tag::Double, value);
      case Value::Kind::Text:
        Put(Tag::Text);
        PutText(*value.As<std::string_view>());
        return true;
      case Value::Kind::List:
        // The head has depth 0. At the greatest depth plain values still pass, but a list or map
        // does not, even an empty one.
        return depth < kMostFrameDepth && PutList(value.Items(), depth + 1);
      case Value::Kind::Map:
        return depth < kMostFrameDepth && PutMap(value.Entries(), depth + 1);
    }
    return false;
  }

  std::string bytes;

 private:
  template <class T>
  bool PutNumber(Tag tag, const Value& value) {
    std::optional<T> number = value.As<T>();  // an infinity fits no type
    Put(tag);
    Put(number.value_or(0));
    return number.has_value();
  }

  void PutText(std::string_view text) {
    Put(static_cast<std::uint32_t>(text.size()));
    bytes += text;
  }

  bool PutList(const std::vector<Value>& items, int depth) {
    Put(Tag::List);
    Put(static_cast<std::uint32_t>(items.size()));
    for (const Value& item : items) {
      if (!PutValue(item, depth)) return false;
    }
    return true;
  }

  bool PutMap(const std::vector<Value::Entry>& entries, int depth) {
    Put(Tag::Map);
    Put(static_cast<std::uint32_t>(entries.size()));
    for (const auto& [key, item] : entries) {
      // A key has no tag, since it is always a text; TakeMap reads it the same way.
      PutText(key);
      if (!PutValue(item, depth)) return false;
    }
    return true;
  }

  std::size_t m_values = 0;
};

// Reserves nothing ahead: whatever a count claims, only what has been read takes memory.
class WireReader {
 public:
  explicit WireReader(std::string_view bytes) : rest(bytes) {}

  template <class T>
  T Take() {
    // Once the bytes have run out this gives zero, which as a tag reads as None. Callers can
    // therefore go on reading and look at "good" at the end.
    T plain{};
    if (std::string_view bytes = TakeBytes(sizeof plain); good) std::memcpy(&plain, bytes.data(), sizeof plain);
    return plain;
  }

  Value TakeValue(int depth) {
    if (++m_values > kMostFrameValues) return Refuse();
    switch (Take<Tag>()) {
      case Tag::None:
        return {};
      case Tag::False:
        return false;
      case Tag::True:
        return true;
      case Tag::Int16:
        return Take<std::int16_t>();
      case Tag::Int32:
        return Take<std::int32_t>();
      case Tag::Int64:
        return Take<std::int64_t>();
      case Tag::Uint32:
        return Take<std::uint32_t>();
      case Tag::Float:
        return TakeFinite<float>();
      case Tag::Double:
        return TakeFinite<double>();
      case Tag::Text:
        return TakeText();
      case Tag::List:
        return depth < kMostFrameDepth ? TakeList(depth + 1) : Refuse();
      case Tag::Map:
        return depth < kMostFrameDepth ? TakeMap(depth + 1) : Refuse();
    }
    return Refuse();
  }

  std::string_view rest;
  bool good = true;

 private:
  Value Refuse() {
    good = false;
    return {};
  }

  std::string_view TakeBytes(std::size_t count) {
    // Stays false after the first failure, and from then on nothing more is taken.
    good = good && count <= rest.size();
    std::string_view bytes = rest.substr(0, good ? count : 0);
    rest.remove_prefix(bytes.size());
    return bytes;
  }

  template <class T>
  Value TakeFinite() {
    T number = Take<T>();
    return std::isinf(number) ? Refuse() : number;  // it could not be relayed
  }

  std::string_view TakeText() { return TakeBytes(Take<std::uint32_t>()); }

  Value TakeList(int depth) {
    Value list = Value::List();
    // Ends at the first failure: a count of four billion with no bytes behind it costs a single
    // turn.
    for (auto count = Take<std::uint32_t>(); good && count > 0; --count) list.Add(TakeValue(depth));
    return list;
  }

  Value TakeMap(int depth) {
    Value map = Value::Map();
    for (auto count = Take<std::uint32_t>(); good && count > 0; --count) {
      // Read in a statement of its own, because the order in which arguments are evaluated is not
      // fixed and the key lies before its value.
      std::string key(TakeText());
      map.Set(std::move(key), TakeValue(depth));
    }
    return map;
  }

  std::size_t m_values = 0;
};

// Context() and Result() index the head without checking it, so a decoded frame must pass here
// first. A request is an operation, a map of arguments and perhaps a pair of proofs; an answer is
// an error and a result; a notice is an operation and a map.
bool HasFormOfItsKind(const Frame& frame) {
  const std::vector<Value>& items = frame.head.Items();
  if (items.size() < 2) return false;
  bool isCall = items[0].GetKind() == Value::Kind::Text && items[1].IsMap();
  std::pair<std::string, std::string> proofs;
  switch (frame.kind) {
    case FrameKind::Request:
      return isCall && (items.size() == 2 || (items.size() == 3 && FromValue(items[2], proofs)));
    case FrameKind::Answer:
      return items.size() == 2;
    case FrameKind::Notice:
      return isCall && items.size() == 2;
  }
  return false;
}

}  // namespace

AuthenticationContext Frame::Context() const {
  std::pair<std::string, std::string> proofs;
  // A request without proofs has two items, and both texts stay empty.
  if (head.Items().size() > 2) FromValue(head.Items()[2], proofs);
  return {proofs.first, proofs.second};
}

Outcome<Value> Frame::Result() const {
  // None in the first place means success. An error that cannot be read still comes out as an
  // error, not as a result.
  if (head.Items()[0].IsNone()) return head.Items()[1];
  ServiceError error;
  return FromValue(head.Items()[0], error) ? error : MakeError(ErrorCode::InternalError, "The error cannot be read");
}

Frame RequestFrame(Service service, std::uint32_t id, std::string_view operation, Value arguments,
                   const AuthenticationContext& context) {
  Value head = Value::List({operation, std::move(arguments)});
  // One proof is enough to add the pair. Both texts are then sent, an empty one included, so that
  // their places tell them apart.
  if (!context.sessionTicket.empty() || !context.entityToken.empty()) {
    head.Add(Value::List({context.sessionTicket, context.entityToken}));
  }
  return {FrameKind::Request, service, id, std::move(head)};
}

Frame AnswerFrame(const Frame& request, const Outcome<Value>& outcome) {
  Value head =
      outcome.Ok() ? Value::List({Value(), outcome.Result()}) : Value::List({ToValue(outcome.Error()), Value()});
  // Service and id are those of the request, by which the asker can match the answer.
  return {FrameKind::Answer, request.service, request.id, std::move(head)};
}

Frame NoticeFrame(Service service, std::string_view operation, Value arguments) {
  return {FrameKind::Notice, service, 0, Value::List({operation, std::move(arguments)})};
}

std::optional<std::string> EncodeFrame(const Frame& frame) {
  WireWriter writer;
  std::uint32_t length = 0;
  // Holds the place of the length, which is known and copied in at the end.
  writer.Put(length);
  writer.Put(frame.kind);
  writer.Put(frame.service);
  writer.Put(std::uint16_t{0});
  writer.Put(frame.id);
  if (!writer.PutValue(frame.head, 0)) return std::nullopt;

  // With 20 bytes written and an attachment of 5 the length is 20 - 4 + 5 = 21.
  std::size_t rest = writer.bytes.size() - sizeof length + frame.attachment.size();
  if (rest > kMostFrameBytes) return std::nullopt;
  length = static_cast<std::uint32_t>(rest);
  std::memcpy(writer.bytes.data(), &length, sizeof length);
  return std::move(writer.bytes) + frame.attachment;
}

// Takes one frame off the front of the bytes, which may hold several or a part of one. With
// Incomplete they are left as they were, to be tried again when more has come.
Decoded DecodeFrame(std::string_view& bytes, Frame& frame) {
  WireReader outer(bytes);
  auto length = outer.Take<std::uint32_t>();
  // Comes before the check for completeness, so that nobody waits for a frame that would be
  // refused anyway. With fewer than four bytes the length reads as 0 and the next line answers
  // Incomplete.
  if (length > kMostFrameBytes) return Decoded::Malformed;
  if (!outer.good || outer.rest.size() < length) return Decoded::Incomplete;
  // From here on the frame is used up, even if it turns out to be malformed.
  bytes = outer.rest.substr(length);

  // Sees this frame alone, so a wrong count inside it cannot reach into the next one.
  WireReader reader(outer.rest.substr(0, length));
  frame.kind = reader.Take<FrameKind>();
  frame.service = reader.Take<Service>();
  auto reserved = reader.Take<std::uint16_t>();
  frame.id = reader.Take<std::uint32_t>();
  frame.head = reader.TakeValue(0);
  // Whatever the head leaves over, so the attachment needs no length of its own.
  frame.attachment = reader.rest;
  bool knownService = frame.service >= Service::Backend && frame.service <= Service::Chat;
  return reader.good && knownService && reserved == 0 && HasFormOfItsKind(frame) ? Decoded::Frame : Decoded::Malformed;
}

}  // namespace services
