#include "platform/base/json.h"

#include <array>
#include <charconv>
#include <cmath>

#include "platform/base/utf8.h"

namespace base {
namespace {

// Each level is a nested call of ReadValue, so this bounds the use of the stack too. The 64th open
// bracket is still read, the 65th fails.
constexpr int MaxDepth = 64;
constexpr std::int64_t ExactIntegers = 1LL << 53;  // up to here a double holds every whole number

bool IsBlank(char c) { return c == ' ' || c == '\n' || c == '\r' || c == '\t'; }
// Structural characters end a word as blanks do: in 12] the word is 12, and the bracket stays for
// Advance.
bool EndsWord(char c) {
  return IsBlank(c) || c == ',' || c == ':' || c == '"' || c == '{' || c == '}' || c == '[' || c == ']';
}
bool IsDigit(char c) { return c >= '0' && c <= '9'; }

// Works on the caller's characters without copying them, so they must outlive it. A string_view
// need not end in a zero; m_end is the only limit.
class Reader {
 public:
  Reader(std::string_view text, JsonRules rules)
      : m_at(text.data()), m_end(text.data() + text.size()), m_lenient(rules == JsonRules::Lenient) {}

  std::optional<Value> Read() {
    Value value;
    if (!ReadValue(value)) return std::nullopt;
    SkipBlanks();
    // In strict mode only white space may follow the value: "1 2" is refused, while lenient gives
    // 1.
    if (m_at != m_end && !m_lenient) return std::nullopt;
    return value;
  }

 private:
  // Item promises an unread character at m_at, so ReadMap may look for the quote without another
  // check for the end.
  enum class Next { Item, End, Broken };

  void SkipBlanks() {
    while (m_at != m_end && IsBlank(*m_at)) ++m_at;
  }

  // The value must come in as none, because null and unknown lenient words leave it untouched.
  bool ReadValue(Value& value, bool inList = false) {
    SkipBlanks();
    if (m_at == m_end) return false;
    switch (*m_at) {
      case '{':
        return ReadMap(value);
      case '[':
        return ReadList(value);
      case '"': {
        std::string text;
        if (!ReadText(text)) return false;
        value = std::move(text);
        return true;
      }
      default:
        return ReadWord(value, inList);
    }
  }

  // Goes to the next item of a list or map, or behind its end.
  Next Advance(char end, bool first) {
    SkipBlanks();
    int commas = 0;
    for (; m_at != m_end && *m_at == ','; SkipBlanks()) {
      ++m_at;
      ++commas;
    }
    if (m_at == m_end) return Next::Broken;
    bool ends = *m_at == end;
    // Strict wants one comma between items and none before the first or the last bracket: [1,]
    // counts 1 where 0 is due. Lenient ignores the count, so [1,,2] and [1 2] both hold two items.
    if (!m_lenient && commas != (first || ends ? 0 : 1)) return Next::Broken;
    if (ends) ++m_at;
    return ends ? Next::End : Next::Item;
  }

  bool ReadMap(Value& value) {
    if (++m_depth > MaxDepth) return false;
    ++m_at;
    value = Value::Map();
    for (bool first = true;; first = false) {
      Next next = Advance('}', first);
      if (next != Next::Item) return --m_depth, next == Next::End;
      std::string key;
      // Keys need their quotes in both modes.
      if (*m_at != '"' || !ReadText(key)) return false;
      SkipBlanks();
      if (m_at == m_end || *m_at++ != ':') return false;
      Value member;
      if (!ReadValue(member)) return false;
      value.Set(std::move(key), std::move(member));
    }
  }

  bool ReadList(Value& value) {
    if (++m_depth > MaxDepth) return false;
    ++m_at;
    std::vector<Value> items;
    for (bool first = true;; first = false) {
      Next next = Advance(']', first);
      if (next == Next::End) break;
      // The item is read in place. Nested lists fill vectors of their own, so the reference into
      // this one holds until ReadValue returns.
      if (next == Next::Broken || !ReadValue(items.emplace_back(), true)) return false;
    }
    --m_depth;
    value = Value::List(std::move(items));
    return true;
  }

  // Starts at the opening quote. Each round copies a run of plain characters in one piece, then
  // deals with what stopped it: the closing quote, a backslash or a control character.
  bool ReadText(std::string& text) {
    ++m_at;
    while (true) {
      const char* begin = m_at;
      while (m_at != m_end && *m_at != '"' && *m_at != '\\' && static_cast<unsigned char>(*m_at) >= 0x20) {
        // Characters beyond ASCII are stepped over whole. A length of 0 fails the read, in lenient
        // mode too.
        if (static_cast<unsigned char>(*m_at) < 0x80) {
          ++m_at;
        } else if (std::size_t length = Utf8Length({m_at, m_end})) {
          m_at += length;
        } else {
          return false;
        }
      }
      text.append(begin, m_at);
      if (m_at == m_end) return false;
      char c = *m_at++;
      if (c == '"') return true;
      if (c == '\\') {
        if (!ReadEscape(text)) return false;
      } else if (m_lenient) {
        text += c;
      } else {
        return false;
      }
    }
  }

