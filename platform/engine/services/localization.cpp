/*
 * Chooses the player's language, looks terms up in a stack of sources and fills parameters into
 * the texts. The module opens on the first Get: it lists the enabled languages, picks one and
 * reads the English folder and that of the choice. Find gives a plain text or all plural forms
 * packed into one string, from which Fill takes one before it replaces the parameters. SetCode
 * repeats the choice later and spreads the news to labels and listeners.
 */
#include "platform/engine/services/localization.h"

#include <unicode/coll.h>
#include <unicode/plurrule.h>

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <set>

#include "platform/engine/content/content_system.h"
#include "platform/engine/core/module.h"
#include "platform/engine/services/current_locale.h"
#include "platform/engine/ui/widgets.h"

namespace engine {
namespace {

// A text with plural forms holds them all, each behind its name, until Fill takes one.
constexpr char kForm = '\x1e', kText = '\x1f';
// Find packs the forms in this order, and TakeForm falls back to the last one it meets, so "other"
// has to stay at the end.
constexpr std::array<std::string_view, 4> kForms{"one", "few", "many", "other"};

// "de-DE" and "de_DE" both give "de"; a code without a region stays whole.
std::string_view WithoutRegion(std::string_view code) { return code.substr(0, code.find_first_of("-_")); }

class Languages : public Module {
 public:
  struct Language {
    std::string code, name;
  };

  explicit Languages(const Options& options) : m_wanted(options.language) { s_languages = this; }
  ~Languages() override { s_languages = nullptr; }
  void Run(FrameStep) override {}

  static Languages& Get() {
    if (!s_languages) throw std::logic_error("Languages need a running engine");
    // Opening here means that callers find current set and at least one language enabled.
    s_languages->Open();
    return *s_languages;
  }

  // Exactly that one, or the one that differs by the region only.
  const Language* FindEnabled(std::string_view code) const {
    auto exact = std::ranges::find(enabled, code, &Language::code);
    if (exact != enabled.end()) return &*exact;
    auto alike = std::ranges::find_if(
        enabled, [&](const Language& each) { return WithoutRegion(each.code) == WithoutRegion(code); });
    // With only en-US enabled, "en-GB" finds en-US. An empty code never matches this way, so Open
    // passes over a wish that was not given.
    return alike == enabled.end() || code.empty() ? nullptr : &*alike;
  }

  const std::string* Find(std::string_view term, std::string_view code) {
    for (auto source = m_sources.rbegin(); source != m_sources.rend(); ++source) {
      // Regions do not count here: a source for "en" also serves "en-US", and the other way round.
      if (WithoutRegion((*source)->code) != WithoutRegion(code)) continue;
      auto found = (*source)->terms.find(term);
      if (found != (*source)->terms.end()) return &found->second;
    }
    return nullptr;
  }

  void SetCurrent(const Language& language) {
    current = &language;
    locale = icu::Locale(language.code.c_str());
    UErrorCode status = U_ZERO_ERROR;
    collator.reset(icu::Collator::createInstance(locale, status));
    if (collator) collator->setStrength(icu::Collator::PRIMARY);  // neither case nor accents
    ReadFolder("en");
    ReadFolder(language.code);
  }

  void Add(Asset<LanguageSource> source) {
    // Adding an equal source again moves it to the end, where it wins over the others.
    std::erase(m_sources, source);
    m_sources.push_back(std::move(source));
  }

  // Filled by Open before current is set, and not changed after that: current points into it, and
  // growth could move the entries.
  std::vector<Language> enabled;
  const Language* current = nullptr;
  icu::Locale locale;
  std::unique_ptr<icu::Collator> collator;

