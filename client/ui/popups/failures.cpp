#include "client/ui/popups/failures.h"

#include "client/ui/popups/response_popup.h"
#include "client/ui/text/zarn_loc.h"
#include "platform/engine/services/localization.h"

namespace Kalvon::ZarnVorda {
namespace {

// Found in what the server and the SDK write for developers: names of fields, ids and codes.
constexpr std::string_view kForDevelopers[] = {"httpStatus:",      "NoPlayFab error", "received no ack",
                                               "Invalid argument", "Unable to ",      "Internal error"};

}  // namespace

std::string DefaultErrorText() { return ZarnLoc::GetError(ZarnLoc::kErrorsDefaultError_Msg); }

void TellDefaultError() { TellPlayer(DefaultErrorText()); }

std::string TextOfFailure(std::string_view sentence) {
  auto isFound = [sentence](std::string_view part) { return sentence.find(part) != sentence.npos; };
  if (sentence.empty() || std::ranges::any_of(kForDevelopers, isFound)) return DefaultErrorText();
  return engine::Localization::Find(sentence).value_or(std::string(sentence));
}

}  // namespace Kalvon::ZarnVorda
