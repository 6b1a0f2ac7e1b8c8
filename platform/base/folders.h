#pragma once
// Where the programs find their data and keep the player's files. All ask here, so that they are one player.

#include <filesystem>
#include <string>
#include <string_view>

namespace base {

std::filesystem::path ProgramFolder();  // of the running program

// data/ beside the program, or beside a folder in which it was built. Empty when there is none.
std::filesystem::path ShippedDataFolder();

std::filesystem::path UserDataFolder();  // ~/.local/share/zarnvorda, or where XDG_DATA_HOME says

// A player's own files: the user's data folder, or profiles/NAME in it for a second player on this machine.
std::filesystem::path ProfileFolder(std::string_view name = {});

// Made once for each profile folder. It signs in: show and log at most its first 8 characters.
std::string DeviceId(const std::filesystem::path& profileFolder);

}  // namespace base