 private:
  void ReadFolder(const std::string& code) {
    // A folder is read once, however often the player switches back to its language.
    if (!m_read.insert(code).second) return;
    AssetStore& store = ContentSystem::Get().Store();
    for (const auto& file : store.Table().Files()) {
      if (!file->address.starts_with("languages/" + code + "/")) continue;
      // Put in front, so that these files stay beneath the sources from AddSource even when the
      // folder is read after those were added. Of two files in a folder with the same term, the
      // one read first wins.
      if (auto source = store.Load<LanguageSource>(file->address)) m_sources.insert(m_sources.begin(), source);
    }
  }

  // Once content can be read.
  void Open() {
    if (current) return;
    for (const auto& language : ContentSystem::Get().Store().Table().languages) {
      enabled.push_back({language.code, language.name});
    }
    if (enabled.empty()) enabled.push_back({"en", "English"});
    const Language* first = &enabled.front();
    // The wish from the options comes first, then the device's language, then English. When none
    // is enabled, the first language of the table remains.
    for (const std::string& code : {m_wanted, Localization::DeviceCode(), std::string("en")}) {
      if (const Language* found = FindEnabled(code)) {
        first = found;
        break;
      }
    }
    SetCurrent(*first);
  }

  static inline Languages* s_languages = nullptr;
  std::string m_wanted;
  std::vector<Asset<LanguageSource>> m_sources;  // later ones win
  std::set<std::string> m_read;                  // codes whose folders are among them
};

const bool s_localizationAdded = AddModule(
    100, [](const Options& options) -> std::unique_ptr<Module> { return std::make_unique<Languages>(options); });

icu::StringPiece Piece(std::string_view text) { return {text.data(), static_cast<std::int32_t>(text.size())}; }

std::string PluralForm(const std::string& count) {
  double number = 0;
  auto [end, error] = std::from_chars(count.data(), count.data() + count.size(), number);
  UErrorCode status = U_ZERO_ERROR;
  std::unique_ptr<icu::PluralRules> rules(icu::PluralRules::forLocale(CurrentLocale(), status));
  // The whole string has to be a number: "1,000" stops at the comma and gets "other", as does an
  // empty count.
  if (error != std::errc{} || end != count.data() + count.size() || U_FAILURE(status)) return "other";
  std::string form;
  rules->select(number).toUTF8String(form);
  return form;
}

// Takes the packed text apart at its marks. A form that is not there, such as "two", ends in the
// fallback.
std::string TakeForm(const std::string& text, const std::string& wanted) {
  std::string other;
  for (std::string_view form : base::Split(text, kForm)) {
    std::size_t begin = form.find(kText);
    if (begin == form.npos) continue;
    if (form.substr(0, begin) == wanted) return std::string(form.substr(begin + 1));
    other = form.substr(begin + 1);  // the last form is "other"
  }
  return other;
}

std::string TakeAnyForm(const std::string& text) {
  return text.find(kForm) == text.npos ? text : TakeForm(text, "other");
}

}  // namespace

std::string Localization::Code() { return Languages::Get().current->code; }
std::string Localization::Language() { return Languages::Get().current->name; }

bool Localization::SetCode(std::string_view code) {
  Languages& languages = Languages::Get();
  const auto* language = languages.FindEnabled(code);
  // Both pointers lead into enabled, so comparing them is enough. "en-GB" changes nothing while
  // en-US is current and stands in for it.
  if (!language || language == languages.current) return false;
  languages.SetCurrent(*language);
  // Labels are renewed before the event, so that listeners already find them in the new language.
  RenewLabels();
  Changed().Raise();
  return true;
}

std::vector<std::string> Localization::Codes(bool withRegions) {
  std::vector<std::string> codes;
  for (const auto& language : Languages::Get().enabled) {
    // Without regions a code can appear twice, as "en" for en-US and en-GB; the places still match
    // those of Names.
    codes.emplace_back(withRegions ? std::string_view(language.code) : WithoutRegion(language.code));
  }
  return codes;
}

std::vector<std::string> Localization::Names() {
  std::vector<std::string> names;
  for (const auto& language : Languages::Get().enabled) names.push_back(language.name);
  return names;
}

// "de_DE.UTF-8" is de-DE.
std::string Localization::DeviceCode() {
  // The order in which POSIX lets these variables override each other; an empty one counts as not
  // set.
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(variable);
    if (!value || !*value) continue;
    // Cuts off the character set and the variant: "sr_RS@latin" becomes sr-RS, and "C.UTF-8"
    // becomes C, which means English below.
    std::string code(std::string_view(value).substr(0, std::string_view(value).find_first_of(".@")));
    std::ranges::replace(code, '_', '-');
    return code == "C" || code == "POSIX" ? "en" : code;
  }
  return "en";
}

