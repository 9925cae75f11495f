/*
 * Holds the parts of reading, checking and describing fields that need no templates, and the
 * codecs for vectors and colours. Faults are collected in the Reading rather than thrown, so one
 * pass can report several. When the Reading has a listing, fields are described into it instead of
 * being read.
 */
#include "engine/data/fields.h"

#include "engine/core/text.h"
#include "engine/data/palette.h"

namespace engine {

// Finish recognises the faults of Missing by this ending, so both must use the same text.
constexpr const char* kIsMissing = "\" is missing";

void FieldReader::Missing(const char* name) { reading.Fail(object, std::string("\"") + name + kIsMissing); }

void FieldReader::CheckRange(const char* name, const Json& member, double value, const FieldRules& rules) {
  if (rules.required && member == Json("")) return Missing(name);  // so servers write that there is no number
  // Asked this way round, a NaN fails the test and is reported, too. The field already has its
  // value by now; only a fault is added.
  if (value >= rules.min && value <= rules.max) return;
  std::string bound =
      value < rules.min ? "at least " + Json(rules.min).Write() : "at most " + Json(rules.max).Write();
  reading.Fail(member, std::string("\"") + name + "\" must be " + bound);
}

// Below the field's own line stand those of the record that it holds.
void FieldReader::Describe(const char* name, const std::string& expected, const std::string& usual,
                           const FieldRules& rules) {
  // Without a line break find gives npos, which min turns into the whole length, so the rest is
  // empty.
  const size_t end = std::min(expected.find('\n'), expected.size());
  std::string line = std::string("\n- `") + name + "`: " + expected.substr(0, end);
  if (rules.required) line += ", required";
  if (std::isfinite(rules.min)) line += ", at least " + Json(rules.min).Write();
  if (std::isfinite(rules.max)) line += ", at most " + Json(rules.max).Write();
  if (!usual.empty() && !rules.required) line += ", default " + usual;
  if (rules.key)
    line += *rules.key ? std::string(", in overrides `") + rules.key + "`" : ", not in overrides";
  *reading.listing += line + Replace(expected.substr(end), "\n", "\n  ");
}

// The text lives only as long as this call, so the callback must not keep the Reading.
std::string ListFields(const std::function<void(Reading& listing)>& read) {
  std::string text;
  Reading listing;
  listing.listing = &text;
  read(listing);
  return text;
}

// Only reports; the caller stores a value all the same. Size is checked first, in both modes, and
// one fault at most comes of each number.
void ExpectNumber(const Json& json, bool isWhole, double most, Reading& reading) {
  if (std::abs(json.AsDouble()) > most) return reading.Fail(json, json.Write() + " is too large a number");
  // Servers also send numbers as texts, and "" for none. What is neither would count as 0, as a price too.
  const bool fits = reading.IsStrict() ? json.IsNumber() : json.Whole() || json.AsText().empty();
  if (!fits) return reading.Fail(json, "expected a number" + (json.IsText() ? ", not " + json.Write() : ""));
  if (reading.IsStrict() && isWhole && json.AsDouble() != std::floor(json.AsDouble()))
    reading.Fail(json, "expected a whole number");
}

void FieldReader::Finish() const {
  if (!reading.IsStrict()) return;
  // Who misspells a member lacks it, too. Then the wrong line is the one to be told first.
  auto& faults = reading.faults;
  // Ends at the first fault about a member missing from this object, or behind the last fault if
  // there is none.
  ptrdiff_t place = 0;
  const auto isMissing = [&](const Fault& each) {
    return each.line == object.Line() && each.message.ends_with(kIsMissing);
  };
  while (place < std::ssize(faults) && !isMissing(faults[size_t(place)])) ++place;
  for (auto& [name, value] : object.AsObject()) {
    // These are for whoever made the record.
    if (name == "type" || name == "enabled" || name.starts_with("//")) continue;
    auto same = [&](const char* each) { return name == each; };
    if (std::any_of(known.begin(), known.end(), same)) continue;
    reading.Fail(value, "unknown member \"" + name + "\"");
    // Moves the new fault from the end to just before the missing one. From [A, missing], an
    // unknown member makes [A, unknown, missing], and the step of place keeps several unknown ones
    // in their order.
    std::rotate(faults.begin() + place++, faults.end() - 1, faults.end());
  }
}

void Codec<Vec2>::Read(const Json& json, Vec2& value, Reading& reading) {
  // With the wrong shape the old value stays, whereas a wrong number inside the right shape is a
  // fault but does not stop the assignment.
  if (json.Size() != 2 || !json.IsList()) return reading.Fail(json, "expected [x, y]");
  for (const Json& number : json.AsList()) ExpectNumber(number, false, kMostNumber, reading);
  value = {json[0].AsFloat(), json[1].AsFloat()};
}

Json Codec<Vec2>::Write(const Vec2& value) { return Json::List({value.x, value.y}); }

void Codec<Vec3>::Read(const Json& json, Vec3& value, Reading& reading) {
  if (!json.IsList() || json.Size() < 2 || json.Size() > 3) return reading.Fail(json, "expected [x, y, z]");
  for (const Json& number : json.AsList()) ExpectNumber(number, false, kMostNumber, reading);
  value = {json[0].AsFloat(), json[1].AsFloat(), json[2].AsFloat()};
}

// Writes three numbers even if the list that was read had two.
Json Codec<Vec3>::Write(const Vec3& value) { return Json::List({value.x, value.y, value.z}); }

void Codec<Color>::Read(const Json& json, Color& value, Reading& reading) {
  // If no colour is found, the field keeps the value it had.
  if (auto color = The<Palette>().Find(json.Text())) {
    value = *color;
  } else {
    reading.Fail(json, "no colour is named \"" + json.AsText() + "\"");
  }
}

// A name is not kept: a colour that was read by name is written as its digits.
Json Codec<Color>::Write(const Color& value) { return Json("#" + value.ToHex()); }

}  // namespace engine
