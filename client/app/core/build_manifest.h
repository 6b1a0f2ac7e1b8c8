#pragma once
// What a build service has put into the build. A build made at a desk has none.

#include <string>

#include "platform/base/value.h"

namespace Kalvon::ZarnVorda {

base::Value LoadCloudBuildManifest();
std::string GetCloudBuildChangelist();  // the revision of the sources
std::string GetCloudBuildVersion();

}  // namespace Kalvon::ZarnVorda