std::optional<std::string> Localization::Find(std::string_view term) {
  Languages& languages = Languages::Get();
  // The current language is tried with its plain term and then its plural forms before English
  // gets a turn.
  for (std::string_view code : {std::string_view(languages.current->code), std::string_view("en")}) {
    if (const std::string* text = languages.Find(term, code)) return *text;
    std::string forms;
    for (std::string_view form : kForms) {
      const std::string* text = languages.Find(std::string(term) + "#" + std::string(form), code);
      if (text) forms += kForm + std::string(form) + kText + *text;
    }
    if (!forms.empty()) return forms;
  }
  return std::nullopt;
}

std::string Localization::Show(const std::string& term) {
  std::optional<std::string> text = Find(term);
  if (!text) WarnOfMissing("term", term);
  // Without parameters Fill takes the "other" form and leaves each {[NAME]} standing.
  return text ? Fill(std::move(*text), {}) : term;
}

std::string Localization::Fill(std::string text, const std::map<std::string, std::string>& parameters) {
  if (text.find(kForm) != text.npos) {
    auto count = parameters.find("PLURAL");
    text = TakeForm(text, count == parameters.end() ? "other" : PluralForm(count->second));
  }
  std::string filled;
  std::size_t done = 0;
  // All of the text before done is already in filled. In "Hi {[NAME]}!" the marks stand at 3 and
  // 9: "Hi " and the value are appended, and both positions move to 11, so that "!" follows at the
  // end. An inserted value is not searched again.
  for (std::size_t open = 0; (open = text.find("{[", open)) != text.npos;) {
    std::size_t close = text.find("]}", open);
    if (close == text.npos) break;
    auto parameter = parameters.find(text.substr(open + 2, close - open - 2));
    if (parameter == parameters.end()) {
      // done stays behind, so the unknown mark is copied along with the text after it.
      open += 2;
      continue;
    }
    filled.append(text, done, open - done);
    const std::optional<std::string> translated = Find(parameter->second);
    // A translated value may hold packed forms itself; their marks must not reach the screen.
    filled += translated ? TakeAnyForm(*translated) : parameter->second;
    done = open = close + 2;
  }
  return filled.append(text, done);
}

void Localization::AddSource(Asset<LanguageSource> source) {
  if (source) Languages::Get().Add(std::move(source));
}

void Localization::RenewLabels() {
  for (Text* text : FindAll<Text>(true)) text->RenewTerm();
}

Event<>& Localization::Changed() {
  static Event<> event;
  return event;
}

int Localization::Compare(std::string_view a, std::string_view b) {
  const auto& collator = Languages::Get().collator;
  UErrorCode status = U_ZERO_ERROR;
  // Without a collator for the language, the order of the bytes has to do.
  return collator ? collator->compareUTF8(Piece(a), Piece(b), status) : a.compare(b);
}

std::string Localization::LowerCase(std::string_view text) {
  std::string lower;
  // The language matters: in Turkish "I" becomes a dotless "ı".
  icu::UnicodeString::fromUTF8(Piece(text)).toLower(CurrentLocale()).toUTF8String(lower);
  return lower;
}

const icu::Locale& CurrentLocale() { return Languages::Get().locale; }

const bool LanguageSource::s_known = AddType<LanguageSource>("LanguageSource");

}  // namespace engine
