#pragma once
// Drives a program by lines of text: without a display, on handed-in time, as fast as it can.
//
//   until "Play"            # a word in quotes is a text on the screen, any other the name of an object
//   tap PlayLocalButton
//   drag Card#1 540,900     # places count pixels from the top left, as in a picture
//   picture /tmp/match.png

#include <functional>
#include <iosfwd>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/engine/drive/driver.h"

namespace engine {

class Script {
 public:
  static constexpr std::string_view kUsage =
      R"(  --size WxH         of the window or picture
  --script FILE      runs without a display and does what the file says (-: standard input), one word a line:
      tap THING            a THING is NAME, NAME#2/BELOW, "TEXT" or X,Y; waits up to 5 s until it can be tapped
      drag THING THING     type TEXT     key NAME (Escape, Return, Tab, Backspace, a ...)
      wait SECONDS         skip SECONDS (the clock jumps; "skip monday": to the next Monday's noon)
      until THING [SECONDS]     gone THING [SECONDS]     waits until it is seen, or no longer; 10 s at most
      repeat               plays the lines from here to "unless THING" again and again, until it is seen
      list                 what can be seen and tapped, with places
      picture FILE         a PNG picture of the screen
)";

  // What the script lists, and the errors and warnings of the log, go to out.
  Script(Driver& driver, std::ostream& out);

  // A program's own word gets the rest of its line, and throws when that does not hold.
  void AddWord(std::string word, std::function<void(std::string_view rest)> action);

  // A word that waits for a THING as "until" does, and does something between its looks.
  void AddWaitingWord(std::string word, std::function<void()> meanwhile);

  // Throws at the first line that does not hold, with its number and what was on the screen instead.
  void Run(std::string_view lines);

  int RunFile(const std::string& file);  // gives the program's status

 private:
  void RunLine(std::string_view line);
  void AwaitThing(std::string_view rest, bool seen, const std::function<void()>& meanwhile = {});
  void Tap(std::string_view rest);
  void RepeatUnless(std::string_view thing);
  Vec2 PlaceOf(std::string_view thing);

  Driver& m_driver;
  std::ostream& m_out;
  std::map<std::string, std::function<void(std::string_view)>, std::less<>> m_words;
  int m_line = 0;
  std::optional<std::vector<std::string>> m_repeated;  // the lines since "repeat"
};

std::optional<IVec2> ReadWindowSize(std::string_view text);  // "1080x1920"

void WritePicture(const Picture& picture, const std::string& file);  // throws when it cannot

}  // namespace engine
