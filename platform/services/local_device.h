#pragma once
// What stands in for a phone's services on this machine.

#include "platform/services/device.h"
#include "platform/services/service_options.h"

namespace services {

std::unique_ptr<IDeviceNotifications> MakeDeviceNotifications();
std::unique_ptr<IRewardedAds> MakeRewardedAds(Ask ask);
std::unique_ptr<ISocialSignIn> MakeSocialSignIn(Ask ask, const std::filesystem::path& profileFolder);
std::unique_ptr<ICustomerSupport> MakeCustomerSupport(Ask ask);
std::unique_ptr<IStoreReview> MakeStoreReview(Ask ask);
std::unique_ptr<IIssueTracker> MakeIssueTracker(std::filesystem::path profileFolder);

// Without a dialog the proposal is taken; a dialog that fails or is taken away counts as cancelled.
Task<std::optional<std::string>> AskPlayer(Ask ask, std::string title, std::string text, std::string proposal = "");

}  // namespace services
