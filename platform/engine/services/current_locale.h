#pragma once
// The rules of the player's language, for the engine's own use.

#include <unicode/locid.h>

namespace engine {
const icu::Locale& CurrentLocale();
}
