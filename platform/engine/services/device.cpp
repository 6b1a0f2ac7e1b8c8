/*
 * Answers questions about the machine and the program from the running kernel, the engine's
 * options and fixed values. It keeps no state, so each call asks its source again.
 */
#include "platform/engine/services/device.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>

#include "platform/base/file.h"
#include "platform/base/folders.h"
#include "platform/base/text.h"
#include "platform/engine/core/module.h"

namespace engine {
namespace {

utsname Kernel() {
  // Zeroed first, so that the texts are empty if uname fails.
  utsname names{};
  uname(&names);
  return names;
}

}  // namespace

std::string Device::Id() { return base::DeviceId(EngineOptions().profile); }

std::string Device::Model() {
  // The name that the firmware gives the machine. Where the file is absent or blank, the kernel's
  // architecture, such as "x86_64", stands in.
  auto board = base::ReadFile("/sys/devices/virtual/dmi/id/product_name");
  return board && !base::IsBlank(*board) ? std::string(base::Trim(*board)) : Kernel().machine;
}
std::string Device::Name() { return Kernel().nodename; }
std::string Device::OperatingSystem() {
  utsname kernel = Kernel();
  return std::string(kernel.sysname) + " " + kernel.release;
}
std::string Device::InstallerName() { return {}; }
std::string Device::InstallMode() { return "DeveloperBuild"; }
std::string Device::ProductName() { return "Zarn Vorda"; }
std::string Device::PackageId() { return "com.kalvongames.zarnvorda"; }
std::string Device::CloudProjectId() { return "zarn-vorda"; }
// Every way of drawing other than a window counts as batch mode.
bool Device::BatchMode() { return EngineOptions().drawing != Drawing::Window; }

Device::Platform Device::GetPlatform() { return Platform::Other; }

// Any interface but the loopback that is up and has an address.
Device::Network Device::GetNetwork() {
  ifaddrs* first = nullptr;
  if (getifaddrs(&first) != 0) return Network::None;
  Network network = Network::None;
  for (const ifaddrs* entry = first; entry; entry = entry->ifa_next) {
    // An entry can come without an address; AF_UNSPEC then fails the test below. An interface may
    // be listed several times, once for each address, and one IPv4 or IPv6 entry is enough.
    int family = entry->ifa_addr ? entry->ifa_addr->sa_family : AF_UNSPEC;
    bool isUp = (entry->ifa_flags & IFF_RUNNING) && !(entry->ifa_flags & IFF_LOOPBACK);
    if (isUp && (family == AF_INET || family == AF_INET6)) network = Network::Local;
  }
  // The list belongs to the caller and has to be released on this path; after a failed call there
  // is none.
  freeifaddrs(first);
  return network;
}

std::filesystem::path Device::DataFolder() { return EngineOptions().data; }
std::filesystem::path Device::StreamingAssets() { return EngineOptions().data / "StreamingAssets"; }
std::filesystem::path Device::PersistentFolder() { return EngineOptions().profile; }
bool Device::NotificationsAllowed() { return true; }

}  // namespace engine
