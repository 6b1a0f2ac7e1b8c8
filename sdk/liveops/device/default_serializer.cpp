/*
 * Turns the list of scheduled notifications into bytes and back. Serialize collects the whole file
 * in a RecordWriter and writes it in one go; Deserialize loads the whole file and lets a
 * RecordReader consume it from the front. The format has no field names, so both must go through
 * the fields in the same order. What goes wrong surfaces as std::runtime_error.
 */
#include "sdk/liveops/device/default_serializer.h"

#include <stdexcept>
#include <utility>

#include "platform/base/date_time.h"
#include "platform/base/file.h"

namespace Kalvon::SDK {
namespace {

constexpr std::uint8_t FileVersion = 0;
constexpr std::int64_t TicksPerMs = 10'000;

class RecordWriter {
 public:
  const std::string& Bytes() const { return m_bytes; }

  template <class T>
  void Number(T number) {
    // Shifting puts the lowest byte first whatever the byte order of the machine: the 32-bit
    // number 258 becomes 02 01 00 00.
    for (std::size_t i = 0; i < sizeof(T); ++i) {
      m_bytes += static_cast<char>(static_cast<std::uint64_t>(number) >> 8 * i);
    }
  }

  void Optional(std::optional<std::int32_t> number) {
    Number<std::uint8_t>(number.has_value());
    if (number) Number(*number);
  }

  void Text(const std::string& text) {
    std::size_t length = text.size();
    // A set top bit says that another group follows. Length 300 becomes AC 02: its low 7 bits, 44,
    // with the top bit set, then 300 >> 7 = 2.
    for (; length >= 0x80; length >>= 7) m_bytes += static_cast<char>(length | 0x80);
    m_bytes += static_cast<char>(length);
    m_bytes += text;
  }

  void Time(std::int64_t time) {
    const base::DateTime local = base::ToLocalTime(base::DateTime::Clamped(time));
    Number((local.milliseconds - base::DateTime::Earliest) * TicksPerMs);
  }

 private:
  std::string m_bytes;
};

class RecordReader {
 public:
  // The reader holds only a view, so the string behind it must outlive it.
  explicit RecordReader(std::string_view bytes) : m_bytes(bytes) {}

  template <class T>
  T Number() {
    std::uint64_t number = 0;
    int shift = 0;
    for (unsigned char byte : Take(sizeof(T))) number |= std::uint64_t{byte} << std::exchange(shift, shift + 8);
    return static_cast<T>(number);
  }

  std::optional<std::int32_t> Optional() {
    return Number<std::uint8_t>() != 0 ? std::optional(Number<std::int32_t>()) : std::nullopt;
  }

  std::string Text() {
    std::uint64_t length = 0;
    // At most five groups, with shifts 0 to 28. AC 02 gives 44 + (2 << 7) = 300.
    for (int shift = 0; shift < 32; shift += 7) {
      const std::uint64_t byte = Number<std::uint8_t>();
      length |= (byte & 0x7f) << shift;
      if (byte < 0x80) return std::string(Take(length));
    }
    throw std::runtime_error("The length of a text has no end");
  }

  std::int64_t Time() {
    const std::int64_t local = Number<std::int64_t>() / TicksPerMs + base::DateTime::Earliest;
    return base::ToUnixTimestampMiliSeconds({local, false});
  }

 private:
  std::string_view Take(std::size_t count) {
    // Checked before anything is consumed, so a damaged length or a cut-off file ends in an
    // exception and not in a read past the end.
    if (count > m_bytes.size()) throw std::runtime_error("The file ends too early");
    const std::string_view taken = m_bytes.substr(0, count);
    m_bytes.remove_prefix(count);
    return taken;
  }

  std::string_view m_bytes;
};

}  // namespace

void DefaultSerializer::Serialize(const std::vector<GameNotification>& notifications) {
  auto hasTime = [](const GameNotification& notification) { return notification.deliveryTime.has_value(); };
  RecordWriter file;
  file.Number(FileVersion);
  // Must count by the same test that the loop skips by, or the reader would expect a different
  // number of records.
  file.Number(static_cast<std::int32_t>(std::ranges::count_if(notifications, hasTime)));
  for (const GameNotification& notification : notifications) {
    if (!hasTime(notification)) continue;
    file.Optional(notification.id);
    file.Text(notification.title);
    file.Text(notification.body);
    file.Text(notification.subtitle);
    file.Text(notification.group);
    file.Optional(notification.badgeNumber);
    file.Time(*notification.deliveryTime);
  }
  if (!base::WriteFile(m_filename, file.Bytes())) throw std::runtime_error("Cannot write " + m_filename.string());
}

std::vector<GameNotification> DefaultSerializer::Deserialize(IGameNotificationsPlatform& platform) {
  // No file simply means nothing saved; one that exists but can't be read is an error.
  if (!std::filesystem::exists(m_filename)) return {};
  const std::optional<std::string> bytes = base::ReadFile(m_filename);
  if (!bytes) throw std::runtime_error("Cannot read " + m_filename.string());

  RecordReader file(*bytes);
  file.Number<std::uint8_t>();  // any version is read like this one
  const auto count = file.Number<std::int32_t>();
  if (count < 0) throw std::runtime_error("The number of notifications is negative");

  std::vector<GameNotification> notifications;
  for (std::int32_t i = 0; i < count; ++i) {
    // The platform supplies the fields that the file lacks. Space grows record by record, so an
    // absurd count fails in Take and reserves nothing up front.
    GameNotification& notification = notifications.emplace_back(platform.CreateNotification(true));
    notification.id = file.Optional();
    notification.title = file.Text();
    notification.body = file.Text();
    notification.subtitle = file.Text();
    notification.group = file.Text();
    notification.badgeNumber = file.Optional();
    notification.deliveryTime = file.Time();
  }
  return notifications;
}

}  // namespace Kalvon::SDK
