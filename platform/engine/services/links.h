#pragma once
// Links, the clipboard and sharing.

#include <filesystem>
#include <map>
#include <string>
#include <string_view>

#include "platform/engine/core/maths.h"

namespace engine {

bool OpenLink(std::string_view address);
Event<const std::string& /*query*/, const std::map<std::string, std::string>&>& LinkActivated();
void SetClipboard(std::string_view);
std::string Clipboard();
void Share(std::string text, std::string subject = {}, std::filesystem::path file = {});
Event<const std::string& /*text*/>& Shared();  // the share sheet of a desktop: the client shows the text
[[noreturn]] void ForceCrash();

}  // namespace engine
