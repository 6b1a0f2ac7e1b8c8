#pragma once
// One try of a named request. The backend runs two sets of names: cloud scripts and cloud functions.

#include <random>

#include "platform/base/task.h"
#include "sdk/backend/request_types.h"

namespace services {
struct Execution;
struct Segment;
struct ServiceError;
template <class T>
class Outcome;
}  // namespace services

namespace Kalvon::SDK {

using base::Task;

class Core;

class BackendTransport : public base::Lifetime {
 public:
  virtual ~BackendTransport() { EndLifetime(); }

  Task<CloudScriptResult> ExecuteRequest(CloudScriptRequest request);

 protected:
  using CallOutcome = services::Outcome<services::Execution>;
  enum class Moment { Offline, Sending, Renewed, ProfileMissing, Refused, Failed };

  explicit BackendTransport(Core& core);

  virtual Task<CallOutcome> Call(const CloudScriptRequest& request) = 0;
  virtual std::string LogText(Moment moment, const CloudScriptRequest& request) const = 0;  // empty: no entry

  Core& m_core;

 private:
  CloudScriptResult AnswerOffline(const CloudScriptRequest& request) const;
  Task<CallOutcome> CallOrFail(CloudScriptRequest request);
  Task<CloudScriptResult> TakeAnswer(CloudScriptRequest request, std::string returnText);

  std::minstd_rand m_randomizer;
};

class BackendPlayFabClient final : public BackendTransport {
 public:
  explicit BackendPlayFabClient(Core& core) : BackendTransport(core) {}

  Task<std::optional<std::vector<services::Segment>>> GetSegmentsAsync();  // none after an error, which is logged

  // When the error says that the session has ended: signs in again and answers true, however that went.
  static Task<bool> CheckAuth(services::ServiceError error, std::string source = {});

 private:
  Task<CallOutcome> Call(const CloudScriptRequest& request) override;
  std::string LogText(Moment moment, const CloudScriptRequest& request) const override;
};

class BackendPlayFabFunction final : public BackendTransport {
 public:
  explicit BackendPlayFabFunction(Core& core) : BackendTransport(core) {}

 private:
  Task<CallOutcome> Call(const CloudScriptRequest& request) override;
  std::string LogText(Moment moment, const CloudScriptRequest& request) const override;
};

}  // namespace Kalvon::SDK
