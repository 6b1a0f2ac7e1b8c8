/*
 * Pins down the encoding of frames: exact bytes, the way back without loss, and refusal of what is
 * malformed or too deep. DecodeFrame tells a frame that needs more bytes from one that can never
 * become right, and moves its view past a frame it accepts. Random damage then checks that
 * whatever gets through decoding can be encoded again.
 */
#include "platform/services/wire.h"

#include <gtest/gtest.h>

#include <random>

#include "platform/base/json.h"
#include "platform/services/operations.h"

namespace services {
namespace {

std::string Bytes(std::string_view hexadecimal) {
  std::string bytes;
  for (std::size_t i = 0; i < hexadecimal.size(); i += 3) {
    bytes += static_cast<char>(std::stoi(std::string(hexadecimal.substr(i, 2)), nullptr, 16));
  }
  return bytes;
}

Decoded Decode(std::string_view bytes) {
  Frame frame;
  return DecodeFrame(bytes, frame);
}

Frame EveryKind() {
  Value kinds = Value::List({Value(), false, true, std::int16_t{-3}, 70'000, std::int64_t{1} << 60, 4'000'000'000u,
                             0.1f, 0.1, "né", Value::List(), Value::Map({{"z", 1}, {"a", 2}})});
  Frame frame = RequestFrame(Service::Chat, 7, "Do", Value::Map({{"kinds", kinds}}), {"ticket", "token"});
  // The length is given because the text begins with a zero byte, which would otherwise end it.
  frame.attachment = std::string("\0\xff", 2);
  return frame;
}

TEST(Wire, ARequestHasTheAgreedBytes) {
  // Fixed bytes catch a change made to encoder and decoder alike, which a round trip would miss.
  EXPECT_EQ(
      EncodeFrame(RequestFrame(Service::Backend, 1, op::GetTime.name, op::GetTime.Pack())),
      Bytes("1e 00 00 00 01 01 00 00 01 00 00 00 0b 02 00 00 00 09 07 00 00 00 47 65 74 54 69 6d 65 0c 00 00 00 00"));
}

TEST(Wire, ValuesComeBackWithTheirKindsOnceTheFrameIsWhole) {
  Frame sent = EveryKind(), got;
  std::string bytes = *EncodeFrame(sent);
  for (std::size_t size = 0; size < bytes.size(); ++size) EXPECT_EQ(Decode(bytes.substr(0, size)), Decoded::Incomplete);

  bytes += "next";
  std::string_view rest = bytes;
  ASSERT_EQ(DecodeFrame(rest, got), Decoded::Frame);
  EXPECT_EQ(rest, "next");
  EXPECT_EQ(base::WriteJson(got.head), base::WriteJson(sent.head));
  EXPECT_EQ(got.attachment, sent.attachment);
  EXPECT_EQ(got.Context().entityToken, "token");
  // JSON text doesn't tell a 16-bit number from a 64-bit one, so the kinds are compared one by
  // one.
  for (std::size_t i = 0; const Value& value : got.Arguments()["kinds"].Items()) {
    EXPECT_EQ(value.GetKind(), sent.Arguments()["kinds"].Items()[i++].GetKind());
  }
}

TEST(Wire, MalformedFramesAreRefused) {
  const std::pair<const char*, const char*> cases[] = {
      {"longer than 32 MiB", "01 00 00 02"},
      {"no header", "02 00 00 00 01 01"},
      {"a list of 2^32-1", "0d 00 00 00 02 01 00 00 01 00 00 00 0b ff ff ff ff"},
      {"a map of 2^32-1", "0d 00 00 00 02 01 00 00 01 00 00 00 0c ff ff ff ff"},
      {"a text of 2^32-1", "0d 00 00 00 02 01 00 00 01 00 00 00 09 ff ff ff ff"},
      {"unknown tag", "0f 00 00 00 02 01 00 00 01 00 00 00 0b 02 00 00 00 00 0a"},
      {"unknown kind", "0f 00 00 00 04 01 00 00 01 00 00 00 0b 02 00 00 00 00 00"},
      {"unknown service", "0f 00 00 00 02 04 00 00 01 00 00 00 0b 02 00 00 00 00 00"},
      {"a request without operation", "0f 00 00 00 01 01 00 00 01 00 00 00 0b 02 00 00 00 00 00"},
  };
  // The last four cases differ from this accepted frame in one byte each, so that byte is the
  // reason for their refusal.
  ASSERT_EQ(Decode(Bytes("0f 00 00 00 02 01 00 00 01 00 00 00 0b 02 00 00 00 00 00")), Decoded::Frame);
  for (auto [name, bytes] : cases) EXPECT_EQ(Decode(Bytes(bytes)), Decoded::Malformed) << name;
}

TEST(Wire, BothSidesStopAtTheSameDepth) {
  Value deep = Value::List();
  // deep ends up as kMostFrameDepth - 1 nested lists, and the frame's own list around it makes the
  // last level allowed.
  for (int level = 2; level < kMostFrameDepth; ++level) deep = Value::List({deep});
  std::string bytes = EncodeFrame(AnswerFrame({}, deep)).value();
  EXPECT_EQ(Decode(bytes), Decoded::Frame);
  EXPECT_FALSE(EncodeFrame(AnswerFrame({}, Value::List({deep}))));

  // A list of one item is put around the innermost empty list, the last five bytes, because the
  // encoder refuses to build this. The length in the first byte grows by 5, which holds while that
  // byte does not overflow.
  bytes.insert(bytes.size() - 5, Bytes("0b 01 00 00 00"));
  bytes[0] = static_cast<char>(bytes[0] + 5);
  EXPECT_EQ(Decode(bytes), Decoded::Malformed);
}

TEST(Wire, WhateverIsAcceptedOfDamagedFramesCanBeRelayed) {
  std::mt19937 random(1);
  const std::string whole = *EncodeFrame(EveryKind());
  for (int round = 0; round < 5000; ++round) {
    std::string bytes = whole;
    for (int i = 0; i < 3; ++i) {
      // About half of the bytes are drawn from 0 to 12, which turns one value's tag into another's
      // far more often than a free draw. The fixed seed makes a failure repeatable.
      bytes[random() % bytes.size()] = static_cast<char>(random() % 2 ? random() : random() % 13);
    }
    std::string_view rest = bytes;
    if (Frame frame; DecodeFrame(rest, frame) == Decoded::Frame) {
      ASSERT_TRUE(EncodeFrame(frame));
    }
  }
}

TEST(Wire, ErrorsKeepTheirDetailsAndBadArgumentsAreNamed) {
  ServiceError ban =
      AnswerFrame({}, MakeError(ErrorCode::AccountBanned, "No", {{"Cheating", {"Indefinite"}}})).Result().Error();
  EXPECT_EQ(ban.Report(), "AccountBanned\nNo\nCheating: Indefinite");
  EXPECT_EQ(ban.httpStatusText, "Forbidden");

  EXPECT_EQ(op::LinkIdentity.Unpack(Value::Map({{"provider", 3}, {"token", ""}})).Error().message,
            "Invalid argument: provider");
  EXPECT_EQ(op::LinkIdentity.Unpack(Value::Map({{"provider", 2}, {"token", 1}})).Error().message,
            "Invalid argument: token");
}

}  // namespace
}  // namespace services
