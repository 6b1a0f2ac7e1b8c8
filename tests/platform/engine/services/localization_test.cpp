// Texts of the player's language, plural forms, numbers and times.

#include "platform/engine/services/localization.h"

#include "platform/engine/content/content_folder.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

// Runs Localization against a small content folder that the fixture writes and then opens with
// Start(). The current language is state of Localization itself: the tests begin in English,
// switch with SetCode, and expect lookups, labels, plural forms, numbers and dates to follow. Two
// tests write a further file first and read the faults that Content::Check() reports. Others add a
// source from code or call the comparing and formatting functions directly.
class Texts : public ContentFolder {
 protected:
  Texts() {
    // Set before Start(), because the tests count on English until they call SetCode, whatever
    // language the machine has.
    setenv("LC_ALL", "C", 1);
    // German has a name here but no file of terms; the tests use it only for its code and its
    // number and date forms.
    WriteCatalogue(R"(<catalog>
        <language code="en" name="English"/> <language code="ru" name="Русский"/> <language code="de-DE" name="Deutsch"/>
      </catalog>)");
    Write("languages/en/common.xml", R"(<LanguageSource code="en" language="English">
        <term key="Common/ok">OK</term> <term key="Level">Level</term>
        <term key="Cards/left#one">{[PLURAL]} card &amp; {[WHO]}</term> <term key="Cards/left#other">{[PLURAL]} cards</term>
      </LanguageSource>)");
    // Level is left out so that the fallback to English can be seen. The form "other" ends in a
    // full stop because it would otherwise read the same as "few".
    Write("languages/ru/common.xml", R"(<LanguageSource code="ru" language="Russian">
        <term key="Common/ok">Да</term>
        <term key="Cards/left#one">карта</term> <term key="Cards/left#few">карты</term>
        <term key="Cards/left#many">карт</term> <term key="Cards/left#other">карты.</term>
      </LanguageSource>)");
    Start();
  }
  static std::string Plural(std::map<std::string, std::string> parameters) {
    // Find is dereferenced unchecked, so the key must exist in the current language or in English.
    return Localization::Fill(*Localization::Find("Cards/left"), parameters);
  }
};

TEST_F(Texts, AreFilledWithParametersAndPluralForms) {
  // Values are put in once and not filled again: the {[A]} that comes in through B C stays as it
  // is. An unknown name and an unclosed bracket stay too.
  EXPECT_EQ(Localization::Fill("{[A]} of {[B C]} {[D]} {[", {{"A", "1"}, {"B C", "{[A]}"}}), "1 of {[A]} {[D]} {[");
  // A value that is itself the key of a term is replaced by the text of that term.
  EXPECT_EQ(Localization::Fill("{[A]}!", {{"A", "Common/ok"}}), "OK!");
  EXPECT_EQ(Plural({{"PLURAL", "1"}, {"WHO", "Ann"}}), "1 card & Ann");
  EXPECT_EQ(Plural({{"PLURAL", "5"}}), "5 cards");
  // Without a number the form "other" is taken, and its placeholder stays visible.
  EXPECT_EQ(Plural({}), "{[PLURAL]} cards");
  EXPECT_EQ(Localization::Find("Common/none"), std::nullopt);
  EXPECT_TRUE(Localization::SetCode("ru"));
  // Russian goes by the last digits: 21 counts as one, 3 as few, 11 as many, and a fraction such
  // as 1.5 as other.
  EXPECT_EQ(Plural({{"PLURAL", "21"}}), "карта");
  EXPECT_EQ(Plural({{"PLURAL", "3"}}), "карты");
  EXPECT_EQ(Plural({{"PLURAL", "11"}}), "карт");
  EXPECT_EQ(Plural({{"PLURAL", "1.5"}}), "карты.");
}

TEST_F(Texts, LabelsAreNewBeforeTheNoticeOfAChange) {
  Text& label = CreateObject("label").Add<Text>();
  label.SetTerm("Common/ok");
  EXPECT_EQ(label.text, "OK");
  std::string seen;
  // The handler reads the label at the moment of the notice, so "seen" holds the new text only if
  // labels are renewed first.
  auto subscription = Localization::Changed().Add([&] { seen += label.text; });
  // Neither call changes anything: en-GB comes down to the English already in use, and fr is not
  // in the catalogue.
  EXPECT_FALSE(Localization::SetCode("en-GB"));
  EXPECT_FALSE(Localization::SetCode("fr"));
  EXPECT_EQ(seen, "");
  EXPECT_TRUE(Localization::SetCode("ru-RU"));
  EXPECT_EQ(seen, "Да");
  EXPECT_EQ(Localization::Language(), "Русский");
  EXPECT_EQ(Localization::Codes(false), (std::vector<std::string>{"en", "ru", "de"}));
}

