/*
 * Turns a shop item into commerce records, and computes the price text for a multiple of an item's
 * price. For that text the number is cut out of the localized price, read as a double, multiplied,
 * written in a format picked by locale and currency sign, and put back between the untouched signs
 * around it.
 */
#include "framework/backend/shop/shop_item.h"

#include "engine/core/format.h"
#include "engine/core/numbers.h"
#include "engine/core/text.h"
#include "engine/platform/device.h"

namespace Tovaru::PELX {

using namespace GameCore::Adapters;

void PurchasePELXItem::Update(ProductMetadata metadata) {
  // The metadata is in place before the event is raised, so a listener that asks for
  // LocalizedPrice gets the new one.
  fromStore = std::move(metadata);
  updated->Raise();
}

CommerceProduct ToCommerceProduct(const PELXShopItem& item) {
  return {.InAppName = item.IapName(),
          .Name = item.Name(),
          .ActualPrice = CommercePrice{item.DollarEquivalent()}};
}

CommerceOrder ToCommerceOrder(const PELXShopItem& item) { return {ToCommerceProduct(item)}; }

// ---- Price texts ----

namespace {

bool WritesDecimalComma(const engine::Locale& locale) {
  constexpr std::string_view kLanguages =
      "be bg cs da de el es et fi fr hr hu id it kk lt lv nb nl pl pt ro ru sk sl sr sv tr uk vi";
  constexpr std::string_view kExceptions = "de_CH es_MX es_PE es_US";
  const std::string language = locale.Language();
  // The lists are searched as plain text, so lengths are checked too: "de" alone would otherwise
  // be found inside "de_CH", and an empty language anywhere.
  if (locale.name.size() == 5 && kExceptions.find(locale.name) != kExceptions.npos) return false;
  return language.size() == 2 && kLanguages.find(language) != kLanguages.npos;
}

// From the first digit of a text to its last; empty when it has none.
std::string_view NumberIn(std::string_view price) {
  using enum engine::CharacterKind;
  const char *first = nullptr, *end = nullptr;
  for (auto [character, bytes] : engine::Characters(price)) {
    const engine::CharacterKind kind = engine::KindOf(character);
    if (kind != DecimalDigit && kind != LetterNumber && kind != OtherNumber) continue;
    if (!first) first = bytes.data();
    end = bytes.data() + bytes.size();
  }
  return {first, size_t(end - first)};
}

double ReadPriceNumber(std::string_view number, bool commasGroup) {
  // Unless commas group, they become points, so "1.234,56" and "1,234.56" both turn into
  // "1.234.56", and then into "1234.56".
  const std::string pointed = RemoveExtraDelimiters(engine::Replace(number, ",", commasGroup ? "" : "."));
  std::string digits;
  for (auto [character, bytes] : engine::Characters(pointed)) {
    if (!engine::IsWhiteSpace(character)) digits += bytes;
  }
  return engine::ParseNumber<double>(digits).value_or(0);
}

std::string WritePriceNumber(double value, std::string_view price, const engine::Locale& locale) {
  auto has = [price](std::string_view sign) { return price.find(sign) != price.npos; };
  auto withDecimals = [&](const char* pattern) {
    return engine::Replace(engine::ToText(value, pattern), ".", WritesDecimalComma(locale) ? "," : ".");
  };
  if (locale.name == "ja_JP") return engine::Replace(engine::ToText(value, "#,0.00"), ".00", "");
  if (locale.name == "ru_RU" || has("€")) return engine::ToText(value, "0") + ",00";
  // The point of "IDR 15.000" is read as a decimal one: 15, doubled 30. Three decimals bring the
  // thousands back, as "30.000" or "30,000" by locale.
  if (locale.name == "es_CL" || has("IDR")) return withDecimals("0.000");
  // "R$" contains "$", so it has to be excluded by name; it keeps its real decimals below.
  if ((has("$") || has("¥")) && !has("R$")) return engine::ToText(value, "0") + ".00";
  return withDecimals("0.00");
}

}  // namespace

std::string RemoveExtraDelimiters(std::string text) {
  const size_t last = text.find_last_of(".,");
  if (last == text.npos) return text;
  const auto end = text.begin() + std::ptrdiff_t(last);
  text.erase(std::remove_if(text.begin(), end, [](char each) { return each == '.' || each == ','; }), end);
  return text;
}

std::string ReplaceLocalizedPriceWithMultiplier(const PurchasePELXItem* item, double multiplier) {
  if (!item) return {};
  const std::string& price = item->LocalizedPrice();
  const std::string_view number = NumberIn(price);
  if (number.empty()) return price;
  const auto& locale = engine::The<engine::Locale>();
  const double value = ReadPriceNumber(number, locale.name == "ja_JP") * multiplier;
  // The number is a view into this same price, so the difference of the pointers is its position:
  // 1 in "$4.99".
  return std::string(price).replace(size_t(number.data() - price.data()), number.size(),
                                    WritePriceNumber(value, price, locale));
}

}  // namespace Tovaru::PELX
