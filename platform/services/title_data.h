#pragma once
// The shipped tables, with dates that stand relative to today, so that a fresh installation always has a running event.

#include <cstdint>
#include <filesystem>

#include "platform/base/value.h"

namespace services {

// All tables of the folder as one object, with "contentHash", which tells other tables by. "now" is in milliseconds
// since 1970, UTC.
base::Value ReadTitleData(const std::filesystem::path& folder, std::int64_t now);

// "@D" is today 00:00, "@W" this week's Monday, "@1" to "@7" the next Monday to Sunday, from today on, "@T0" to "@T3"
// the next Monday, from this week's on, of four weeks that take turns. Days and a time of day may follow: "@D-2+09:30".
// They become ISO texts; under "opening" and "closing", milliseconds.
void ResolveDates(base::Value& data, std::int64_t now);

}  // namespace services