TEST_F(Texts, AreEnglishWhereTheLanguageHasNoneAndLeaveAloneWhatCodeWrote) {
  Text& count = CreateObject("count").Add<Text>();
  count.SetTerm("Common/ok");
  count.text = "12";
  Localization::SetCode("ru");
  EXPECT_EQ(Localization::Show("Level"), "Level");
  // The key and its English text are both "Level", so Show alone could not tell a found term from
  // a bare key.
  EXPECT_TRUE(Localization::Find("Level"));
  EXPECT_EQ(count.text, "12");
}

TEST_F(Texts, TheCheckOfContentFindsAKeyThatStandsTwice) {
  Write("languages/en/more.xml", R"(<LanguageSource code="en"> <term key="Level">Stage</term> </LanguageSource>)");
  std::vector<std::string> faults = Content::Check();
  ASSERT_EQ(faults.size(), 1u);
  EXPECT_NE(faults[0].find("the term \"Level\" stands in"), std::string::npos);
}

TEST_F(Texts, TheCheckOfContentKnowsTheTerms) {
  Write("screen.xml", R"(<object anchor="fill" term="Common/ok"><Text/>
      <object name="Part" term="Common/none"><Text/></object></object>)");
  std::vector<std::string> faults = Content::Check();
  ASSERT_EQ(faults.size(), 1u);
  // The line in the message is that of the inner object; the outer one names a term that exists.
  EXPECT_EQ(faults[0], "screen.xml:2: there is no term \"Common/none\"");
}

TEST_F(Texts, LaterSourcesWinOverTheGamesOwn) {
  auto source = std::make_shared<LanguageSource>();
  source->code = "en-US";
  source->terms = {{"Common/ok", "Fine"}};
  // Sources are laid over each other key by key: Common/ok comes from the new one, while Level,
  // which it lacks, still comes from the file.
  Localization::AddSource(source);
  EXPECT_EQ(Localization::Find("Common/ok"), "Fine");
  EXPECT_EQ(Localization::Find("Level"), "Level");
}

TEST_F(Texts, AreComparedAndWrittenAsPeopleDo) {
  // By bytes "Bold" would come first, as capitals precede small letters; without regard to case, i
  // comes before o.
  EXPECT_LT(Localization::Compare("bison", "Bold"), 0);
  EXPECT_EQ(Localization::Compare("Éclair", "eclair"), 0);
  EXPECT_EQ(Localization::LowerCase("ÄRGER"), "ärger");
}

TEST_F(Texts, FormatsNumbersAndTimes) {
  EXPECT_EQ(Format("50% {0} {x} {", {"7"}), "50% 7 {x} {");
  // A part with a letter pattern vanishes when its value is 0, along with the space inside its
  // braces, while the plain {2} still writes its 0.
  EXPECT_EQ(Format("{0:d }{1:h }{2}m", {"0", "12", "0"}), "12h 0m");
  // With two values the index 2 is out of range, and it stays as written, like -1 and 0x.
  EXPECT_EQ(Format("{1:00}:{0:0.0} {2} {-1} {0x}", {"2.25", "7"}), "07:2.3 {2} {-1} {0x}");
  struct Case {
    double value;
    std::string_view pattern, text;
  };
  // Halves are rounded away from zero, so 2.5 gives 3 and -2.5 gives -03, and a result of zero
  // loses its minus. 1.005 gives 1.00 because the nearest double lies just below it.
  for (auto [value, pattern, text] : std::initializer_list<Case>{{1234567, "n0", "1,234,567"},
                                                                 {-999.5, "n0", "-1,000"},
                                                                 {2.5, "0", "3"},
                                                                 {-2.5, "00", "-03"},
                                                                 {-0.4, "0", "0"},
                                                                 {1.005, "0.00", "1.00"},
                                                                 {1.25, "0.00", "1.25"},
                                                                 {1.5, "0.##", "1.5"},
                                                                 {2, "0.##", "2"},
                                                                 {100, "0", "100"},
                                                                 {0.1, "", "0.1"},
                                                                 {1e21, "", "1000000000000000000000"}}) {
    EXPECT_EQ(FormatNumber(value, pattern), text) << value << " " << pattern;
  }
  // Milliseconds since 1970; the expected hour 13 is the one in UTC.
  constexpr std::int64_t time = 1'696'165'509'067;  // 2023-10-01 13:05:09.067
  EXPECT_EQ(FormatTime(time, "yyyy-MM-dd HH:mm:ss.ffff"), "2023-10-01 13:05:09.0670");
  EXPECT_EQ(FormatTime(time, "date"), "10/1/2023");
  EXPECT_EQ(FormatTime(time, "time"), "1:05 PM");
  EXPECT_EQ(FormatTime(time, "longtime"), "1:05:09 PM");
  Localization::SetCode("de");
  EXPECT_EQ(FormatTime(time, "date"), "1.10.2023");
  EXPECT_EQ(FormatTime(time, "time"), "13:05");
  EXPECT_EQ(FormatNumber(1234567, "n0"), "1.234.567");
  EXPECT_EQ(FormatNumber(3.1, "0.#"), "3,1");
}

}  // namespace
}  // namespace engine
