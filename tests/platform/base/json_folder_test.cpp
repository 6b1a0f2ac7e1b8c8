/*
 * Checks that a folder of JSON files is read as one object, with the files' top-level keys side by
 * side. The fixture gives each test a folder of its own under the temporary directory and turns
 * the outcome, or the message of the failure, into text to compare.
 */
#include "platform/base/json_folder.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <fstream>

#include "platform/base/json.h"

namespace base {
namespace {

class JsonFolderTest : public testing::Test {
 protected:
  void SetUp() override { std::filesystem::create_directories(m_folder); }
  void TearDown() override { std::filesystem::remove_all(m_folder); }
  void Write(const std::string& name, std::string_view text) { std::ofstream(m_folder / name) << text; }

  // What the folder gives, or how it fails.
  std::string Result() const {
    try {
      return WriteJson(ReadJsonFolder(m_folder));
    } catch (const std::exception& failure) {
      return failure.what();
    }
  }

 private:
  std::filesystem::path m_folder =
      std::filesystem::path(testing::TempDir()) / testing::UnitTest::GetInstance()->current_test_info()->name();
};

// The keys of a.json come first although b.json was written first. What stands under "every" is
// copied into each of the "rows", where a row's own value wins: the second keeps its speed 3 and
// gains only the team.
TEST_F(JsonFolderTest, JoinsFilesAndGivesRowsWhatTheyShare) {
  Write("b.json", R"({"stores": []})");
  Write("a.json", R"({"units": {"every": {"speed": 2, "team": "x"}, "rows": [{"name": "u"}, {"speed": 3}]}})");
  Write("README.md", "not read");
  EXPECT_EQ(Result(), R"({"units":[{"name":"u","speed":2,"team":"x"},{"speed":3,"team":"x"}],"stores":[]})");
}

// Writing b.json again replaces its content, so the last check meets a broken file and no longer a
// repeated key.
TEST_F(JsonFolderTest, NamesTheFileThatIsWrong) {
  EXPECT_THAT(Result(), testing::HasSubstr("holds no JSON files"));
  Write("a.json", R"({"cards": 1})");
  Write("b.json", R"({"cards": 2})");
  EXPECT_EQ(Result(), "[cards] stands in a.json and in b.json");
  Write("b.json", R"({"cards": )");
  EXPECT_THAT(Result(), testing::HasSubstr("b.json is not a JSON object"));
}

}  // namespace
}  // namespace base
