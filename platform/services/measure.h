#pragma once
// Measuring: what the game reports about its use. Nothing leaves the machine; every call is a line of a file in the
// folder logs/ of the profile. Any thread may call.

#include <optional>

#include "platform/services/common.h"

namespace services {

class Services;

struct AnalyticsSettings {
  std::string appToken;
  std::string hashKey;
  std::string serverAddress;
  std::string environment;
  bool identityConsent = false;
  bool infoLogs = false;
};

// Does nothing until Start. After it, header values stay until they are set again.
class IAnalyticsClient {
 public:
  virtual ~IAnalyticsClient() = default;

  virtual void Start(AnalyticsSettings settings) = 0;
  virtual bool Exists() const = 0;

  virtual void SetGameVersion(std::string version) = 0;
  virtual void SetPlayerId(std::string id) = 0;
  virtual void SetServerSessionId(std::string id) = 0;  // a secret: it reaches no file
  virtual void SetPlayerLevel(std::int32_t level) = 0;
  virtual void SetPlayerExperience(std::int64_t experience) = 0;
  virtual void SetHeaderParameter(std::string name, Value value) = 0;

  virtual void RecordEvent(std::string name, Value parameters) = 0;
  virtual void RecordScreenView(std::string screen) = 0;
  virtual void RecordError(std::string code, std::string message) = 0;
  virtual void StartCheckpoint(std::string name, bool pauseInBackground) = 0;
  virtual void EndCheckpoint(std::string name) = 0;
  virtual void Launch(Value parameters) = 0;
};

enum class AttributionEnvironment { Sandbox, Production };

struct AttributionSettings {
  std::string appToken;
  AttributionEnvironment environment = AttributionEnvironment::Sandbox;
  bool suppressLogs = false;
  bool errorsOnly = false;
  bool sendInBackground = false;
  bool bufferEvents = false;
  bool launchDeferredLink = false;
};

struct Attribution {
  std::string deviceId;
  std::string campaign;
};

class IAttributionClient {
 public:
  virtual ~IAttributionClient() = default;

  virtual void Start(AttributionSettings settings) = 0;
  virtual void Track(std::string eventToken) = 0;
  virtual std::optional<Attribution> Current() const = 0;  // known a second after Start
};

struct AdvertisingId {
  std::string id;
  bool trackingAllowed = false;
  std::string error;
};

Task<AdvertisingId> RequestAdvertisingId(Services& services);  // this machine has none

}  // namespace services
