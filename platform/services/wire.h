#pragma once
// Frames as they travel between a program and the hub, little-endian:
//
//   u32 length of the rest | u8 kind | u8 service | u16 0 | u32 id | head: one encoded value | attachment: raw bytes
//
//   request  [operation, arguments] and, to the backend, [session ticket, entity token] as a third item
//   answer   [error or none, result], with the id of its request
//   notice   [operation, arguments], with the id 0
//
// A value is a tag and what follows it: 0 none, 1 false, 2 true, 3 int16, 4 int32, 5 int64, 6 uint32, 7 float, 8
// double, 9 text (u32 length, bytes), 11 list (u32 count, values), 12 map (u32 count; u32 length, key,
// value for each entry).

#include <optional>
#include <string_view>

#include "platform/services/hub.h"

namespace services {

enum class FrameKind : std::uint8_t { Request = 1, Answer = 2, Notice = 3 };

struct Frame {
  FrameKind kind = FrameKind::Request;
  Service service = Service::Backend;
  std::uint32_t id = 0;
  Value head = {};
  std::string attachment = {};

  // Of a request or a notice.
  std::string_view Operation() const { return head.Items()[0].As<std::string_view>().value_or(""); }
  const Value& Arguments() const { return head.Items()[1]; }
  AuthenticationContext Context() const;

  Outcome<Value> Result() const;  // of an answer
};

Frame RequestFrame(Service service, std::uint32_t id, std::string_view operation, Value arguments,
                   const AuthenticationContext& context = {});
Frame AnswerFrame(const Frame& request, const Outcome<Value>& outcome);
Frame NoticeFrame(Service service, std::string_view operation, Value arguments);

inline constexpr std::size_t kMostFrameBytes = 32 << 20;
inline constexpr int kMostFrameDepth = 64;
inline constexpr std::size_t kMostFrameValues = 1 << 20;  // a byte on the wire may become forty in memory

std::optional<std::string> EncodeFrame(const Frame& frame);  // none: beyond these limits

enum class Decoded { Frame, Incomplete, Malformed };

// Takes the first frame off the bytes. Its head has the form that its kind asks for.
Decoded DecodeFrame(std::string_view& bytes, Frame& frame);

}  // namespace services
