#pragma once
// Work that uses all cores although it needs the whole process for itself.

#include <functional>
#include <string>
#include <vector>

namespace base {

// Copies this process once per core and calls `work` in each copy with the copy's number and their count. Gives what
// they return, in this order. A copy that fails ends the program's wait with an exception.
// No threads may run meanwhile.
std::vector<std::string> RunOnAllCores(const std::function<std::string(int number, int count)>& work);

}  // namespace base
