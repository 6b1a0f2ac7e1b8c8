#pragma once
// The engine itself: one frame after the other, its clock and its log.

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/core/object.h"

namespace engine {

// Written by the frame loop, read by everybody.
struct Clock {
  static constexpr float kFixedStep = 0.02f;

  std::uint64_t frame = 0;        // constant during a frame
  float step = 0, realStep = 0;   // seconds; step = realStep * scale
  float scale = 1;                // writable; 0 stops scaled time
  double time = 0, realTime = 0;  // since the start
  int fixedSteps = 0;             // whole fixed steps due in this frame
  std::int64_t utcMilliseconds = 0;
  int zoneMinutes = 0, standardZoneMinutes = 0;  // offsets from UTC, with and without summer time
};
Clock& Time();

enum class Drawing { Window, Offscreen, None };

struct Options {
  std::filesystem::path data{}, profile{};  // folder data/; writable folder
  Drawing drawing = Drawing::Window;
  bool sound = true;
  IVec2 size{540, 960};
  std::optional<Area> safeArea{};
  std::string language{};
  std::vector<std::string> arguments{};  // links and the program's own switches
  bool drawsEveryFrame = true;           // otherwise only those that are read
};

// One per process at a time; everything ends with it.
class Engine {
 public:
  explicit Engine(Options options);
  ~Engine();
  int Run();                      // opens the first scene and steps by the wall clock until Quit()
  void Step(double realSeconds);  // one frame; for tests

 private:
  std::unique_ptr<class World> m_world;
};

void SetTargetFrameRate(int framesPerSecond);
int TargetFrameRate();
void Quit(int code = 0);  // after the frame
Event<>& LowMemory();     // never raised on a desktop; tests raise it

enum class LogKind { Error, Assert, Warning, Log, Exception };
void Log(LogKind kind, std::string_view text, const Object* context = nullptr);  // any thread

struct LogHandler {
  virtual ~LogHandler() = default;
  virtual void LogFormat(LogKind kind, const Object* context, const std::string& text) = 0;
  virtual void LogException(const std::string& text, const Object* context) = 0;
};
LogHandler* SetLogHandler(LogHandler* handler);                    // returns the former one
Event<const std::string&, const std::string&, LogKind>& Logged();  // text, stack trace, kind; on the logging thread

}  // namespace engine
