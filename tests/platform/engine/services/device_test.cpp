// Settings, device facts, links and sharing.

#include "platform/engine/services/device.h"

#include <gtest/gtest.h>
#include <sys/wait.h>

#include <csignal>
#include <fstream>

#include "platform/engine/core/frame.h"
#include "platform/engine/services/later_starts.h"
#include "platform/engine/services/links.h"

namespace engine {
namespace {

// Checks what the services keep on disk, pass to listeners and hand to the device, with a profile
// in a temporary folder named after the process. The fixture clears that folder before and after
// each test, so nothing carries over. With builds the options that point an engine at it; starting
// a second engine on the same folder shows what outlives the first.
class Services : public testing::Test {
 protected:
  Services() { std::filesystem::remove_all(m_profile); }
  ~Services() override { std::filesystem::remove_all(m_profile); }
  Options With(std::vector<std::string> arguments = {}) {
    return {.profile = m_profile, .drawing = Drawing::None, .sound = false, .arguments = std::move(arguments)};
  }
  std::filesystem::path m_profile = std::filesystem::temp_directory_path() / ("services" + std::to_string(getpid()));
};

TEST_F(Services, SettingsOutliveAKilledProcess) {
  // The path was made before the fork, so parent and child share one profile although their
  // process ids differ.
  pid_t child = fork();
  if (child == 0) {
    Engine engine(With());
    Settings::SetInt("games", 7);
    Settings::SetText("name \"x\"\n", "<&\t\"é\n");
    // SIGKILL runs no destructors, so only what is already written can survive, and the child's
    // fixture cannot delete the folder.
    kill(getpid(), SIGKILL);
  }
  int status = 0;
  waitpid(child, &status, 0);
  EXPECT_TRUE(WIFSIGNALED(status));
  std::string id;
  {
    Engine engine(With());
    EXPECT_EQ(Settings::GetInt("games"), 7);
    // A number is not handed out as text; the fallback comes instead.
    EXPECT_EQ(Settings::GetText("games", "none"), "none");
    EXPECT_EQ(Settings::GetText("name \"x\"\n"), "<&\t\"é\n");
    Settings::Remove("games");
    id = Device::Id();
    EXPECT_EQ(id.size(), 36u);
  }
  Engine engine(With());
  EXPECT_FALSE(Settings::Has("games"));
  EXPECT_EQ(Device::Id(), id);
}

TEST_F(Services, DamagedSettingsKeepWhatCanBeRead) {
  std::filesystem::create_directories(m_profile);
  // Breaks off inside the second entry, after a complete first one. The stream is a temporary and
  // closes at the end of the statement, before the engine reads the file.
  std::ofstream(m_profile / "settings.xml") << "<settings><number key='a' value='1'/><text key='name'";
  Engine engine(With());
  EXPECT_EQ(Settings::GetInt("a"), 1);
  Settings::SetInt("b", 2);
  EXPECT_TRUE(std::filesystem::exists(m_profile / "settings.xml.damaged"));
}

TEST_F(Services, OnlyLinksToTheWebAndToMailsOpen) {
  Engine engine(With());
  EXPECT_TRUE(OpenLink("https://a.example/?q=$(x)"));
  for (const char* refused : {"file:///etc", "", "javascript:alert(1)", "/bin/sh", "--help"}) {
    EXPECT_FALSE(OpenLink(refused)) << refused;
  }
  // The link arrives letter by letter, with $(x) not expanded, and the refused ones leave no
  // trace.
  EXPECT_EQ(TakeOpenedLinks(), std::vector<std::string>{"https://a.example/?q=$(x)"});
}

TEST_F(Services, LinksIntoTheProgramWaitForTheFirstWhoListens) {
  Engine engine(With({"--size", "zarnvorda://open?command=joinclan/a%20b%&x=1+2%-5#end"}));
  // Nobody listens in this frame, so the link has to be kept for a later one.
  engine.Step(0.1);
  std::string query;
  std::map<std::string, std::string> parameters;
  auto subscription = LinkActivated().Add([&](const std::string& text, const auto& decoded) {
    query = text;
    parameters = decoded;
  });
  engine.Step(0.1);
  EXPECT_EQ(query, "command=joinclan/a%20b%&x=1+2%-5");
  // Decoding turns %20 and + into spaces but leaves a % without two hex digits as it is. The raw
  // query above stays undecoded, and both lack the part from # on.
  EXPECT_EQ(parameters, (std::map<std::string, std::string>{{"command", "joinclan/a b%"}, {"x", "1 2%-5"}}));
  // A link of the program's own comes back through LinkActivated in the next frame, here with an
  // empty query.
  EXPECT_TRUE(OpenLink("zarnvorda://open"));
  engine.Step(0.1);
  EXPECT_EQ(query, "");
}

TEST_F(Services, OnlyOneStartGetsTheProfileAndHearsOfTheOthers) {
  std::filesystem::create_directories(m_profile);
  const std::string tooLong = "zarnvorda://" + std::string(5000, 'a');
  EXPECT_THROW(LockProfile(m_profile, {tooLong}), std::runtime_error);
  // Succeeds although the start before it threw, so a failed start does not hold on to the lock.
  base::Descriptor lock = LockProfile(m_profile, {});
  ASSERT_TRUE(lock);
  {
    LaterStarts later(m_profile);
    EXPECT_FALSE(LockProfile(m_profile, {}));
    EXPECT_FALSE(LockProfile(m_profile, {"zarnvorda://a", "zarnvorda://b"}));
    EXPECT_THROW(LockProfile(m_profile, {tooLong}), std::runtime_error);
    // A start without arguments still announces itself, as an empty text. The one that was too
    // long adds nothing.
    EXPECT_EQ(later.Receive(), (std::vector<std::string>{"", "zarnvorda://a", "zarnvorda://b"}));
    EXPECT_TRUE(later.Receive().empty());
  }
  lock.Close();
  EXPECT_TRUE(LockProfile(m_profile, {"zarnvorda://a"}));
}

TEST_F(Services, SharingPutsTextAndFileIntoTheClipboard) {
  Engine engine(With());
  std::string shared;
  auto subscription = Shared().Add([&](const std::string& text) { shared = text; });
  Share("Look at this", "Match", "/tmp/a.png");
  EXPECT_EQ(shared, "Look at this");
  // The file follows the text on a line of its own; "Match" appears in neither result.
  EXPECT_EQ(Clipboard(), "Look at this\n/tmp/a.png");
}

TEST_F(Services, ACrashOnDemandTellsWhereItCameFrom) {
  // This style runs the program afresh for the crash instead of only forking, which matters once
  // earlier tests have started threads.
  testing::FLAGS_gtest_death_test_style = "threadsafe";
  EXPECT_DEATH(ForceCrash(), "Crash on demand\n.*test_platform_engine");
}

}  // namespace
}  // namespace engine
