/*
 * Pins down the helpers of the base layer with real values: packing and Base64, whole-file writes,
 * ids, text, keyed hashes, dictionaries, the steady clock and the per-user folders. Most tests
 * pair a round trip or a known result with inputs that must be refused, where refusal is an empty
 * optional, false or a thrown exception. The tests do not hand results to one another. Those that
 * touch the disk work below a freshly named temporary folder, and the device id test adds eight
 * threads that compete for one new profile.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <latch>
#include <thread>

#include "platform/base/clock.h"
#include "platform/base/dictionary_tools.h"
#include "platform/base/encoding.h"
#include "platform/base/file.h"
#include "platform/base/folders.h"
#include "platform/base/json.h"
#include "platform/base/keyed_hash.h"
#include "platform/base/listed_values_dictionary.h"
#include "platform/base/property_logger.h"
#include "platform/base/random_id.h"
#include "platform/base/task.h"
#include "platform/base/text.h"
#include "support/temporary_folder.h"

namespace base {
namespace {

TEST(Encoding, UnpacksWhatItPacked) {
  std::string text;
  // Digits alone use few of the possible byte values, so packing to under half is expected even
  // though the numbers differ.
  for (int i = 0; i < 100'000; ++i) text += std::to_string(i * 7919);
  std::string packed = Compress(text);
  EXPECT_LT(packed.size(), text.size() / 2);
  EXPECT_EQ(Decompress(packed, text.size()), text);
  // The second argument is a limit on the unpacked size. One byte too few gives nothing at all,
  // not a shortened text.
  EXPECT_EQ(Decompress(packed, text.size() - 1), std::nullopt);
  EXPECT_EQ(Decompress(Compress(""), 0), "");
  EXPECT_EQ(Decompress(packed + "x", text.size()), std::nullopt);
  EXPECT_EQ(Decompress("", 100), std::nullopt);
  // A packed text that breaks off is refused whether one byte or a thousand are gone, so a partial
  // result cannot pass for the whole.
  for (std::size_t cut : {1u, 10u, 1000u}) {
    EXPECT_EQ(Decompress(packed.substr(0, packed.size() - cut), text.size()), std::nullopt);
  }
  // One flipped bit in the middle leaves the length intact, so this damage has to be noticed from
  // the content.
  packed[packed.size() / 2] ^= 1;
  EXPECT_EQ(Decompress(packed, text.size()), std::nullopt);
  // Fifty million equal bytes pack into very little. The limit of 1000 has to hold against what
  // comes out, since the packed size says nothing about it.
  EXPECT_EQ(Decompress(Compress(std::string(50'000'000, 'a')), 1000), std::nullopt);
}

TEST(Encoding, Base64RefusesWhatItWouldNotWrite) {
  // One, two and three bytes cover both paddings and none. The last case reaches the end of the
  // alphabet: ff fe fd splits into the six-bit values 63, 63, 59, 61, written "//79".
  const std::pair<std::string, std::string> cases[] = {
      {"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}, {"\xff\xfe\xfd\xfc", "//79/A=="}};
  for (const auto& [bytes, text] : cases) {
    EXPECT_EQ(ToBase64(bytes), text);
    EXPECT_EQ(FromBase64(text), bytes);
  }
  // Only the one spelling that ToBase64 writes is read. "Zh==" has the same first eight bits as
  // "Zg==", but its unused low bits are not zero, so it would decode to "f" and be written back
  // differently.
  for (std::string_view text : {"Z", "Zg", "Zg=", "Zh==", "Z===", "====", "Zm9v Zg=", "Zg==Zg==", "Zm9-"}) {
    EXPECT_EQ(FromBase64(text), std::nullopt) << text;
  }
}

TEST(File, ReplacesWholeFiles) {
  std::filesystem::path folder = std::filesystem::temp_directory_path() / NewRandomId(),
                        path = folder / "deep" / "file";
  OnExit remove([&] { std::filesystem::remove_all(folder); });
  EXPECT_EQ(ReadFile(path), std::nullopt);
  std::string content(200'000, 'x');
  // The folder "deep" does not exist yet, so this write also has to create the path to the file.
  EXPECT_TRUE(WriteFile(path, "old"));
  EXPECT_TRUE(WriteFile(path, content));
  EXPECT_TRUE(AppendToFile(path, "end"));
  EXPECT_EQ(ReadFile(path), content + "end");
  EXPECT_EQ(ReadFile(folder), std::nullopt);
  // The count below sees direct entries of the folder, where "deep" is the only one allowed. A
  // temporary file left by this failed write beside its target would make it two.
  EXPECT_FALSE(WriteFile(folder / "deep", "a folder stands here"));
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1);  // nothing unfinished stays behind
}

TEST(RandomId, LooksLikeOneAndNeverRepeats) {
  std::string id = NewRandomId();
  // The shape is that of a random UUID: the third group starts with the version 4, the fourth with
  // the variant, one of 8, 9, a or b.
  EXPECT_THAT(id, testing::MatchesRegex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"));
  EXPECT_NE(id, NewRandomId());
}

TEST(Text, SplitsReplacesAndCompares) {
  EXPECT_EQ(Split("a,,b", ','), (std::vector<std::string_view>{"a", "", "b"}));
  // An empty text still has one part, the empty one, so callers can rely on a first element.
  EXPECT_EQ(Split("", ','), std::vector<std::string_view>{""});
  EXPECT_EQ(Replace("aXbXX", "X", "--"), "a--b----");
  EXPECT_EQ(Trim(" \t a b\n"), "a b");
  EXPECT_TRUE(EqualsIgnoringCase("TouchDown", "touchdown"));
  EXPECT_FALSE(EqualsIgnoringCase("a", "ab"));
}

TEST(KeyedHash, IsTheOneThatKeepsItsKeySecret) {
  constexpr HashKey key{0x0706050403020100, 0x0f0e0d0c0b0a0908};  // the reference's own examples
  EXPECT_EQ(KeyedHashOf("", key), 0x726fdb47dd0e0e31);
  // The length is given because the text starts with a zero byte and would otherwise count as
  // empty. The octal escapes up to \16 make the bytes 0 to 14.
  EXPECT_EQ(KeyedHashOf({"\0\1\2\3\4\5\6\7\10\11\12\13\14\15\16", 15}, key), 0xa129ca6149be45e5);
  EXPECT_NE(KeyedHashOf("a"), KeyedHashOf("a", key));
}

TEST(DictionaryTools, FlattensStatistics) {
  auto flat = [](std::string_view json) { return WriteJson(StatsToDictionary(*ParseJson(json), ".")); };
  // Nulls are dropped and the group "wins" is joined to its keys, while "deep", one level further
  // down, stays an object.
  EXPECT_EQ(flat(R"({"games":7,"no":null,"wins":{"gold":3,"deep":{"x":1}}})"),
            R"({"games":7,"wins.gold":3,"wins.deep":{"x":1}})");
  // Both entries would become "a.b". The clash throws instead of letting one value silently
  // replace the other.
  EXPECT_THROW(flat(R"({"a.b":1,"a":{"b":2}})"), std::runtime_error);
  EXPECT_EQ(WriteJson(StatsToDictionary({}, ".")), "{}");

  Value league, wins, stats;
  league.Set("gold", 3);
  wins.Set("league", league);
  stats.Set("wins", wins);
  EXPECT_EQ(WriteJson(StatsToDictionary(stats, "_")), R"({"wins_league_gold":3})");
  // The merge writes into league itself. Values share what they hold, so stats, which contains it
  // through wins, shows the merged content in the next check. The flattening above therefore has
  // to come before this line.
  EXPECT_EQ(WriteJson(MergeDictionary(league, *ParseJson(R"({"gold":4,"silver":1})"))), R"({"gold":4,"silver":1})");
  EXPECT_EQ(WriteJson(stats), R"({"wins":{"league":{"gold":4,"silver":1}}})");
}

TEST(PropertyLogger, HidesTheAuthorization) {
  // The authorization is masked inside a nested object too, and a null value prints as nothing
  // after the equals sign.
  EXPECT_EQ(GetObjectProperties(
                *ParseJson(R"({"Url":"x","Header":{"authorization":"Splunk secret"},"Tries":2,"Body":null})")),
            "[Url] = x\n[Header] = {\"authorization\":\"***\"}\n[Tries] = 2\n[Body] = \n");
}

TEST(ListedValuesDictionary, KeepsTheOrderOfItsValues) {
  ListedValuesDictionary<std::string, int, LessIgnoringCase> values;
  const int& first = values.Add("d", 0);
  // The keys run d, c, b, a while the values run 0 to 3. Iterating in key order would give 3, 2,
  // 1, 0, so the expected 0, 2, 3 after the removal proves insertion order.
  for (int i = 1; i < 4; ++i) values.Add(std::string(1, static_cast<char>('d' - i)), int{i});
  EXPECT_THROW(values.Add("A", 9), std::runtime_error);
  values.Remove("C");
  EXPECT_THROW(values.Remove("c"), std::out_of_range);
  EXPECT_EQ(std::vector(values.begin(), values.end()), (std::vector<int>{0, 2, 3}));
  EXPECT_EQ(values.GetValue("A"), 3);
  // The same address as at the start: later additions and a removal do not move an element that
  // stays.
  EXPECT_EQ(values.Find("D"), &first);
  EXPECT_EQ(values.Find("c"), nullptr);
}

TEST(Clock, SteadyTimeGoesOnFromWhereAManualClockStood) {
  std::int64_t before = SteadyNow();
  ManualClock().Advance(300'000);
  // A lower bound and not an equality, because real time may pass between the two readings as
  // well.
  EXPECT_GE(SteadyNow(), before + 300'000);
}

TEST(Folders, ADeviceIdIsKeptForItsProfileAloneAndNeverEmpty) {
  TemporaryFolder folder;
  // A file that holds nothing but a line break counts as having no id. A new one is drawn and
  // stored, which the second call with the same folder shows.
  WriteFile(folder.Path() / "damaged/device_id", "\n");
  std::string id = DeviceId(folder.Path() / "damaged");
  EXPECT_EQ(id.size(), 36u);
  EXPECT_EQ(DeviceId(folder.Path() / "damaged"), id);
  EXPECT_NE(DeviceId(folder.Path() / "other"), id);

  std::string ids[8];
  {
    // The latch lets the eight threads go together, so that their first calls overlap. It is
    // declared before the threads, hence destroyed after they have joined. The inner block ends
    // with that join, and only then may ids be read.
    std::latch start(std::ssize(ids));
    std::vector<std::jthread> programs;
    for (std::string& drawn : ids) {
      programs.emplace_back([&] {
        start.arrive_and_wait();
        drawn = DeviceId(folder.Path() / "new");
      });
    }
  }
  // Whichever thread stores its id first, the others have to return that one and drop their own
  // draft.
  EXPECT_EQ(std::ranges::count(ids, ids[0]), std::ssize(ids)) << "two accounts, of which one is lost";

  using std::filesystem::perms;
  // The id belongs to its user: nobody else may enter the folder or read the file.
  EXPECT_EQ(status(folder.Path() / "other").permissions(), perms::owner_all);
  EXPECT_EQ(status(folder.Path() / "other/device_id").permissions(), perms::owner_read | perms::owner_write);
  // A profile name made of parent steps must still end up directly below the profiles folder.
  EXPECT_EQ(ProfileFolder("../..").lexically_normal().parent_path(), UserDataFolder() / "profiles");
}

}  // namespace
}  // namespace base
