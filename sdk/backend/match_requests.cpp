// Reports of matches, past matches and their recordings.

#include "platform/base/encoding.h"
#include "platform/base/text.h"
#include "sdk/backend/catalogue.h"
#include "sdk/core/core.h"
#include "sdk/match/match_stats.h"
#include "sdk/user/user.h"

namespace Kalvon::SDK {
namespace {

// Both reports carry the whole of the stats as their parameter; MatchEnd sets its own
// resultToObject on the request it gets from here.
CloudScriptRequest MatchReport(std::string name, const MatchStats& stats, const Transaction& transaction) {
  return {.transaction = transaction,
          .functionName = std::move(name),
          .functionparameter = stats.ToJson(),
          .updatePlayerProfile = false};
}

// MatchStart is a plain function, so this coroutine does the waiting and wraps the bool in the
// struct. It takes the task by value, which keeps the task in its own frame until the answer is
// there.
Task<MatchStartStatResult> AwaitMatchStart(Task<bool> report) { co_return MatchStartStatResult{co_await report}; }

// Also a refusal may bring rewards and a rating.
MatchEndStatResult ReadMatchEnd(const Value& envelope, std::int32_t currentRating) {
  // The result starts with the rating the caller passed in, so an answer without a payload or a
  // status map leaves it unchanged: with 1200 passed in, the result says 1200 and not 0.
  MatchEndStatResult result{.skillRating = currentRating};
  Value payload = ReadMap(envelope, "payload", EOnNotFound::LogError);
  if (payload.IsNone()) return result;
  // Rewards and status are looked up separately, so a missing or malformed one does not cost the
  // player the other.
  Value rewards = ReadList(payload, "rewards", EOnNotFound::LogError);
  Value status = ReadMap(payload, "status", EOnNotFound::LogError);
  if (status.IsMap()) Read(status, "skillRating", result.skillRating, EOnNotFound::LogError);
  if (rewards.IsList()) result.rewards = ItemCollection(rewards);
  return result;
}

Task<MatchEndStatResult> AwaitMatchEnd(Task<RequestResult<MatchEndStatResult>> report) {
  RequestResult<MatchEndStatResult> result = co_await report;
  // Without data there is nothing to hand back, so the awaiting caller gets an exception with the
  // message. A refusal that did bring data goes on as an ordinary result.
  if (!result.data) throw std::runtime_error("MatchEnd has no answer: " + result.message);
  // ReadMatchEnd sees the envelope but not the outcome of the call, so success is filled in here.
  // A refused report with rewards comes back as success = false together with those rewards.
  result.data->success = result.success;
  co_return std::move(*result.data);
}

// Nobody awaits the upload, so the log line here is the one trace of a failed answer.
Task<> AwaitUpload(Task<CloudScriptResult> upload) {
  CloudScriptResult result = co_await upload;
  if (!result.Succeeded()) Logger::LogError("Failed UploadMatchReplay : {}", result.message);
}

}  // namespace

Task<MatchStartStatResult> BackendClient::MatchStart(const MatchStats& stats, Transaction transaction) {
  if (OfflineMode()) {
    Logger::Log("[OFFLINE MODE] Skip MatchStartStat");
    return Ready<MatchStartStatResult>({.success = true});
  }
  return AwaitMatchStart(HasSucceeded(ExecuteFunction(MatchReport("MatchStart", stats, transaction))));
}

Task<MatchEndStatResult> BackendClient::MatchEnd(const MatchStats& stats, Transaction transaction) {
  if (OfflineMode()) {
    Logger::Log("[OFFLINE MODE] Skip MatchEndStat");
    return Ready<MatchEndStatResult>({.success = true, .skillRating = m_core.User()->SkillRating()});
  }
  CloudScriptRequest request = MatchReport("MatchEnd", stats, transaction);
  request.resultToObject = ProfileObtainerUseResult;
  // The rating to fall back on is read inside the lambda, when the answer is parsed and not when
  // the report is sent. The lambda holds this, so the client has to outlive the request.
  return AwaitMatchEnd(Fetch<MatchEndStatResult>(*this, CloudFunction, request, [this](const Value& envelope) {
    return ReadMatchEnd(envelope, m_core.User()->SkillRating());
  }));
}

Task<RequestResult<std::vector<MatchStats>>> BackendClient::GetMatches(std::optional<PaginateRequest> page,
                                                                       Transaction transaction) {
  return Fetch<std::vector<MatchStats>>(*this, CloudFunction,
                                        {.transaction = transaction,
                                         .functionName = "GetMatches",
                                         .functionparameter = page ? page->ToDictionary() : Value(),
                                         .updatePlayerProfile = false,
                                         .resultToObject = ListInPayload("docs")},
                                        MakeEach<MatchStats>);
}

Task<bool> BackendClient::FinishLastMatchInfo(Transaction transaction) {
  return HasSucceeded(ExecuteCloudScript({.transaction = transaction, .functionName = "FinishLastMatchInfo"}));
}

// The recording is encoded before the call returns, so the caller may free its buffer right after
// it. Base64 makes it a third larger: 300 bytes become 400 characters.
void BackendClient::UploadMatchReplay(std::string_view recording, std::string matchId, Transaction transaction) {
  base::Detach(AwaitUpload(
      ExecuteFunction({.transaction = transaction,
                       .functionName = "SaveReplay",
                       .functionparameter = Value::Map({{"matchId", matchId}, {"file", base::ToBase64(recording)}}),
                       .updatePlayerProfile = false})));
}

// Works in two steps: the backend gives the address of the recording, then a second request
// fetches it from there.
Task<RequestResult<std::string>> BackendClient::DownloadMatchReplay(std::string matchId, Transaction transaction) {
  CloudScriptRequest request{.transaction = transaction,
                             .functionName = "GetReplay",
                             .functionparameter = Value::Map({{"matchId", matchId}}),
                             .updatePlayerProfile = false,
                             .resultToObject = TextInPayload("url")};
  CloudScriptResult found = co_await ExecuteFunction(request);
  std::string url = base::TextOf(found.payload);
  // The success flag is that of the lookup, so an answer that succeeded with a blank address comes
  // back as a success although nothing was downloaded.
  if (!found.Succeeded() || base::IsBlank(url)) co_return RequestResult<std::string>{found.Succeeded(), found.message};

  RequestResult<std::string> download = co_await DownloadMatchReplay(matchId, url);
  // The download's own message goes first; when it is blank, the message of the lookup takes its
  // place.
  download.response = base::IsBlank(download.message) ? found.message : std::string(base::Trim(download.message));
  co_return download;
}

}  // namespace Kalvon::SDK
