/*
 * Follows donated cards between the player and Sam, another clan member whose moves are sent as
 * plain server requests. The player gives to Sam's request until a limit stops him; the other way
 * round, UserDonationsListener notices what Sam gave and the player's spare copies grow. The last
 * test needs no game and only turns answer texts into error codes.
 */
#include "clan_scene.h"
#include "sdk/social/user_donations_listener.h"
#include "support/log_lines.h"

namespace Kalvon::SDK {

struct Donations : ClanScene {
  static constexpr const char* Card = "c910009";  // a common one, with six spare copies

  // Asks in the name of Sam within the player's own clan, so the player must have joined one
  // before.
  DonationRequest SamAsksFor(std::string card) {
    return DonationRequest(
        Sam().Request("RequestClanDonation", Value::Map({{"ClanId", OwnClan().Id()}, {"Card", card}}))["payload"]);
  }
  int SpareCopies() { return game.User().CardCollection().GetCardStatus(Card)->repetitions; }
};

TEST_F(Donations, AMemberGivesUpToHisLimit) {
  using enum DonationRequestResponse::ErrorCodes;
  JoinSamsClan();
  DonationRequest request = SamAsksFor(Card);
  // Each update replaces the local request, so that CanCurrentUserDonate below judges the latest
  // amounts and not those of the first answer.
  auto listening = OwnClan().OnDonationRequestUpdated.Add(
      [&](const std::string&, const DonationRequest& updated) { request = updated; });
  auto give = [&](int amount) { return game.Await(OwnClan().DonateCard(request.donationId, amount)).errorCode; };

  EXPECT_EQ(give(3), None);
  EXPECT_TRUE(request.CanCurrentUserDonate());
  // The limit is four cards: 3 + 2 is refused whole, 3 + 1 just reaches it. Of six spare copies
  // two are left.
  EXPECT_EQ(give(2), user_donating_more_cards_than_allowed);
  game.TakeErrors();
  EXPECT_EQ(give(1), None);
  EXPECT_FALSE(request.CanCurrentUserDonate());
  EXPECT_EQ(SpareCopies(), 2);

  // Without the earlier donations the limit no longer stands in the way, which leaves the card
  // itself as the reason for a refusal.
  request.donations.clear();
  for (const char* card : {"c910015", "not owned"}) {
    request.cardName = card;
    EXPECT_FALSE(request.CanCurrentUserDonate()) << card;
  }
}

TEST_F(Donations, TheListenerBringsWhatOthersGiveToThePlayersRequest) {
  using enum RequestDonationResponse::ErrorCodes;
  FoundClanWithSam();
  EnterChat();
  EXPECT_EQ(game.Await(OwnClan().RequestCard("no card")).errorCode, invalid_card);
  DonationRequest request = game.Await(OwnClan().RequestCard(Card)).donationRequest.value();
  EXPECT_FALSE(request.CanCurrentUserDonate());
  EXPECT_EQ(game.Await(OwnClan().RequestCard(Card)).errorCode, donation_already_exists);
  game.TakeErrors();
  EXPECT_EQ(Said(heard).size(), 1u) << "only the accepted request is announced";

  UserDonationsListener& listener = *game->UserDonationsListener();
  std::vector<int> amounts;
  auto listening =
      listener.NewDonationEvent.Add([&](const DonationRequest& own) { amounts.push_back(own.donatedAmount); });
  // Sam gives only once the listener knows the request, so the gift shows as a single change to 3,
  // and 6 + 3 copies make 9.
  game.RunUntil([&] { return listener.PlayerRequest(); });
  Sam().Request("DonateCardToClan", Value::Map({{"DonationId", request.donationId}, {"Amount", 3}}));
  game.Run(11'000);
  EXPECT_THAT(amounts, ElementsAre(3));
  EXPECT_EQ(SpareCopies(), 9);

  game.JumpDays(2);
  game.RunUntil([&] { return !listener.PlayerRequest(); });
  EXPECT_THAT(listener.DonationRequests(), IsEmpty());
}

TEST_F(Donations, WhatIsGivenBeforeTheListenerFindsTheRequestArrivesToo) {
  FoundClanWithSam();
  EnterChat();
  // While this query fails the listener cannot see the request. When it first does, three cards
  // have already been given, and these must be credited too.
  AnswerInsteadOfServer("GetClanDonationRequests", R"({"code": 500, "message": "Down", "payload": {}})");
  DonationRequest request = game.Await(OwnClan().RequestCard(Card)).donationRequest.value();
  const int before = SpareCopies();
  Sam().Request("DonateCardToClan", Value::Map({{"DonationId", request.donationId}, {"Amount", 3}}));
  game.intercept = nullptr;
  game.Run(11'000);
  game.TakeErrors();
  EXPECT_EQ(SpareCopies(), before + 3);
}

TEST(DonationAnswers, ErrorTextsBecomeCodes) {
  using enum DonationRequestResponse::ErrorCodes;
  LogLines log;
  struct Case {
    std::string text;
    DonationRequestResponse::ErrorCodes code;
    bool valid;
  };
  // Some texts are found after a prefix such as "Sorry: ", some only at the start, and some must
  // match to the last character. Where two fit, as in the third case, the invalid id wins over the
  // missing amount. A blank text is unknown yet valid; an unrecognised one is unknown and not
  // valid.
  for (const Case& c : std::vector<Case>{
           {" ", unknown, true},
           {"Sorry: The donation does not exist or was completed.", donation_does_not_exists_or_completed, false},
           {"The donation id is invalid. Amount is required", invalid_donation_id, false},
           {"Amount is required", donation_amount_required, true},
           {"Trying to donate more than the user has: 0", user_without_enough_cards, true},
           {"Sorry: Trying to donate more than the user has", unknown, false},
           {"You cannot donate to yourself", user_donating_to_itself, true},
           {"You cannot donate to yourself!", unknown, false}}) {
    DonationRequestResponse answer(false, c.text);
    EXPECT_EQ(std::tie(answer.errorCode, answer.isValid), std::tie(c.code, c.valid)) << c.text;
  }
  // A success has to carry its whole payload: an empty object or the two amounts alone throw.
  EXPECT_ANY_THROW(DonationRequestResponse(true, "{}"));
  EXPECT_ANY_THROW(RequestDonationResponse(true, R"({"RequestedAmount": 1, "DonatedAmount": 0})"));
}

}  // namespace Kalvon::SDK
