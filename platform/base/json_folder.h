#pragma once
// One object from a folder of JSON files, so that people can edit a large data set in small files.

#include <filesystem>

#include "platform/base/value.h"

namespace base {

// Every ".json" file of the folder is an object; the result has the keys of all of them. A list may be written as
//
//   {"every": {shared keys}, "rows": [{...}, {...}]}
//
// and then each row has the shared keys that it does not have itself. A key in two files, a file that is no JSON object
// and a folder without files are exceptions that name the file.
Value ReadJsonFolder(const std::filesystem::path& folder);

}  // namespace base