  bool ReadEscape(std::string& text) {
    if (m_at == m_end) return false;
    char c = *m_at++;
    if (c == 'u') return ReadCodePoint(text);
    // The two strings run in step: n at index 5 of the first stands for the line break at index 5
    // of the second.
    static constexpr std::string_view letters = "\"\\/bfnrt", meanings = "\"\\/\b\f\n\r\t";
    std::size_t letter = letters.find(c);
    // A lenient unknown escape vanishes together with its backslash: a\qb becomes ab.
    if (letter == letters.npos) return m_lenient;
    text += meanings[letter];
    return true;
  }

  bool ReadCodePoint(std::string& text) {
    std::uint32_t code = 0, low = 0;
    if (!ReadUnit(code)) return false;
    // Characters beyond the first 65,536 come as two halves; a half alone means nothing.
    if (code >= 0xD800 && code < 0xDC00 && m_end - m_at >= 2 && m_at[0] == '\\' && m_at[1] == 'u') {
      const char* second = m_at;
      m_at += 2;
      if (!ReadUnit(low)) return false;
      if (low >= 0xDC00 && low < 0xE000) {
        code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
      } else {
        // The second unit does not complete the pair, so the position returns to its backslash and
        // it is read as an escape of its own.
        m_at = second;
      }
    }
    AppendUtf8(text, code);
    return true;
  }

  // Takes exactly four hex digits. from_chars stops at the first other character, so comparing ptr
  // with the end refuses 12G4.
  bool ReadUnit(std::uint32_t& unit) {
    if (m_end - m_at < 4) return false;
    const char* end = m_at + 4;
    auto result = std::from_chars(m_at, end, unit, 16);
    m_at = end;
    return result.ec == std::errc() && result.ptr == end;
  }

  // In lenient mode an unknown word outside a list is passed over and the value stays none; inside
  // a list it fails the read. An empty word means that m_at stands at a delimiter, not at the end,
  // since ReadValue has checked that.
  bool ReadWord(Value& value, bool inList) {
    const char* begin = m_at;
    while (m_at != m_end && !EndsWord(*m_at)) ++m_at;
    std::string_view word(begin, m_at);
    if (word == "true" || word == "false") {
      value = word == "true";
    } else if (!word.empty() && (word[0] == '-' || IsDigit(word[0]))) {
      return ReadNumber(value, word);
    } else if (word != "null") {
      // The character behind an empty word was not read: nothing but a comma may be left to the caller.
      return m_lenient && !inList && (!word.empty() || *m_at == ',');
    }
    return true;
  }

  bool ReadNumber(Value& value, std::string_view word) {
    const char* end = word.data() + word.size();
    // from_chars takes forms that JSON forbids, such as 01 and "1.", so strict mode checks the
    // spelling first.
    if (!m_lenient && !IsJsonNumber(word)) return false;
    std::int64_t whole = 0;
    auto result = std::from_chars(word.data(), end, whole);
    if (result.ec == std::errc() && result.ptr == end) {
      // 12 becomes the double 12, but 9007199254740993, which is 2^53 + 1, stays an Int64 because
      // a double would round it.
      bool exact = whole >= -ExactIntegers && whole <= ExactIntegers;
      value = exact ? Value(static_cast<double>(whole)) : Value(whole);
      return true;
    }
    double number = 0;
    result = std::from_chars(word.data(), end, number);
    // Fractions, exponents and whole numbers too long for 64 bits arrive here. 1e999 is out of
    // range: strict fails, lenient stores 0.
    bool good = result.ec == std::errc() && result.ptr == end && std::isfinite(number);
    value = good ? number : 0.0;
    return good || m_lenient;
  }

  // The word must not be empty. The lambda moves over a run of digits and returns its length, so
  // every part that needs digits can refuse 0: -0.5e+3 passes, while "-", 01 and 1e fail.
  static bool IsJsonNumber(std::string_view word) {
    std::size_t at = word[0] == '-';
    auto digits = [&] {
      std::size_t begin = at;
      while (at < word.size() && IsDigit(word[at])) ++at;
      return at - begin;
    };
    bool leadingZero = at < word.size() && word[at] == '0';
    std::size_t count = digits();
    if (count == 0 || (leadingZero && count > 1)) return false;
    if (at < word.size() && word[at] == '.') {
      ++at;
      if (!digits()) return false;
    }
    if (at < word.size() && (word[at] == 'e' || word[at] == 'E')) {
      ++at;
      if (at < word.size() && (word[at] == '+' || word[at] == '-')) ++at;
      if (!digits()) return false;
    }
    return at == word.size();
  }

