#include "client/ui/popups/failures.h"

#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/services/localization.h"

namespace Kalvon::ZarnVorda {

std::string DefaultErrorText() { return ZarnLoc::GetError(ZarnLoc::kErrorsDefaultError_Msg); }

void TellDefaultError() { TellPlayer(DefaultErrorText()); }

std::string TextOfFailure(std::string_view sentence) {
  const bool isReadable = !sentence.empty() && engine::Localization::Code().starts_with("en");
  return isReadable ? std::string(sentence) : engine::Localization::Find(sentence).value_or(DefaultErrorText());
}

}  // namespace Kalvon::ZarnVorda
