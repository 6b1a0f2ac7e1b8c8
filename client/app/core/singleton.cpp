/*
 * Logs a warning under the object's name, then destroys the whole object that the surplus
 * component sits on.
 */
#include "client/app/core/singleton.h"

namespace Kalvon::ZarnVorda {

void MonoSingletonBase::DestroyAsSecond(std::string_view typeName) {
  Logger::LogWarning({.context = GetObject().name}, "Attempt to create a second instance of {}, destroying component.",
                     typeName);
  engine::Destroy(GetObject());
}

}  // namespace Kalvon::ZarnVorda