  const char* m_at;
  const char* m_end;
  bool m_lenient;
  int m_depth = 0;
};

void WriteText(std::string& out, std::string_view text) {
  static constexpr char digits[] = "0123456789abcdef";
  auto unit = [&](std::uint32_t code) {
    out += "\\u";
    for (int shift = 12; shift >= 0; shift -= 4) out += digits[code >> shift & 15];
  };
  out += '"';
  while (!text.empty()) {
    std::size_t plain = 0;
    // This holds for signed and unsigned char alike: bytes from 0x80 up are either below the space
    // or above the tilde.
    while (plain < text.size() && text[plain] >= ' ' && text[plain] <= '~' && text[plain] != '"' &&
           text[plain] != '\\') {
      ++plain;
    }
    out.append(text, 0, plain);
    text.remove_prefix(plain);
    if (text.empty()) break;
    // This also takes the character off the front of the text, which keeps the loop moving.
    std::uint32_t code = TakeUtf8(text);
    static constexpr std::string_view letters = "\"\\bfnrt", meanings = "\"\\\b\f\n\r\t";
    // Only codes below 0x80 may be narrowed to char: 0x122 would become 0x22 and pass for a quote.
    std::size_t letter = code < 0x80 ? meanings.find(static_cast<char>(code)) : meanings.npos;
    if (letter != meanings.npos) {
      out += '\\';
      out += letters[letter];
    } else if (code >= 0x10000) {
      // The reverse of ReadCodePoint: 0x1F600 less 0x10000 is 0xF600, whose upper bits give D83D
      // and whose lower ten give DE00.
      unit(0xD800 + ((code - 0x10000) >> 10));
      unit(0xDC00 + ((code - 0x10000) & 0x3FF));
    } else {
      unit(code);
    }
  }
  out += '"';
}

// A float is written in its own type, so 0.1f gives 0.1 and not the longer digits of its double.
// The buffer has room for the shortest form of any double and for any 64-bit integer, so the error
// code is not looked at.
template <class T>
void WriteNumber(std::string& out, T number) {
  std::array<char, 32> buffer;
  std::to_chars_result result;
  if constexpr (std::floating_point<T>) {
    if (!std::isfinite(number)) {
      out += "null";  // JSON has no word for it
      return;
    }
    // Without this detour 1000000.0 would come out as 1e+06. The bound also keeps the cast within
    // range.
    if (std::trunc(number) == number && std::abs(number) <= static_cast<T>(ExactIntegers)) {
      return WriteNumber(out, static_cast<std::int64_t>(number));
    }
  }
  result = std::to_chars(buffer.data(), buffer.data() + buffer.size(), number);
  out.append(buffer.data(), result.ptr);
}

void Write(std::string& out, const Value& value) {
  char separator = 0;
  switch (value.GetKind()) {
    case Value::Kind::None:
      out += "null";
      break;
    case Value::Kind::Bool:
      out += *value.As<bool>() ? "true" : "false";
      break;
    case Value::Kind::Float:
      WriteNumber(out, *value.As<float>());
      break;
    case Value::Kind::Double:
      WriteNumber(out, *value.As<double>());
      break;
    case Value::Kind::Text:
      WriteText(out, *value.As<std::string_view>());
      break;
    case Value::Kind::List:
      out += '[';
      for (const Value& item : value.Items()) {
        if (separator) out += separator;
        separator = ',';
        Write(out, item);
      }
      out += ']';
      break;
    case Value::Kind::Map:
      out += '{';
      for (const auto& [key, member] : value.Entries()) {
        if (separator) out += separator;
        separator = ',';
        WriteText(out, key);
        out += ':';
        Write(out, member);
      }
      out += '}';
      break;
    // A kind without a case above must be readable as std::int64_t, because the result is used
    // unchecked.
    default:
      WriteNumber(out, *value.As<std::int64_t>());
  }
}

// Gives each character outside of texts to the action, and copies the texts.
template <class F>
std::string Rewrite(std::string_view json, F action) {
  std::string out;
  out.reserve(json.size());
  bool inText = false;
  for (std::size_t i = 0; i < json.size(); ++i) {
    char c = json[i];
    if (c == '"') inText = !inText;
    if (inText || c == '"') {
      out += c;
      // The character behind a backslash is copied along with it, so an escaped quote does not
      // switch inText.
      if (c == '\\' && i + 1 < json.size()) out += json[++i];
    } else {
      action(out, c);
    }
  }
  return out;
}

}  // namespace

std::optional<Value> ParseJson(std::string_view text, JsonRules rules) { return Reader(text, rules).Read(); }

std::string WriteJson(const Value& value) {
  std::string out;
  Write(out, value);
  return out;
}

// The level changes before newLine reads it, so a closing bracket lines up with the line that
// opened it: in {"a":[1]} the 1 is indented by 8, its ] by 4 and the } by 0. White space already
// in the input is copied as well.
std::string FormatJson(std::string_view json) {
  std::size_t level = 0;
  auto newLine = [&](std::string& out) { out.append(1, '\n').append(level * 4, ' '); };
  return Rewrite(json, [&](std::string& out, char c) {
    if (c == '}' || c == ']') {
      // The level is unsigned; a surplus closing bracket leaves it at 0 instead of wrapping round.
      level -= level > 0;
      newLine(out);
    }
    out += c;
    if (c == '{' || c == '[') ++level;
    if (c == '{' || c == '[' || c == ',') newLine(out);
  });
}

std::string MinifyJson(std::string_view json) {
  return Rewrite(json, [](std::string& out, char c) {
    if (!IsBlank(c)) out += c;
  });
}

}  // namespace base
