#pragma once
// How tables read their rows: one call a key, by the type of the member that takes the value.
//
//   Read(row, "manaCost", manaCost);                                  // must be there
//   Read(row, "asset", asset, EOnNotFound::Nothing);                  // keeps what it has when the key is missing

#include <fmt/format.h>

#include <exception>
#include <stdexcept>

#include "platform/base/json_tools.h"
#include "platform/base/listed_values_dictionary.h"
#include "platform/base/logger.h"

namespace Kalvon::SDK {

using base::EOnNotFound;
using base::ListedValuesDictionary;
using base::Logger;
using base::Value;

template <class T>
bool Read(const Value& row, std::string_view key, T& to, EOnNotFound policy = EOnNotFound::ThrowException) {
  if constexpr (std::same_as<T, bool>) {
    return base::TryGetBool(row, key, to, policy, to);
  } else if constexpr (std::same_as<T, std::int16_t>) {
    return base::TryGetShort(row, key, to, policy, to);
  } else if constexpr (std::same_as<T, std::int32_t>) {
    return base::TryGetInt(row, key, to, policy, to);
  } else if constexpr (std::same_as<T, std::int64_t>) {
    return base::TryGetLong(row, key, to, policy, to);
  } else if constexpr (std::same_as<T, float>) {
    return base::TryGetFloat(row, key, to, policy, to);
  } else if constexpr (std::is_enum_v<T>) {
    return base::TryGetEnum(row, key, to, policy, to);
  } else {
    static_assert(std::same_as<T, std::string>);
    return base::TryGetString(row, key, to, policy, to);
  }
}

std::string ReadText(const Value& row, std::string_view key, EOnNotFound policy);  // empty when it is missing

// The same for texts whose blanks at both ends do not count.
bool ReadTrimmed(const Value& row, std::string_view key, std::string& to, EOnNotFound policy);

// An object or a list inside another. None when it is missing, null, or something else.
Value ReadMap(const Value& root, std::string_view key, EOnNotFound policy = EOnNotFound::ThrowException);
Value ReadList(const Value& root, std::string_view key, EOnNotFound policy = EOnNotFound::ThrowException);

// Hands over each row. A failure is passed on with the name of the table, the row's number and its text.
template <class F>
void ForEachRow(const Value& list, std::string_view table, F read) {
  std::size_t number = 0;
  for (const Value& row : list.Items()) {
    ++number;
    try {
      read(row);
    } catch (const std::exception& failure) {
      throw std::runtime_error(
          fmt::format("{} (row {} of \"{}\": {:.200})", failure.what(), number, table, base::WriteJson(row)));
    }
  }
}

// The rows of a list as records that are made from one row each.
template <class Row>
std::vector<Row> ReadRows(const Value& list, std::string_view table) {
  std::vector<Row> rows;
  rows.reserve(list.Items().size());
  ForEachRow(list, table, [&](const Value& row) { rows.emplace_back(row); });
  return rows;
}

// The same by a key of theirs, which no two may share.
template <class Row>
ListedValuesDictionary<std::string, Row> ReadRowsByKey(const Value& list, std::string_view table,
                                                       std::string Row::*key) {
  ListedValuesDictionary<std::string, Row> rows;
  ForEachRow(list, table, [&](const Value& source) {
    Row row(source);
    rows.Add(row.*key, std::move(row));
  });
  return rows;
}

// The same, but a row that is broken or repeats a key is left out, with its failure in the log under the message.
template <class Row>
ListedValuesDictionary<std::string, Row> ReadGoodRowsByKey(const Value& list, std::string_view message,
                                                           std::string Row::*key) {
  ListedValuesDictionary<std::string, Row> rows;
  for (const Value& source : list.Items()) {
    try {
      Row row(source);
      rows.Add(row.*key, std::move(row));
    } catch (...) {
      Logger::LogException(std::current_exception(), "{}{}", message, base::WriteJson(source));
    }
  }
  return rows;
}

// Logs a failure under the message and passes it on.
template <class F>
void LogAndRethrow(std::string_view message, F load) {
  try {
    load();
  } catch (...) {
    Logger::LogException(std::current_exception(), "{}", message);
    throw;
  }
}

}  // namespace Kalvon::SDK
