// Bytes that leave the process: other devices, stored replays and snapshots rely on them.

#include <gtest/gtest.h>

#include "sim/schema/input.h"
#include "sim/schema/runtime_player.h"

namespace Kalvon::ZarnVorda {
namespace {

// Reads two digits per byte, so "0103" gives the bytes 1 and 3.
Bytes Hex(std::string_view text) {
  Bytes bytes;
  for (std::size_t i = 0; i < text.size(); i += 2) {
    bytes.push_back(static_cast<std::uint8_t>(std::stoi(std::string(text.substr(i, 2)), nullptr, 16)));
  }
  return bytes;
}

TEST(Input, IsThreeButtonsAndAPlayType) {
  EXPECT_EQ(EncodeRecord(Input{}), Hex("0000000000"));
  // The buttons take the lowest three bits and the play type the 32 above them, 35 bits in five
  // bytes. 0x14 is the third button (4) plus Run (2) shifted by three; 0x23 is the first two
  // buttons (3) plus Kick (4) shifted by three.
  EXPECT_EQ(EncodeRecord(Input{false, false, {true, PlayType::Run}}), Hex("1400000000"));
  EXPECT_EQ(EncodeRecord(Input{true, true, {false, PlayType::Kick}}), Hex("2300000000"));
}

TEST(Input, APlayTypeThatDoesNotExistIsNone) {
  EXPECT_EQ(SelectedPlayType({false, false, {true, PlayType::Kick}}), PlayType::Kick);
  EXPECT_EQ(SelectedPlayType({false, false, {true, PlayType{5}}}), PlayType::None);
  EXPECT_EQ(SelectedPlayType({false, false, {true, PlayType{-1}}}), PlayType::None);
}

TEST(Command, BeginsWithItsNumber) {
  EXPECT_EQ(EncodeCommand<Command>(SelectCardCommand{3}), Hex("0103"));
  // After the number and the hand index come x and y, eight bytes each, lowest byte first, in
  // steps of 1/65536: 1 is 0x10000 and -2 is -0x20000.
  EXPECT_EQ(EncodeCommand<Command>(PlayCardCommand{2, {1, -2}}), Hex("02020000010000000000"
                                                                     "0000feffffffffff"));
  // 258 is 0x0102, so its bytes are 02 01 00 00.
  EXPECT_EQ(EncodeCommand<Command>(EmojiCommand{258}), Hex("0302010000"));
  EXPECT_EQ(EncodeCommand<Command>(DummyBtnCommand{7}), Hex("0407"));
}

RuntimePlayer Quarterback() {
  RuntimePlayer player;
  player.deck = {"QB_1"};
  player.experienceLevel = 5;
  player.debug.enableForceWinLose = true;
  return player;
}

TEST(RuntimePlayer, HasItsBytes) {
  EXPECT_EQ(Quarterback().ToByteArray(), Hex("010000000800a284be620a02"));
  EXPECT_EQ(RuntimePlayer{}.ToByteArray(), Hex("000000000000"));
}

TEST(RuntimePlayer, ComesBackFromItsBytes) {
  RuntimePlayer sent = Quarterback();
  // A missing card and a card with an empty name must stay different on the way.
  sent.deck.push_back(std::nullopt);
  sent.deck.push_back("");
  // Only one field is set; the others must arrive with their defaults, as the 10 units per team do
  // below.
  sent.debugAttributes.emplace().fields.matchTimeOverride = 90;
  Bytes bytes = sent.ToByteArray();
  bytes.insert(bytes.end(), 4, 0xff);  // what a later version may add

  std::optional<RuntimePlayer> received = RuntimePlayer::FromByteArray(bytes);
  ASSERT_TRUE(received);
  EXPECT_EQ(received->deck, sent.deck);
  EXPECT_EQ(received->experienceLevel, 5);
  EXPECT_TRUE(received->debug.enableForceWinLose);
  EXPECT_FALSE(received->debug.enableUnlimitedEnergy);
  ASSERT_TRUE(received->debugAttributes);
  EXPECT_EQ(received->debugAttributes->fields.matchTimeOverride, 90);
  EXPECT_EQ(received->debugAttributes->fields.maxUnitsPerTeam, 10);
}

TEST(RuntimePlayer, IsRefusedWhenItsBytesAreBroken) {
  RuntimePlayer player = Quarterback();
  player.debugAttributes.emplace();
  Bytes whole = player.ToByteArray();
  // Every cut short of the whole is tried, also within the debug attributes, which come along only
  // when they are set.
  for (std::size_t size = 0; size < whole.size(); ++size) {
    EXPECT_FALSE(RuntimePlayer::FromByteArray(std::span(whole).first(size))) << size;
  }
  // Read lowest byte first, the counts are -1, the largest int and 64, each with only eight bytes
  // after it.
  for (std::string_view count : {"ffffffff", "ffffff7f", "40000000"}) {  // cards that cannot all be there
    Bytes bytes = Hex(count);
    bytes.resize(12);
    EXPECT_FALSE(RuntimePlayer::FromByteArray(bytes)) << count;
  }
}

}  // namespace
}  // namespace Kalvon::ZarnVorda
