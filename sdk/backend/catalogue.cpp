/*
 * Picks out of an answer's envelope the one part that an operation wants. The three factories
 * return readers that hold their key by value, because they run only when the answer has come,
 * long after the operation has returned. Each reader takes the payload first and looks up its key
 * only if that is a map.
 */
#include "sdk/backend/catalogue.h"

#include "sdk/gamedata/rows.h"

namespace Kalvon::SDK {
namespace {

Value PayloadOfSuccess(ResponseCode code, const Value& envelope, EOnNotFound policy) {
  return code == ResponseCode::SUCCESS ? ReadMap(envelope, "payload", policy) : Value();
}

}  // namespace

Value PayloadAsMap(ResponseCode code, const Value& envelope) {
  return PayloadOfSuccess(code, envelope, EOnNotFound::LogError);
}

Value PayloadAsList(ResponseCode code, const Value& envelope) {
  return code == ResponseCode::SUCCESS ? ReadList(envelope, "payload", EOnNotFound::LogError) : Value();
}

EnvelopeReader MapInPayload(std::string key) {
  return [key](ResponseCode code, const Value& envelope) {
    Value payload = PayloadAsMap(code, envelope);
    return payload.IsMap() ? ReadMap(payload, key, EOnNotFound::LogError) : Value();
  };
}

// The policy holds for both lookups, so it also decides what happens when the payload itself is
// missing.
EnvelopeReader ListInPayload(std::string key, EOnNotFound policy) {
  return [key, policy](ResponseCode code, const Value& envelope) {
    Value payload = PayloadOfSuccess(code, envelope, policy);
    return payload.IsMap() ? ReadList(payload, key, policy) : Value();
  };
}

EnvelopeReader TextInPayload(std::string key) {
  return [key](ResponseCode code, const Value& envelope) {
    Value payload = PayloadAsMap(code, envelope);
    std::string text;
    // An empty text that is present is still returned as a value; only a failed lookup gives none.
    return payload.IsMap() && base::TryGetValueFromDic(payload, key, text) ? Value(std::move(text)) : Value();
  };
}

Value ListOfTexts(const std::vector<std::string>& texts) { return Value::List({texts.begin(), texts.end()}); }

Task<bool> HasSucceeded(Task<CloudScriptResult> request) {
  CloudScriptResult result = co_await request;
  co_return result.Succeeded();
}

}  // namespace Kalvon::SDK
