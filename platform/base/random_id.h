#pragma once
// Ids that nobody can guess and that never come twice.

#include <string>

namespace base {

std::string NewRandomId();  // a random UUID: "1b4e28ba-2fa1-41d2-883f-0016d3cca427"

}  // namespace base
