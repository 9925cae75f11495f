/*
 * Fills the parts of the hero screen: the title block, the rows of stats and skills, the card bar
 * and the price. Both kinds of row end in the same private Show, which differs only in where its
 * picture, title and text come from. Titles, rarity and story pass through TextOrNothing, so an
 * empty key leaves the label empty and is not looked up.
 */
#include "game/ui/progression/hero_alert/hero_widgets.h"

#include "foundation/base/amounts.h"
#include "framework/localization/localization_feature.h"
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

namespace {

std::string TextOrNothing(const std::string& key) { return key.empty() ? key : GameCore::Localize(key); }

}  // namespace

void HeroTitleContainer::InjectActivation(const HeroesAlertViewModel& hero) {
  nameText->SetText(hero.GetName());
  levelText->SetText(engine::Format("{0} {1}", GameCore::Localize("HERO_LEVEL"), hero.GetCurrentLevel()));
  rarityText->SetText(TextOrNothing(Components::GetLocalizationKey(hero.GetRarity())));
  rarityText->SetColor(Components::GetColor(hero.GetRarity()));
  aboutText->SetText(TextOrNothing(hero.GetDescription().description.Text()));
}

void HeroFactItem::InjectActivation(const IViewStat& stat) {
  Show(stat.GetIcon(), stat.GetLocalizationKey(), stat.GetValue());
}

void HeroFactItem::InjectActivation(const HeroSkillEntry& skill) {
  const Components::Description& about = skill.description;
  Show(about.portrait, about.title.Text(), about.description.IsEmpty() ? "" : skill.Text());
}

void HeroFactItem::Show(const std::string& picture, const std::string& titleKey, std::string text) {
  // The picture isn't waited for, so the texts are set at once even if it arrives later.
  ShowPicture(*icon, picture).Forget();
  title->SetText(TextOrNothing(titleKey));
  value->SetText(std::move(text));
}

void HeroProgressContainer::Show(int32_t cards, int32_t needed) {
  // Comparing first avoids a division by zero when needed is 0 and caps the bar: 5 of 20 gives
  // 0.25, while 30 of 20 gives 1 although the text still says 30/20.
  slider->SetShare(cards >= needed ? 1 : float(cards) / float(needed));
  text->SetText(engine::Format("{0}/{1}", cards, needed));
}

void UpgradeHeroButton::SetPrice(const Price& price) {
  // Several faces of the button may carry the price, so every listed label and image gets it,
  // whichever face is showing.
  for (const auto& label : priceTexts) label->SetText(Utils::AmountUtils::ToPrettyString(price.value));
  for (const auto& image : currencyImages) ShowCurrency(*image, price.currency);
}

}  // namespace Tovaru::Game
