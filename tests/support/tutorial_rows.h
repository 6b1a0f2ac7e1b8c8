/*
 * Turns each step into a map: its first item becomes the command, the others arg0, arg1 and so on.
 * ["delay", 500] gives command "delay" and arg0 500. A step needs at least its command.
 */
#pragma once
// A tutorial's steps as tests write them: [["delay", 500], ["settab", 1]].

#include <vector>

#include "platform/base/text.h"
#include "support/json_text.h"

inline std::vector<base::Value> TutorialRows(std::string_view steps, std::string_view tutorialId = "Script") {
  const base::Value script = Json(steps);
  std::vector<base::Value> rows;
  for (const base::Value& step : script.Items()) {
    base::Value row = base::Value::Map({{"tutorialId", std::string(tutorialId)}, {"command", step.Items()[0]}});
    for (std::size_t i = 1; i < step.Items().size(); ++i) row.Set(fmt::format("arg{}", i - 1), step.Items()[i]);
    rows.push_back(row);
  }
  return rows;
}
