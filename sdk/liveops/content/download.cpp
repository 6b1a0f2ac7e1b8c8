/*
 * Awaits a request so that callers can check one flag: a success without data becomes a failure,
 * an exception becomes its message.
 */
#include "sdk/liveops/content/download.h"

namespace Kalvon::SDK {

base::Task<RequestResult<>> Download(base::Task<RequestResult<>> request) {
  RequestResult<> result;
  try {
    result = co_await request;
    result.success = result.success && result.data;
  } catch (const std::exception& failure) {
    result.message = failure.what();  // the parser has logged it
  }
  co_return result;
}

}  // namespace Kalvon::SDK
