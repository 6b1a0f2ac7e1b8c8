#pragma once
// What a tap on a provider's toggle does: it links the identity or unlinks it. When the identity belongs to another
// account, the player takes that account (yes), takes the identity from it (no), or leaves all as it was.

#include "client/engine.h"

namespace Kalvon::ZarnVorda {

class HighlightButtonUI;

enum class LoginRequestType { Facebook, Google, Apple };

// Shows the outcome on the toggle, and tells the login provider that holds it.
struct LoginUtil {
  static Task<> EnterFacebookLogin(Ref<HighlightButtonUI> button);
  static Task<> EnterGoogleLogin(Ref<HighlightButtonUI> button);
  static Task<> EnterAppleLogin(Ref<HighlightButtonUI> button);  // nothing on this platform
};

// The same for callers without a toggle.
struct Authenticator {
  static Task<> EnterFacebookLogin();
  static Task<> EnterGoogleLogin();
  static Task<> EnterAppleLogin();
  static void EnableConnectButtons();  // those of the settings; done when a conflict is cancelled or cannot be settled

  static inline Event<LoginRequestType> OnLinked, OnUnlinked, OnCanceled, OnConflict;
};

}  // namespace Kalvon::ZarnVorda
