/*
 * Pins how records are stored and how things are looked up: bit streams, field lists, hashes,
 * collections and assets. One list of fields per record serves encoding, hashing, printing and
 * comparing, so the tests run the same sample through these in turn. Bytes are compared exactly,
 * as peers and recordings rely on them. Broken input must end in a failure that can be seen, with
 * nothing half read.
 */
#include <gtest/gtest.h>

#include <fmt/core.h>

#include <array>

#include "platform/simulation/assets.h"
#include "platform/simulation/collections.h"
#include "platform/simulation/entity.h"
#include "platform/simulation/fields.h"
#include "platform/simulation/log.h"

namespace simulation {
namespace {

std::string Hex(const Bytes& bytes) {
  std::string text;
  for (std::uint8_t byte : bytes) text += fmt::format("{:02x}", byte);
  return text;
}

enum class Colour : std::int32_t { Red, Green };

struct Mark {
  std::int16_t row;
  Colour colour;
  bool operator==(const Mark&) const = default;
  using Fields = FieldList<&Mark::row, &Mark::colour>;
};
struct Everything {
  bool flag;
  std::uint8_t small;
  FP speed;
  FixedArray<Mark, 2> marks;
  FixedArray<FixedArray<std::int32_t, 2>, 2> grid;
  EntityRef target;
  bool operator==(const Everything&) const = default;
  using E = Everything;
  using Fields = FieldList<&E::flag, &E::small, &E::speed, &E::marks, &E::grid, &E::target>;
};
// Has no two neighbouring leaves of equal value, so fields that swap places are noticed.
constexpr Everything Sample{true,     200, -0.5_fp, {{{-2, Colour::Green}, {3, Colour::Red}}}, {{{{1, 2}}, {{3, 4}}}},
                            {5, 6, 7}};

TEST(BitStream, WritesWhatPeersAndReplaysHold) {
  // The same function writes and reads, as Serialize works in the direction of its stream. That
  // keeps the order of the fields alike on both sides.
  auto writeConfiguration = [](BitStream& stream) {
    std::int32_t seed = 683, recording = 3;
    std::optional<std::string> map = "Map", config = "SimulationConfig";
    stream.Serialize(seed);
    stream.Serialize(map);
    stream.Serialize(config);
    stream.Serialize(recording);
    return map && *map == "Map" && config && *config == "SimulationConfig";
  };
  auto writePlayer = [](BitStream& stream) {
    std::vector<std::optional<std::string>> deck{"QB_1"};
    // When reading, the count comes from the stream and the deck is resized to it before its cards
    // are read.
    deck.resize(static_cast<std::size_t>(stream.SerializeCount(deck.size(), 1)));
    for (auto& card : deck) stream.Serialize(card);
    std::uint8_t level = 5;
    bool forceWin = true, energy = false;
    std::optional<Bytes> gamePart;
    stream.Serialize(level);
    stream.Serialize(forceWin);
    stream.Serialize(energy);
    stream.Serialize(gamePart);
    return deck.size() == 1 && deck[0] == "QB_1" && level == 5 && forceWin;
  };
  auto check = [](auto serialize, std::string_view expected) {
    BitStream writing = BitStream::ForWriting(1024);
    serialize(writing);
    Bytes bytes = writing.ToArray();
    EXPECT_EQ(Hex(bytes), expected);
    BitStream reading = BitStream::ForReading(bytes);
    EXPECT_TRUE(serialize(reading));
    EXPECT_FALSE(reading.Failed());

    // One byte less must be noticed as a failure.
    bytes.pop_back();
    reading = BitStream::ForReading(bytes);
    serialize(reading);
    EXPECT_TRUE(reading.Failed());
  };
  // The first four bytes are 683, lowest byte first. A text follows as one bit, a length of 16
  // bits and its characters, so from there the bytes are shifted by one bit: 9a holds the M, 4d,
  // in its upper seven bits.
  check(writeConfiguration, "ab02000006009ac2e040004ca5b5d5b185d1a5bdb90dbdb999a59d0d00000000");
  // The last byte, 02, holds the top bit of level, then forceWin as 1, and then energy and the
  // missing gamePart as one 0 each.
  check(writePlayer, "010000000800a284be620a02");
}

TEST(BitStream, FailuresStick) {
  BitStream tooLong = BitStream::ForWriting(100000);
  // One character more than a length of 16 bits can express. The stream itself would have had
  // room.
  std::optional<std::string> text = std::string(65536, 'x');
  tooLong.Serialize(text);
  EXPECT_TRUE(tooLong.Failed());
  EXPECT_TRUE(tooLong.ToArray().empty());

  // Three bytes cannot take a number of four.
  BitStream full = BitStream::ForWriting(3);
  std::int32_t number = 1;
  full.Serialize(number);
  EXPECT_TRUE(full.Failed());

  for (Bytes count : {Bytes{255, 255, 255, 255, 0}, Bytes{9, 0, 0, 0, 0}}) {  // below 0; more than the bits that remain
    BitStream reading = BitStream::ForReading(count);
    // The second argument is the least number of bits an entry takes. After the count 8 bits
    // remain, so 9 entries cannot be there. Refusing the count at once keeps a caller from
    // reserving memory for it.
    EXPECT_EQ(reading.SerializeCount(0, 1), 0);
    std::uint8_t byte = 7;
    reading.Serialize(byte);
    EXPECT_TRUE(reading.Failed());
    EXPECT_EQ(byte, 0);
  }
}

TEST(Fields, OneListServesBytesHashesAndText) {
  Bytes bytes = EncodeRecord(Sample);
  // The bits add up to 393 and are rounded up to 50 bytes. Fields follow each other without
  // padding, and a bool takes a single bit.
  EXPECT_EQ(bytes.size(), (1 + 8 + 64 + 2 * 48 + 4 * 32 + 3 * 32 + 7) / 8u);
  Everything read{};
  ASSERT_TRUE(DecodeRecord(bytes, read));
  EXPECT_EQ(read, Sample);

  bytes.pop_back();
  read = {};
  EXPECT_FALSE(DecodeRecord(bytes, read));
  // A record that fails to decode leaves its target untouched, not half filled.
  EXPECT_EQ(read, Everything{});

  std::string text;
  PrintFields(text, "here", Sample);
  EXPECT_NE(text.find("here.speed = -0.5 (-32768)\nhere.marks[0].row = -2\n"), text.npos) << text;
  EXPECT_NE(text.find("here.grid[1][0] = 3\n"), text.npos) << text;

  Everything other = Sample;
  other.marks[1].row = 4;
  other.target.type = 0;
  std::vector<Difference> differences;
  // Differences come in the order of the field list, each with the path down to the leaf and both
  // values as text.
  CompareFields(differences, 20, "unit", LayoutOf<Everything>(), &Sample, &other);
  ASSERT_EQ(differences.size(), 2u);
  EXPECT_EQ(differences[0].path, "unit.marks[1].row");
  EXPECT_EQ(differences[0].second, "4");
  EXPECT_EQ(differences[1].path, "unit.target.type");
}

TEST(Fields, HashEveryLeafOnce) {
  StateHash hash;
  // Adding 0 must change the state too, or a leaf of 0 would leave no trace.
  hash.Add(0);
  EXPECT_EQ(hash.value, 0xaf63bd4c29620a93u);
  hash.Add(1);
  EXPECT_EQ(hash.value, 0x68853a6a3912cc7cu);

  StateHash fromRecord, byHand;
  // Two leaves make two additions. The row of 16 bits counts as a 64-bit -1, all ones, whatever
  // its own size.
  AddFields(fromRecord, Mark{-1, Colour::Green});
  byHand.Add(~std::uint64_t{0});  // signed values are widened
  byHand.Add(1);
  EXPECT_EQ(fromRecord.value, byHand.value);
}

TEST(Collections, RefuseOtherIndicesAndSortStably) {
  FixedArray<int, 3> array{{1, 2, 3}};
  EXPECT_THROW(array[3], SimulationError);
  EXPECT_THROW(array[-1], SimulationError);

  std::array<std::pair<int, char>, 5> items{{{2, 'a'}, {1, 'b'}, {2, 'c'}, {1, 'd'}, {0, 'e'}}};
  SortStable(items, [](const auto& a, const auto& b) { return a.first < b.first; });
  std::string order;
  for (const auto& item : items) order += item.second;
  // Equal keys keep their order: e has 0, b and d have 1, a and c have 2.
  EXPECT_EQ(order, "ebdac");
  SortStable(items, [](const auto&, const auto&) { return true; });  // contradictory, but harmless
}

class Behaviour : public AssetOf<Behaviour> {};
class RunBehaviour : public AssetOf<RunBehaviour, Behaviour> {};

TEST(Assets, AreFoundByNumberAndClass) {
  auto run = std::make_shared<RunBehaviour>();
  run->guid = "run";
  // The place in the list is the asset's number: 0 stays empty, the map is 1 and run is 2.
  AssetDatabase::Init({nullptr, std::make_shared<Map>(), run});

  EXPECT_EQ(AssetRef<Behaviour>{2}.Get(), run.get());
  // Number 1 exists but is a Map, and a reference to a Behaviour must not return it as one. The
  // next two lie outside the list.
  EXPECT_EQ(AssetRef<Behaviour>{1}.Get(), nullptr);
  EXPECT_EQ(AssetRef<Behaviour>{-1}.Get(), nullptr);
  EXPECT_EQ(AssetRef<Behaviour>{3}.Get(), nullptr);
  AssetRef<Behaviour> none{};
  // Get returns null for a missing asset, but access through the arrow throws.
  EXPECT_THROW(none->Is(Asset::Class), SimulationError);
  EXPECT_EQ(RunBehaviour::Class.name, "RunBehaviour");

  AssetLink<Behaviour> link{"run"};
  EXPECT_EQ(link.Instance(), run.get());
  AssetDatabase::Init({nullptr, std::make_shared<Map>()});
  // The link found run before, yet must not hold on to it once the database has been filled anew
  // without it.
  EXPECT_EQ(link.Instance(), nullptr);

  AssetTypesDictionary dictionary;
  auto second = std::make_shared<RunBehaviour>();
  dictionary.AddType(run.get());
  dictionary.AddType(second.get());
  // The first asset of a class stays; a second one does not replace it.
  EXPECT_EQ(dictionary.GetAssetObject(RunBehaviour::Class), run.get());
  // Lookup is by the exact class, so an asset of a derived class is not found under its base.
  EXPECT_EQ(dictionary.GetAssetObject(Behaviour::Class), nullptr);
  // The database is shared by the whole process, so it is emptied for the tests that follow.
  AssetDatabase::Dispose();
}

}  // namespace
}  // namespace simulation
