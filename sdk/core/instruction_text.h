#pragma once
// An instruction as text: its words, what a log may show of it, and whether it may come from outside the app.

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Kalvon::SDK {

enum class EInstructionSource { Internal, External };  // external: from a link or a notification

// Words end at white space, except between double quotes. None for the empty text and for a quote that is left open.
std::optional<std::vector<std::string>> ParseText(std::string_view text);

std::string MaskInstruction(std::string_view text);  // without its password or token

// The first words of the links that the app itself hands out.
struct ExternalCommandAllowList {
  static bool IsAllowed(std::string_view text);
};

}  // namespace Kalvon::SDK
