/*
 * Turns a text into its damaged version, and lists the damage that would change given texts.
 * Spoiling::Of either harms the raw text or parses it, walks the tree with VisitFields and puts
 * the result of Harmed in place of each field that matches. A harm that does not fit a value gives
 * the same value back, so both Of and SpoilingsOf compare before and after to tell whether
 * anything has happened.
 */
#include "tests/spoilt/spoiling.h"

#include "engine/core/numbers.h"

namespace app {

using engine::Json;

namespace {

// In the order of Harm, whose values are the indexes here. SpoilingsOf also takes the number of
// harms from this array, so one without a name would not be tried.
constexpr const char* kHarmNames[] = {"cut",      "empty", "null", "wrong-kind", "zero",
                                      "negative", "huge",  "vast", "twice",      "long"};

// For whoever fills in, measures or draws a text.
const std::string kOddText = " {0}{9:#;;} <size=500><quad> \u202E" + std::string(3000, 'W');

using Visit = std::function<void(const std::string& field, Json& value)>;

void VisitFields(Json& tree, const std::string& path, const Visit& visit) {
  const auto enter = [&](const std::string& name, Json& value) {
    const std::string field = path + "/" + name;
    visit(field, value);
    // Goes into the value as the visit has left it, so a list that was made longer is walked with
    // its new items.
    VisitFields(value, field, visit);
  };
  for (size_t i = 0; i < tree.AsList().size(); ++i) enter("#", *tree.FindAt(i));
  // What counts is that the name can be parsed, not its value, so "0" becomes # as well.
  for (const Json::Member& member : tree.AsObject())
    enter(engine::ParseNumber<int64_t>(member.name) ? "#" : member.name, *tree.Find(member.name));
}

// Servers often send numbers as texts.
Json WithNumber(const Json& value, const Json& number) {
  // A text stays a text: "3" becomes "0", not 0.
  if (value.IsText() && engine::ParseNumber<double>(value.Text())) return number.Write();
  return value.IsNumber() ? number : value;
}

// Its items again and again, with the same ids.
Json WithEach(Json value, size_t times) {
  // A copy, since value grows in the loop. The list itself is the first time, so [1,2] taken twice
  // is [1,2,1,2].
  const Json::Items items = value.AsList();
  for (size_t i = 1; i < times; ++i) {
    for (const Json& item : items) value.Add(item);
  }
  return value;
}

Json Harmed(const Json& value, Harm harm) {
  switch (harm) {
    case Harm::Cut:
      return value.Size() > 1 && value.IsList() ? Json::List({value[0]}) : value;
    case Harm::Empty:
      return value.IsList() ? Json::List() : value.IsObject() ? Json::Object() : value.IsText() ? "" : value;
    case Harm::Null:
      return nullptr;
    case Harm::WrongKind:
      return value.IsText() ? Json(7) : value.IsList() ? Json::Object({{"a", 1}}) : "nonsense";
    case Harm::Zero:
      return WithNumber(value, 0);
    case Harm::Negative:
      return WithNumber(value, -7);
    case Harm::Huge:
      return WithNumber(value, INT32_MAX);
    case Harm::Vast:
      // Beyond the range of float and of the integer types, while INT32_MAX still fits into 32
      // bits.
      return WithNumber(value, 1e300);
    case Harm::Twice:
      return WithEach(value, 2);
    case Harm::Long:
      return value.IsText() ? Json(value.Text() + kOddText) : WithEach(value, 200);
  }
  return value;
}

std::string HarmedWhole(const std::string& text, Harm harm) {
  switch (harm) {
    case Harm::Cut:
      return text.substr(0, text.size() / 2);
    case Harm::Empty:
      return "";
    case Harm::Null:
      return "{}";
    case Harm::WrongKind:
      return "[\"\xFF\", 1]";
    default:
      return text;
  }
}

}  // namespace

std::string Spoiling::Name() const { return field + " " + kHarmNames[int32_t(harm)]; }

std::string Spoiling::Of(const std::string& text) const {
  if (field == kWhole) return HarmedWhole(text, harm);
  std::optional<Json> tree = Json::TryParse(text);
  if (!tree) return text;
  const Json sound = *tree;
  VisitFields(*tree, "", [this](const std::string& path, Json& value) {
    // An answer that says it has failed is not read any further.
    const bool isPlain = !value.IsList() && !value.IsObject() && path != "/error_code";
    if (field == kEverywhere ? isPlain : path == field) value = Harmed(value, harm);
  });
  // Write may lay out an equal tree differently, and callers take any difference in the text for
  // damage.
  return *tree == sound ? text : tree->Write();
}

std::vector<Spoiling> SpoilingsOf(const std::set<std::string>& texts, bool withSingleFields) {
  std::map<std::string, std::set<Harm>> harms;
  for (const std::string& text : texts) {
    // A null tree has no fields to visit, which leaves the two wide spoilings.
    Json tree = withSingleFields ? Json::TryParse(text).value_or(Json()) : Json();
    for (size_t i = 0; i < std::size(kHarmNames); ++i) {
      const auto harm = Harm(i);
      for (const char* field : {Spoiling::kWhole, Spoiling::kEverywhere}) {
        if (Spoiling{field, harm}.Of(text) != text) harms[field].insert(harm);
      }
      VisitFields(tree, "", [&](const std::string& field, const Json& value) {
        // One item that changes is enough to list the path that stands for all of them.
        if (Harmed(value, harm) != value) harms[field].insert(harm);
      });
    }
  }
  std::vector<Spoiling> all;
  for (const auto& [field, kinds] : harms) {
    for (const Harm harm : kinds) all.push_back({field, harm});
  }
  return all;
}

}  // namespace app
