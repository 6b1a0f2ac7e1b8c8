/*
 * Lets a test stock the store, start the client in it and read what the page shows. AddRows and
 * Offer edit the data files of a client that has not started yet, so they come before
 * StartInStore, which starts the game and waits until the page is ready. The static helpers then
 * read the live page through ZarnStoreUI::Instance() and need it to exist.
 */
#pragma once
// The established player, of level 4 and with 500 coins and 100 gems, in a game whose store a test may stock.

#include <gmock/gmock.h>

#include "client/screens/store/store_cell.h"
#include "client/screens/store/store_list.h"
#include "client/screens/store/store_screen.h"
#include "client/started_client.h"
#include "sdk/store/core_store.h"
#include "sdk/user/user.h"
#include "support/json_text.h"
#include "support/scripted_answers.h"

namespace Kalvon::ZarnVorda {

class StoreGame : public testing::Test {
 protected:
  StoreGame() = default;
  explicit StoreGame(std::string layout) : game({.start = false, .layout = std::move(layout)}) {}

  // Before the start.
  void AddRows(const std::string& file, const std::string& table, std::string_view rows) {
    game.EditData(file, [&](base::Value& data) {
      const base::Value added = Json(rows);
      for (const base::Value& row : added.Items()) data.Find(table)->Add(row);
    });
  }
  // A bundle for 10 gems, the only thing in the store of offers.
  void Offer(const std::string& id, std::string_view content, std::string_view customData) {
    // The bundle is described in three places that must agree on its id: the catalog's items, the
    // store's list and the rows of bundleContents.
    game.EditData("backend/catalog.json", [&](base::Value& catalog) {
      catalog.Find("items")->Add(Json(
          fmt::format(R"({{"id": "{}", "class": "bundle", "prices": {{"LG": 10}}, "customData": {{"Content": {}}}}})",
                      id, content)));
      // Set replaces the whole list, so after a second call only the later offer is on sale.
      catalog.Find("stores")->Set(
          "offerStore",
          Json(fmt::format(R"([{{"id": "{}", "prices": {{"LG": 10}}, "customData": {}}}])", id, customData)));
    });
    game.EditData("gamedata/bundles.json", [&](base::Value& data) {
      const base::Value lines = Json(content);
      for (base::Value line : lines.Items()) {
        line.Set("id", id);
        line.Set("DisplayName", id);
        line.Set("Description", id);
        data.Find("bundleContents")->Add(line);
      }
    });
  }

  void OpenStore() {
    game.Play("tap tab_button_store\n wait 0.6");
    // A failed ASSERT leaves this helper and not the test that called it.
    ASSERT_TRUE(game.WaitUntil([] { return ZarnStoreUI::Instance()->IsReady(); }));
  }
  void StartInStore() {
    game.Start();
    OpenStore();
  }

  // Gives the first cell that holds the item, or null if none does, which a test may use to show
  // that an item is missing.
  static ZarnItemShopUI* Cell(std::string_view itemId) {
    for (ZarnItemShopUI* cell : ZarnStoreUI::Instance()->GetObject().GetAllBelow<ZarnItemShopUI>()) {
      if (cell->CoreStoreItem()->ItemId() == itemId) return cell;
    }
    return nullptr;
  }
  static std::vector<std::string> Sections() {
    std::vector<std::string> ids;
    for (auto* section : ZarnStoreUI::Instance()->PopulateStoreUI()->Sections()) {
      ids.push_back(section->CoreStore()->StoreId());
    }
    return ids;
  }
  // All that is written on it, in the order of its objects.
  static std::string WordsOn(const Object& view) {
    // Empty labels add neither text nor separator: "FREE!", "" and "2" give "FREE!|2".
    std::string words;
    for (const Text* label : view.GetAllBelow<Text>()) {
      if (!label->text.empty()) words += (words.empty() ? "" : "|") + label->Plain();
    }
    return words;
  }

  // Declared before requests, which is built from it.
  StartedClient game{{.start = false}};
  ScriptedAnswers requests{game};
};

}  // namespace Kalvon::ZarnVorda
