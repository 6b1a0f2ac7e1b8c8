#include "client/ui/popups/failures.h"

#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/services/localization.h"

namespace Kalvon::ZarnVorda {

std::string DefaultErrorText() { return ZarnLoc::GetError(ZarnLoc::kErrorsDefaultError_Msg); }

void TellDefaultError() { TellPlayer(DefaultErrorText()); }

std::string TextOfFailure(std::string_view sentence) {
  if (sentence.empty()) return DefaultErrorText();
  return engine::Localization::Find(sentence).value_or(std::string(sentence));
}

}  // namespace Kalvon::ZarnVorda
