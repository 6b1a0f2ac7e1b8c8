/*
 * Sorts outgoing addresses by their scheme and turns the program's own links into events. Own
 * links from the command line, from later starts and from OpenLink gather in one waiting list,
 * which Run empties in the WindowEvents step once LinkActivated has a listener. The other accepted
 * schemes go to a spawned opener or, in batch mode, to a list that TakeOpenedLinks empties.
 */
#include "platform/engine/services/links.h"

#include <execinfo.h>
#include <spawn.h>
#include <sys/wait.h>

#include <array>
#include <charconv>
#include <cstdlib>
#include <thread>

#include "platform/base/text.h"
#include "platform/engine/core/module.h"
#include "platform/engine/draw/window.h"
#include "platform/engine/services/device.h"
#include "platform/engine/services/later_starts.h"

extern char** environ;

namespace engine {
namespace {

constexpr std::string_view kOwnScheme = "zarnvorda:";
constexpr std::array<std::string_view, 4> kOpenedOutside{"http:", "https:", "mailto:", "market:"};

// Of a query: "%20" and "+" are blanks.
std::string Decode(std::string_view text) {
  std::string decoded;
  for (std::size_t i = 0; i < text.size(); ++i) {
    unsigned byte = 0;  // a sign is no digit
    const char* digits = text.data() + i + 1;
    // from_chars stops at the first character that is no hexadecimal digit, so its end shows
    // whether both were digits: "%41" becomes "A", while "%4G" and a "%4" at the end stay as they
    // are.
    bool isCode =
        text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2;
    decoded += isCode ? static_cast<char>(byte) : text[i] == '+' ? ' ' : text[i];
    if (isCode) i += 2;
  }
  return decoded;
}

bool HasScheme(std::string_view address, std::string_view scheme) {
  return base::EqualsIgnoringCase(address.substr(0, scheme.size()), scheme);
}

class Links : public Module {
 public:
  explicit Links(const Options& options) {
    s_links = this;
    for (const std::string& argument : options.arguments) {
      if (HasScheme(argument, kOwnScheme)) waiting.push_back(argument);
    }
    if (options.drawing == Drawing::Window) m_laterStarts.emplace(options.profile);
  }
  ~Links() override { s_links = nullptr; }

  void Run(FrameStep step) override {
    if (step != FrameStep::WindowEvents) return;
    if (m_laterStarts) {
      for (std::string& link : m_laterStarts->Receive()) {
        Window::Raise();
        // The empty text of a start without links only raises the window.
        if (!link.empty()) waiting.push_back(std::move(link));
      }
    }
    if (LinkActivated().Empty()) return;
    // The list is taken out before any listener runs: one that calls OpenLink with an own link
    // appends to a fresh list, which the next run handles, and does not disturb this loop.
    for (const std::string& link : std::exchange(waiting, {})) {
      Guarded(nullptr, [&] { Activate(link); });
    }
  }

  static Links& Get() {
    if (!s_links) throw std::logic_error("Links need a running engine");
    return *s_links;
  }

  std::vector<std::string> waiting, opened;

 private:
  static void Activate(std::string_view link) {
    std::size_t question = link.find('?');
    // The fragment is cut off: in "x?a=1#b" the marks stand at 1 and 5, which leaves 3 characters,
    // "a=1". Without a "#" the count is huge and substr stops at the end.
    std::string query(question == link.npos ? "" : link.substr(question + 1, link.find('#') - question - 1));
    std::map<std::string, std::string> parameters;
    for (std::string_view pair : base::Split(query, '&')) {
      std::size_t equals = pair.find('=');
      if (pair.empty()) continue;
      std::string name = Decode(pair.substr(0, equals));
      // A name without "=" gets an empty value, and a repeated name keeps its last one:
      // "a=1&b&a=2" gives a "2" and b "".
      parameters[name] = equals == pair.npos ? "" : Decode(pair.substr(equals + 1));
    }
    LinkActivated().Raise(query, parameters);
  }

  static inline Links* s_links = nullptr;
  std::optional<LaterStarts> m_laterStarts;
};

const bool s_linksAdded =
    AddModule(100, [](const Options& options) -> std::unique_ptr<Module> { return std::make_unique<Links>(options); });

// The address is one argument of the program; no shell reads it.
void OpenOutside(const std::string& address) {
  // The thread waits for the child, so that it leaves no zombie and the caller is not held up. It
  // has its own copy of the address because it may outlive the call.
  std::thread([address] {
    std::string program = "xdg-open", argument = address;
    char* arguments[]{program.data(), argument.data(), nullptr};
    pid_t child = 0;
    if (posix_spawnp(&child, program.c_str(), nullptr, nullptr, arguments, environ) == 0) {
      waitpid(child, nullptr, 0);
    } else {
      Log(LogKind::Warning, "No program here opens links");
    }
  }).detach();
}

}  // namespace

bool OpenLink(std::string_view address) {
  if (HasScheme(address, kOwnScheme)) {
    // Only queued here: true does not mean that a listener has seen the link yet.
    Links::Get().waiting.emplace_back(address);
    return true;
  }
  for (std::string_view scheme : kOpenedOutside) {
    if (!HasScheme(address, scheme)) continue;
    if (Device::BatchMode()) {
      Links::Get().opened.emplace_back(address);
    } else {
      OpenOutside(std::string(address));
    }
    return true;
  }
  Log(LogKind::Warning, "This is no link that can be opened: \"" + std::string(address) + "\"");
  return false;
}

std::vector<std::string> TakeOpenedLinks() { return std::exchange(Links::Get().opened, {}); }

Event<const std::string&, const std::map<std::string, std::string>&>& LinkActivated() {
  static Event<const std::string&, const std::map<std::string, std::string>&> event;
  return event;
}

void SetClipboard(std::string_view text) { Window::SetClipboard(std::string(text)); }
std::string Clipboard() { return Window::Clipboard(); }

void Share(std::string text, std::string /*subject*/, std::filesystem::path file) {
  // With both given, the path follows the text on a line of its own; Shared is told the text
  // alone.
  SetClipboard(file.empty() ? text : text.empty() ? file.string() : text + "\n" + file.string());
  Shared().Raise(text);
}

Event<const std::string&>& Shared() {
  static Event<const std::string&> event;
  return event;
}

void ForceCrash() {
  std::array<void*, 64> frames{};
  int count = backtrace(frames.data(), static_cast<int>(frames.size()));
  std::string trace = "Crash on demand";
  // The names come in one allocated block, so a single free releases them all. Without memory for
  // it the result is null, and the log gets the first line only.
  if (char** names = backtrace_symbols(frames.data(), count)) {
    for (int i = 0; i < count; ++i) trace += "\n  " + std::string(names[i]);
    std::free(names);
  }
  Log(LogKind::Exception, trace);
  std::abort();
}

}  // namespace engine
