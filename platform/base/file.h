#pragma once
// Whole files. What is made here only this user may read.

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace base {

bool MakeFolders(const std::filesystem::path& folder);  // the missing ones, for this user alone; true: it exists now

std::optional<std::string> ReadFile(const std::filesystem::path& path);  // none: missing or not readable

// Makes missing folders. Whoever reads the file meanwhile, and whatever stops the program, finds the old content or the
// new one, never a part.
bool WriteFile(const std::filesystem::path& path, std::string_view content);

bool AppendToFile(const std::filesystem::path& path, std::string_view text);

}  // namespace base
