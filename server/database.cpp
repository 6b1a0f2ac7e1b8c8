/*
 * Runs SQL on one SQLite connection and hands rows back as maps by column name. Rows does the work
 * for Run, Insert, Row, Cell and Has: it prepares a statement on its first use, binds the
 * parameters, steps to the end and resets the statement for the next call. Check turns a failed
 * result code into an exception, and a Transaction rolls back unless its Commit has gone through.
 */
#include "server/database.h"

#include <sqlite3.h>

#include <memory>

#include "platform/base/json.h"

namespace server {
namespace {

int BindParameter(sqlite3_stmt* statement, int place, const base::Value& value) {
  // SQLITE_TRANSIENT has SQLite copy the text at once, since the JSON made in the last line is
  // gone when this function returns.
  auto bindText = [&](std::string_view text) {
    return sqlite3_bind_text64(statement, place, text.data(), text.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
  };
  if (value.IsNone()) return sqlite3_bind_null(statement, place);
  if (auto truth = value.As<bool>()) return sqlite3_bind_int(statement, place, *truth);
  if (auto number = value.As<std::int64_t>()) return sqlite3_bind_int64(statement, place, *number);
  if (auto text = value.As<std::string_view>()) return bindText(*text);
  return bindText(base::WriteJson(value));
}

base::Value ReadColumn(sqlite3_stmt* statement, int column) {
  switch (sqlite3_column_type(statement, column)) {
    case SQLITE_NULL:
      return {};
    case SQLITE_INTEGER:
      return std::int64_t{sqlite3_column_int64(statement, column)};
    default:
      // column_text comes before column_bytes, because it may convert the value and so change its
      // length.
      auto text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
      return std::string(text, static_cast<std::size_t>(sqlite3_column_bytes(statement, column)));
  }
}

}  // namespace

Database::Database(const std::filesystem::path& file) {
  int result = sqlite3_open_v2(file.c_str(), &m_connection, SQLITE_OPEN_READWRITE | SQLITE_OPEN_NOMUTEX, nullptr);
  if (result != SQLITE_OK) {
    // A failed open can still leave a handle, and the destructor does not run when the constructor
    // throws.
    sqlite3_close(m_connection);
    throw DatabaseError(sqlite3_errstr(result), false);
  }
  sqlite3_busy_timeout(m_connection, 2000);  // a developer may be looking into the file
}

Database::~Database() {
  // sqlite3_close refuses while a statement is still open, so they go first.
  for (auto& [text, statement] : m_statements) sqlite3_finalize(statement);
  sqlite3_close(m_connection);
}

void Database::RunScript(Sql statements) {
  Check(sqlite3_exec(m_connection, statements.text, nullptr, nullptr, nullptr));
}

void Database::SetVersion(std::int64_t version) {
  std::string pragma = "PRAGMA user_version = " + std::to_string(version);  // it takes no parameter
  Check(sqlite3_exec(m_connection, pragma.c_str(), nullptr, nullptr, nullptr));
}

std::int64_t Database::Run(Sql sql, Parameters parameters) {
  Rows(sql, parameters);
  return sqlite3_changes64(m_connection);
}

std::int64_t Database::Insert(Sql sql, Parameters parameters) {
  Rows(sql, parameters);
  return sqlite3_last_insert_rowid(m_connection);
}

std::vector<base::Value> Database::Rows(Sql sql, Parameters parameters) {
  sqlite3_stmt*& statement = m_statements[sql.text];
  if (!statement) Check(sqlite3_prepare_v3(m_connection, sql.text, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr));
  // Resets on the way out, after an exception too; a statement left in the middle would keep its
  // read lock.
  std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_reset)> inUse(statement, sqlite3_reset);

  int place = 0;
  for (const base::Value& parameter : parameters) Check(BindParameter(statement, ++place, parameter));
  // One parameter too many already fails in the binding. One too few is caught here, as a reset
  // keeps old bindings and the value of an earlier call would be used.
  if (place != sqlite3_bind_parameter_count(statement)) throw DatabaseError("Parameters are missing", false);

  std::vector<base::Value> rows;
  int result = 0;
  while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
    base::Value& row = rows.emplace_back();
    for (int column = 0; column < sqlite3_column_count(statement); ++column) {
      row.Set(sqlite3_column_name(statement, column), ReadColumn(statement, column));
    }
  }
  if (result != SQLITE_DONE) Check(result);
  return rows;
}

base::Value Database::Row(Sql sql, Parameters parameters) {
  std::vector<base::Value> rows = Rows(sql, parameters);
  return rows.empty() ? base::Value() : rows.front();
}

base::Value Database::Cell(Sql sql, Parameters parameters) {
  base::Value row = Row(sql, parameters);
  return row.IsNone() ? row : row.Entries().front().second;
}

bool Database::Has(Sql sql, Parameters parameters) { return !Rows(sql, parameters).empty(); }

void Database::Check(int result) const {
  if (result == SQLITE_OK) return;
  throw DatabaseError(sqlite3_errmsg(m_connection), result == SQLITE_CORRUPT || result == SQLITE_NOTADB);
}

// Takes the write lock at the start, so that two transactions cannot both read first and then
// block each other when they write.
Database::Transaction::Transaction(Database& database) : m_database(database) { database.Run("BEGIN IMMEDIATE"); }

Database::Transaction::~Transaction() {
  // After a full disk SQLite may have rolled back by itself.
  sqlite3* connection = m_database.m_connection;
  // After a commit the connection is in autocommit again and there is nothing to roll back.
  if (!sqlite3_get_autocommit(connection)) sqlite3_exec(connection, "ROLLBACK", nullptr, nullptr, nullptr);
}

void Database::Transaction::Commit() { m_database.Run("COMMIT"); }

}  // namespace server
