#pragma once
// A match kept as data: a replay from its start, or a snapshot of one moment. Here stands who played what under which
// versions, and the form in which recordings are stored and sent; what the simulation adds is up to its host.

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {

// Of the running program. A recording of other versions would play another match.
struct RunningVersions {
  std::string gameCode, gameData;
};

bool IsSameVersion(std::string_view a, std::string_view b);  // blanks around them and ".0" at their ends don't count

struct RecordData {
  struct Member {
    std::string userId, alias;
    bool isCoreUser = false;                    // signed in on the device that made the record
    std::optional<std::string> stadiumId = {};  // none for who has none
    Value customData = {};
  };
  struct Team {
    std::vector<Member> members = {};
    Value customData = {};
  };

  virtual ~RecordData() = default;

  std::string gameDataVersion;
  std::string id;                          // of the match
  std::string eventId;                     // of its event definition
  std::vector<std::optional<Team>> teams;  // by team number; a team that cannot be read leaves its place empty
  Value customData;

  // Missing keys are warnings and leave their fields empty.
  virtual void Deserialize(const Value& json);
  virtual Value ToJson() const;
  virtual bool CheckValidVersion(const RunningVersions& running) const;  // false, with one error in the log

 protected:
  virtual std::string_view ClassName() const = 0;
  bool CheckCodeVersion(std::string_view what, std::string_view saved, const RunningVersions& running) const;
};

struct ReplayData : RecordData {
  std::string gameCodeVersion;

  void Deserialize(const Value& json) override;
  Value ToJson() const override;
  bool CheckValidVersion(const RunningVersions& running) const override;
};

struct SnapshotData : RecordData {
  std::string snapshotLayoutVersion;  // the layout of a frame belongs to the program
  std::optional<std::string> description;

  void Deserialize(const Value& json) override;
  Value ToJson() const override;
  bool CheckValidVersion(const RunningVersions& running) const override;
};

class MatchRecording {
 public:
  virtual ~MatchRecording() = default;

  virtual const RecordData& GetRecordData() const = 0;

  void EncodeData();  // after the data have been filled
  const std::string& GetEncodedData() const { return m_encoded; }

  // False, with an exception in the log, for whatever is no such recording.
  bool LoadFromEncodedData(std::string encoded);
  bool LoadFromFile(const std::filesystem::path& path);

  // The encoded form at the path, and readable JSON beside it. False, with an exception in the log, when one fails.
  bool SaveToFile(const std::filesystem::path& path) const;

 protected:
  virtual RecordData& CreateRecordData() = 0;  // new and empty, in place of what the recording had
  virtual bool UseCompressedData() const = 0;
  virtual std::string_view ClassName() const = 0;  // for the log

 private:
  std::string m_encoded;
  std::string m_json;
};

class MatchReplay : public MatchRecording {
 protected:
  bool UseCompressedData() const override { return true; }
};

class MatchSnapshot : public MatchRecording {
 protected:
  bool UseCompressedData() const override { return false; }
};

}  // namespace Kalvon::SDK
