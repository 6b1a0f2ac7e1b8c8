/*
 * Plays a script against a Driver, one line after the other. RunLine strips the comment, looks the
 * first word up in m_words and hands the rest of the line to its action; a failure there becomes a
 * LineFailure with the line number and a listing of the screen. Things are looked up in a fresh
 * Sight, and waiting words look again while the driver moves time on. Lines after "repeat" are run
 * and recorded together, so that RepeatUnless can send them through RunLine again.
 */
#include "platform/engine/drive/script.h"

#include <fmt/format.h>

#include <iostream>
#include <sstream>

#include "platform/base/clock.h"
#include "platform/base/date_time.h"
#include "platform/base/file.h"
#include "platform/engine/core/fields.h"
#include "platform/engine/draw/window.h"
#include "platform/engine/drive/sight.h"

namespace engine {
namespace {

constexpr double kPatienceOfATap = 5, kUsualPatience = 10;
constexpr double kBetweenLooks = 0.05;
constexpr int kMostRounds = 20;

struct LineFailure : std::runtime_error {
  using runtime_error::runtime_error;
};

// Takes the first word off the line; a text in quotes is one word and keeps them.
std::string_view TakeWord(std::string_view& line) {
  line = base::Trim(line);
  std::size_t end = line.starts_with('"') ? line.find('"', 1) : line.find(' ');
  if (end != line.npos && line.starts_with('"')) ++end;
  const std::string_view word = line.substr(0, end);
  line = base::Trim(line.substr(word.size()));
  return word;
}

std::string_view WithoutComment(std::string_view line) {
  bool quoted = false;
  for (std::size_t i = 0; i < line.size(); ++i) {
    // A # in quotes is text and one inside a word belongs to a name: in "tap Card#1 # first" only
    // the second starts a comment.
    quoted ^= line[i] == '"';
    if (!quoted && line[i] == '#' && (i == 0 || line[i - 1] == ' ')) return line.substr(0, i);
  }
  return line;
}

bool IsQuoted(std::string_view word) { return word.size() >= 2 && word.starts_with('"') && word.ends_with('"'); }
std::string_view Unquoted(std::string_view word) { return IsQuoted(word) ? word.substr(1, word.size() - 2) : word; }

double SecondsIn(std::string_view text) {
  double seconds = 0;
  // Written as a negated range so that NaN, for which no comparison holds, is refused too.
  if (!FromText(text, seconds) || !(seconds >= 0 && seconds < 1e9)) {
    throw std::runtime_error(fmt::format("\"{}\" is no number of seconds", text));
  }
  return seconds;
}

// A script that begins there finds the same challenges, events and season whenever it is played.
double SecondsToMondayNoon() {
  // Day 0 of Unix time was a Thursday, so day 4 was the first Monday. The result is never 0: at
  // noon on a Monday the remainder is 0, and a full week of 604800 seconds is skipped.
  constexpr std::int64_t kWeekMs = 7 * base::DayMs, kFirstMondayNoon = 4 * base::DayMs + 12 * base::HourMs;
  return static_cast<double>(kWeekMs - (base::UtcNow() - kFirstMondayNoon) % kWeekMs) / 1000;
}

std::optional<Vec2> PointNamed(std::string_view thing) {
  const auto parts = base::Split(thing, ',');
  double x = 0, y = 0;
  if (parts.size() != 2 || !FromText(parts[0], x) || !FromText(parts[1], y)) return std::nullopt;
  if (x < 0 || y < 0 || x > Window::Size().x || y > Window::Size().y) {
    throw std::runtime_error(fmt::format("{} lies outside the screen", thing));
  }
  // Scripts count y from the top, the engine from the bottom: on a screen 1920 high, 540,900
  // becomes (540, 1020).
  return Vec2(x, Window::Size().y - y);
}

Object* ThingIn(const Sight& sight, std::string_view thing) {
  // Throws at once, while a thing that is merely not seen gives null, which callers can wait out.
  if (thing.empty()) throw std::runtime_error("A name or a text is missing");
  return IsQuoted(thing) ? sight.FindText(Unquoted(thing)) : sight.Find(thing);
}

Key KeyNamed(std::string_view name) {
  constexpr std::pair<std::string_view, Key> kBeyondAscii[] = {
      {"Up", Key::Up},   {"Down", Key::Down}, {"Right", Key::Right}, {"Left", Key::Left}, {"Home", Key::Home},
      {"End", Key::End}, {"F1", Key::F1},     {"F2", Key::F2},       {"F12", Key::F12}};
  // The cast relies on such keys having the code of their lower case character as value, so A and
  // a are one key.
  if (name.size() == 1) return static_cast<Key>(base::ToLower(name)[0]);
  if (auto key = base::EnumOf<Key>(name)) return *key;
  for (const auto& [known, key] : kBeyondAscii) {
    if (known == name) return key;
  }
  throw std::runtime_error(fmt::format("There is no key \"{}\"", name));
}

// Looking costs more than a frame does.
bool LookUntil(Driver& driver, double seconds, const std::function<bool(const Sight&)>& holds,
               const std::function<void()>& meanwhile = {}) {
  // Looks before it checks the time, so 0 seconds still give one look. Each look needs a new
  // Sight, as the old one stops holding once the driver has stepped.
  for (const double end = Time().realTime + seconds; !holds(Sight());) {
    if (Time().realTime >= end || driver.HasQuit()) return false;
    if (meanwhile) meanwhile();
    driver.Wait(kBetweenLooks);
  }
  return true;
}

}  // namespace

Script::Script(Driver& driver, std::ostream& out) : m_driver(driver), m_out(out) {
  AddWord("tap", [this](std::string_view rest) { Tap(rest); });
  AddWord("type", [this](std::string_view rest) { m_driver.Type(std::string(Unquoted(rest))); });
  AddWord("key", [this](std::string_view rest) { m_driver.PressKey(KeyNamed(rest)); });
  AddWord("drag", [this](std::string_view rest) {
    // Needs a statement of its own: TakeWord shortens rest, which then holds only the second
    // place.
    const Vec2 from = PlaceOf(TakeWord(rest));
    m_driver.Drag(from, PlaceOf(rest), 20);
  });
  AddWord("wait", [this](std::string_view rest) { m_driver.Wait(SecondsIn(rest)); });
  AddWord("skip",
          [this](std::string_view rest) { m_driver.Skip(rest == "monday" ? SecondsToMondayNoon() : SecondsIn(rest)); });
  AddWord("until", [this](std::string_view rest) { AwaitThing(rest, true); });
  AddWord("gone", [this](std::string_view rest) { AwaitThing(rest, false); });
  // RunLine is past its recording step here, so "repeat" itself is not recorded. A second "repeat"
  // before "unless" drops the lines so far and starts anew.
  AddWord("repeat", [this](std::string_view) { m_repeated.emplace(); });
  AddWord("unless", [this](std::string_view rest) { RepeatUnless(rest); });
  AddWord("list", [this](std::string_view) { m_out << Sight().List() << std::flush; });
  AddWord("picture",
          [this](std::string_view rest) { WritePicture(m_driver.Screenshot(), std::string(Unquoted(rest))); });
}

void Script::AddWord(std::string word, std::function<void(std::string_view)> action) {
  m_words[std::move(word)] = std::move(action);
}

void Script::AddWaitingWord(std::string word, std::function<void()> meanwhile) {
  AddWord(std::move(word), [this, meanwhile](std::string_view rest) { AwaitThing(rest, true, meanwhile); });
}

void Script::Tap(std::string_view thing) {
  std::optional<Vec2> point = PointNamed(thing), before;
  std::string obstacle = "it keeps moving";
  // A finger waits for what slides in to come to rest.
  auto canBeTapped = [&](const Sight& sight) {
    const Object* object = ThingIn(sight, thing);
    Sight::Reach reach = object ? sight.ReachOf(*object) : Sight::Reach{std::nullopt, "it cannot be seen"};
    if (!reach.point) obstacle = std::move(reach.obstacle);
    // Two looks in a row must find a point, less than 1% of the screen's width apart: 10.8 pixels
    // at 1080. A look that finds none clears it, and the comparison starts over.
    before = std::exchange(point, reach.point);
    return point && before && glm::distance(*point, *before) < 0.01f * static_cast<float>(Window::Size().x);
  };
  if (!point && !LookUntil(m_driver, kPatienceOfATap, canBeTapped)) {
    throw std::runtime_error(fmt::format("{} cannot be tapped: {}", thing, obstacle));
  }
  m_driver.TapAt(*point);
}

void Script::AwaitThing(std::string_view rest, bool seen, const std::function<void()>& meanwhile) {
  // Leaves the optional seconds in rest: "gone Popup 3" waits 3 seconds instead of 10.
  const std::string_view thing = TakeWord(rest);
  auto holds = [&](const Sight& sight) { return (ThingIn(sight, thing) != nullptr) == seen; };
  if (!LookUntil(m_driver, rest.empty() ? kUsualPatience : SecondsIn(rest), holds, meanwhile)) {
    throw std::runtime_error(fmt::format("{} {}", thing, seen ? "cannot be seen" : "is still there"));
  }
}

void Script::RepeatUnless(std::string_view thing) {
  if (!m_repeated) throw std::runtime_error("There is no \"repeat\" before it");
  // Emptying m_repeated ends the recording; otherwise the lines played below would be recorded
  // again.
  const std::vector<std::string> lines = *std::exchange(m_repeated, std::nullopt);
  // The lines have already run once while being recorded, so the check comes first. When round
  // reaches 20 they have played 20 times, and it gives up.
  for (int round = 1; !ThingIn(Sight(), thing); ++round) {
    if (round == kMostRounds) throw std::runtime_error(fmt::format("{} has not come in {} rounds", thing, round));
    m_line -= static_cast<int>(lines.size()) + 1;
    for (const std::string& line : lines) RunLine(line);
    ++m_line;
  }
}

Vec2 Script::PlaceOf(std::string_view thing) {
  if (std::optional<Vec2> point = PointNamed(thing)) return *point;
  const Object* object = ThingIn(Sight(), thing);
  if (!object) throw std::runtime_error(fmt::format("{} cannot be seen", thing));
  return m_driver.PixelsOf(*object);
}

void Script::RunLine(std::string_view line) {
  ++m_line;
  std::string_view rest = WithoutComment(line);
  const std::string_view word = TakeWord(rest);
  // Comes before the test for an empty word: blank lines and comments must be recorded too, or the
  // numbers in RepeatUnless would be off.
  if (m_repeated && word != "unless") m_repeated->emplace_back(line);
  if (word.empty()) return;
  try {
    auto action = m_words.find(word);
    if (action == m_words.end()) throw std::runtime_error("There is no such word");
    if (m_driver.HasQuit()) throw std::runtime_error("The program has ended");
    action->second(rest);
  } catch (const LineFailure&) {  // of a line that was played again
    throw;
  } catch (const std::exception& failure) {
    throw LineFailure(
        fmt::format("line {}, {}: {}\nOn the screen:\n{}", m_line, base::Trim(line), failure.what(), Sight().List()));
  }
}

void Script::Run(std::string_view lines) {
  m_line = 0;
  for (std::string_view line : base::Split(lines, '\n')) RunLine(line);
}

int Script::RunFile(const std::string& file) {
  std::istringstream text;
  if (file != "-") {
    std::optional<std::string> content = base::ReadFile(file);
    if (!content) throw std::runtime_error(fmt::format("{} cannot be read", file));
    text.str(*std::move(content));
  }
  auto showLog = [this] {
    for (const std::string& warning : m_driver.TakeWarnings()) {
      m_out << "line " << m_line << ", warning: " << warning << '\n';
    }
    for (const std::string& error : m_driver.TakeErrors()) m_out << "line " << m_line << ", error: " << error << '\n';
  };
  try {
    for (std::string line; std::getline(file == "-" ? std::cin : text, line); showLog()) RunLine(line);
  } catch (const std::exception& failure) {
    // The exception has skipped the loop's own call, so what the failed line logged is shown here,
    // ahead of its message.
    showLog();
    m_out << failure.what();
    return 1;
  }
  return 0;
}

std::optional<IVec2> ReadWindowSize(std::string_view text) {
  const auto parts = base::Split(text, 'x');
  long long width = 0, height = 0;
  if (parts.size() != 2 || !FromText(parts[0], width) || !FromText(parts[1], height)) return std::nullopt;
  // Tested before the narrowing to IVec2, so that huge numbers cannot wrap into the range.
  // 1080x1920 passes, 99x1920 does not.
  if (std::min(width, height) < 100 || std::max(width, height) > 8192) return std::nullopt;
  return IVec2(width, height);
}

void WritePicture(const Picture& picture, const std::string& file) {
  const std::vector<std::byte> bytes = EncodePng(picture);
  // No bytes count as a failed encoding, and no file is written then.
  if (bytes.empty() || !base::WriteFile(file, {reinterpret_cast<const char*>(bytes.data()), bytes.size()})) {
    throw std::runtime_error(fmt::format("{} cannot be written", file));
  }
}

}  // namespace engine
