#pragma once
// A file of the content store that is not the JSON it should be counts as a download that has failed.

#include "platform/base/task.h"
#include "sdk/backend/request_types.h"

namespace Kalvon::SDK {

// A success always has its data.
base::Task<RequestResult<>> Download(base::Task<RequestResult<>> request);

}  // namespace Kalvon::SDK
