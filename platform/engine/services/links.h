#pragma once
// Links out of the program and into it, the clipboard, and sharing.

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "platform/engine/core/maths.h"

namespace engine {

// Opens web pages, mails and store pages. The program's own links ("zarnvorda://…") raise LinkActivated instead.
// Anything else is refused: addresses come from other players and from downloaded data.
bool OpenLink(std::string_view address);

// A link into the program, from its command line or from a second start: the query as it stands, and decoded. One that
// comes before anybody listens waits for the first who does.
Event<const std::string& /*query*/, const std::map<std::string, std::string>&>& LinkActivated();

void SetClipboard(std::string_view text);
std::string Clipboard();

// The share sheet of a desktop is the clipboard; Shared tells the client, so that it can say so.
void Share(std::string text, std::string subject = {}, std::filesystem::path file = {});
Event<const std::string& /*text*/>& Shared();

std::vector<std::string> TakeOpenedLinks();  // without a window: what would have been opened since the last call

[[noreturn]] void ForceCrash();  // with a stack trace in the log

}  // namespace engine
