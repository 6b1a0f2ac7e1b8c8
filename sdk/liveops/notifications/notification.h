#pragma once
// A badge: the small record that tells the screens that something new waits for the player.

#include <memory>
#include <string>

#include "platform/base/task.h"
#include "platform/base/value.h"

namespace Kalvon::SDK {

// Always made with std::make_shared: the tracker, its provider and the screens hold it side by side.
class Notification : public std::enable_shared_from_this<Notification> {
 public:
  Notification() = default;
  Notification(std::string id, std::string type) : m_id(std::move(id)), m_type(std::move(type)) {}
  virtual ~Notification() = default;

  const std::string& ID() const { return m_id; }  // no two registered ones share it
  const std::string& Type() const { return m_type; }
  void SetID(std::string id) { m_id = std::move(id); }
  void SetType(std::string type) { m_type = std::move(type); }

  virtual base::Task<> ClearAsync();  // through the core's tracker

  // Called at every poll that lists the notification, on a fresh object that the tracker may have refused as known.
  virtual void AfterCreated() {}

  virtual std::string ToLoggableString() const;

 private:
  std::string m_id;
  std::string m_type;
};

using INotification = Notification;
using NotificationPtr = std::shared_ptr<Notification>;

// One that the backend holds for the player. A subclass reads its payload and sets id and type.
class BackendNotification : public Notification {
 public:
  explicit BackendNotification(const base::Value& entry);  // {"_id", "type", "payload"}

  const std::string& BackendUID() const { return m_backendUID; }
  const base::Value& Payload() const { return m_payload; }  // always a map

 private:
  std::string m_backendUID;
  base::Value m_payload;
};

}  // namespace Kalvon::SDK
