#pragma once
// Whether a text has the form of an e-mail address. It takes time in proportion to the text's length, which the usual
// regular expression does not.

#include <string_view>

namespace Kalvon::ZarnVorda {

bool IsEmailAddress(std::string_view text);  // in any case, and with blanks at its ends

}  // namespace Kalvon::ZarnVorda
