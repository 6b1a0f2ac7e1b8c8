#pragma once
// One SQLite file.
//
//   Value clan = db.Row("SELECT name, is_public FROM clans WHERE id = ?", {id});

#include <filesystem>
#include <initializer_list>
#include <stdexcept>
#include <unordered_map>
#include <vector>

#include "platform/base/value.h"

struct sqlite3;
struct sqlite3_stmt;

namespace server {

// A statement that stands in the program as it is. Nothing that comes from outside can become part of one.
struct Sql {
  consteval Sql(const char* statement) : text(statement) {}
  const char* text;
};

struct DatabaseError : std::runtime_error {
  DatabaseError(const std::string& text, bool isDamage) : std::runtime_error(text), damaged(isDamage) {}
  bool damaged;  // the file is no database, or no whole one
};

// Every failure is a DatabaseError.
class Database {
 public:
  // Lists and maps are bound as JSON text, truth values as 0 and 1.
  using Parameters = std::initializer_list<base::Value>;

  explicit Database(const std::filesystem::path& file);
  ~Database();
  Database(const Database&) = delete;

  void RunScript(Sql statements);
  void SetVersion(std::int64_t version);                     // its "user_version"
  std::int64_t Run(Sql sql, Parameters parameters = {});     // the number of rows changed
  std::int64_t Insert(Sql sql, Parameters parameters = {});  // the id of the new row

  // A row is a map by column name.
  std::vector<base::Value> Rows(Sql sql, Parameters parameters = {});
  base::Value Row(Sql sql, Parameters parameters = {});   // the first; none without one
  base::Value Cell(Sql sql, Parameters parameters = {});  // its first column
  bool Has(Sql sql, Parameters parameters = {});

  // What is not committed when it ends has never happened.
  class Transaction {
   public:
    explicit Transaction(Database& database);
    ~Transaction();
    Transaction(const Transaction&) = delete;
    void Commit();

   private:
    Database& m_database;
  };

 private:
  void Check(int result) const;

  sqlite3* m_connection = nullptr;
  std::unordered_map<const char*, sqlite3_stmt*> m_statements;
};

}  // namespace server
