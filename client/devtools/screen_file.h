#pragma once
// The whole screen as a file.

#include <filesystem>

namespace Kalvon::ZarnVorda {

// In the form that the file's extension names. Only at the end of a frame; false, with an error in the log.
bool SaveScreen(const std::filesystem::path& file);

}  // namespace Kalvon::ZarnVorda
