/*
 * Draws one upgradable property and reports clicks on its buttons as events, leaving the purchase
 * to whoever listens. `Init` binds the row to a property and a manager, and an upgrade of that
 * property redraws the whole row, while a change of money or offers needs only `UpdateViewState`.
 * The property is held weakly, so the methods that read it lock it first and do nothing once it is
 * gone. A small icon beside the row follows the player's skin in the same way, by subscription.
 */
#include "game/ui/kit/properties/property_item.h"

#include "framework/localization/localization_feature.h"
#include "game/core/asset_config.h"
#include "game/meta/skins/skin_item.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/meta/upgrades/meta_upgrade_manager.h"
#include "game/ui/kit/basics/rarity_frame.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/properties/alert_requests.h"

namespace Tovaru::Game {

void CastleSkinPropertyIconItem::Init(UnitPropertyKey key) {
  propertyKey = std::move(key);
  const auto& skins = The<UnitSkinManager>();
  skinChanges = skins.OnUpdateSkin().Subscribe([this](const std::string& id) { UpdateView(id); });
  // The subscription tells of skin updates, so the first view is drawn here from the last
  // command's skin.
  UpdateView(skins.Invoker().LastCommandId());
}

void CastleSkinPropertyIconItem::UpdateView(const std::string& skinId) const {
  const SkinItem* skin = The<UnitSkinManager>().Invoker().FindSkin(skinId);
  const SkinViewItem* view = AssetConfig<SkinCollection>().FindView(skinId);
  // A skin without a bonus for this very property hides the icon, as does one with no view or no
  // existing picture.
  const auto raisesIt = [this](const SkinBonus& bonus) { return bonus.property.Equals(propertyKey); };
  const bool isShown =
      skin && view && view->icon.Exists() && std::ranges::any_of(skin->GetBonuses(), raisesIt);
  GetObject().SetActive(isShown);
  if (isShown) ShowPicture(*skinImage, view->icon).Forget();
}

void UpgradePropertyItem::Init(const UnitPropertyKey& key, const std::shared_ptr<IUpgradeProperty>& shown,
                               const IPropertyUpgradeManager& seller, const BaseCurrencyManager& money,
                               int32_t index) {
  // A row can be bound again; without this the old handlers would stay and one click would raise
  // several events.
  disp.Clear();
  propertyKey = key;
  property = shown;
  manager = &seller;
  wallet = &money;
  view = The<MetaState>().PropertiesConfig().GetProperty(key);

  nameText->SetKey(view ? view->NameKey() : key.Text());
  if (view) ShowPicture(*propertyIcon, view->icon).Forget();
  if (bgImage) bgImage->SetColor(index % 2 == 0 ? evenColor : notEvenColor);
  if (skinBadge) skinBadge->Init(key);

  const CurrencyType currency = shown->GetPrice().currency;
  BindButton(mainButton, Payment::Money, currency);
  BindButton(miniHardButton, Payment::Crystals, CurrencyType::Hard);
  BindButton(freeLabButton, Payment::FreeLab, currency);
  if (bgButton) {
    disp += bgButton->OnClick().Subscribe([this] {
      // The click may come after a battle's property has ended, and then opens nothing.
      if (const auto alive = property.lock()) OpenUnitPropertyAlert({{{propertyKey, WholeLevel(*alive)}}});
    });
  }
  disp += shown->OnUpgrade().Subscribe([this] { UpdateUpgradeInfo(); });
  UpdateUpgradeInfo();
}

// Buttons that the row lacks are skipped. The payment is fixed at binding, so a listener learns
// from the event alone which button was pressed.
void UpgradePropertyItem::BindButton(const Button& button, Payment payment, CurrencyType currency) {
  if (!button) return;
  button->SetCurrency(currency);
  disp += button->OnClick().Subscribe([this, payment] { upgradeClicks.Raise(payment); });
}

// Clearing `manager` makes `Initialized` false, which lets the tab bind the row again. `property`
// is reset with it, so a later `UpdateViewState` returns before it would use the null manager.
void UpgradePropertyItem::Dispose() {
  disp.Clear();
  if (skinBadge) skinBadge->Dispose();
  property.reset();
  manager = nullptr;
  canBeUpgraded = false;
}

// A battle counts only the levels that it has added to the player's own.
int32_t UpgradePropertyItem::WholeLevel(const IUpgradeProperty& shown) const {
  // With 5 levels of the player's own and 2 added in battle this gives 7, which the row shows as
  // 8, since its label counts from 1.
  const auto own = isBattleItem ? The<MetaUpgradeManager>().GetProperty(propertyKey) : nullptr;
  return shown.Level() + (own ? own->Level() : 0);
}

void UpgradePropertyItem::UpdateUpgradeInfo() {
  const auto shown = property.lock();
  if (!shown) return;
  // An upgrade ends the tutorial's free look, so the icon and the real price are put back below.
  isShownFree = false;
  levelText->SetKey("PROPERTY_LEVEL", WholeLevel(*shown) + 1);
  ShowHeroBuff(shown->KeyHeroBuff());
  mainButton->SetIconState(true);
  mainButton->SetPrice(shown->GetPrice().value);
  SetShown(nextValueText, !shown->IsMaxLevel());
  SetShown(upgradeSign, !shown->IsMaxLevel());
  UpdatePropertyValue();
  UpdateViewState();
}

void UpgradePropertyItem::ShowHeroBuff(const std::string& hero) const {
  if (!heroIcon) return;
  heroIcon->GetObject().Parent()->SetActive(!hero.empty());
  SetShown(backgroundAfterBuff, !hero.empty());
  if (!hero.empty()) ShowPortrait(*heroIcon, hero);
}

void UpgradePropertyItem::UpdatePropertyValue() const {
  const auto shown = property.lock();
  const UpgradePropertyLevelData* current = shown ? shown->CurrentLevel() : nullptr;
  if (!current) return;
  const auto textOf = [&](const UpgradePropertyLevelData& level) {
    // The next level's value is formatted by the current level's type too, so both texts of the
    // row match.
    const std::string value = FormatValue(current->formatType, shown->GetCalculatedValue(level.value));
    if (!view || view->formatKey.IsEmpty()) return value;
    return GameCore::Localize(view->formatKey.Text(), {value});
  };
  currentValueText->SetText(textOf(*current));
  if (!shown->IsMaxLevel()) nextValueText->SetText(textOf(*shown->NextLevel()));
}

void UpgradePropertyItem::UpdateViewState() {
  const auto shown = property.lock();
  if (!shown) return;
  canBeUpgraded = bool(manager->CheckUpgrade(propertyKey));
  if (shown->IsMaxLevel()) {
    mainButton->SetMaxLevelState();
  } else {
    // A row that the tutorial shows as free stays pressable even when the manager's check fails.
    mainButton->SetActive(canBeUpgraded || isShownFree);
  }
  SetShown(levelUpBadge, canBeUpgraded);
  if (!isBattleItem) ShowOtherWays(*shown);
}

// Levels that a laboratory has won take the main button's place, and come before an offer for crystals, which
// stands beside it.
void UpgradePropertyItem::ShowOtherWays(const IUpgradeProperty& shown) const {
  const auto& meta = The<MetaUpgradeManager>();
  const auto& offer = meta.State().RandomHardUpgradeInfo();
  const int32_t freeLevels = meta.State().FreeUpgradesInfo().GetLevel(propertyKey);
  const bool isFree = freeLabButton && freeLevels > 0;
  // The offer shows only if it names this property and no free levels take precedence.
  const bool isOffered = !isFree && miniHardButton && offer.UpgradeByCrystalsKey().Equals(propertyKey);
  SetShown(mainButton, !isFree);
  mainButton->SetLevel(isOffered ? 1 : 0);
  SetShown(freeLabButton, isFree);
  SetShown(miniHardButton, isOffered);
  if (isFree) {
    // Not more than the property can still take: with 5 won levels at level 8 of 10 the button
    // shows 2.
    freeLabButton->SetLevel(std::min(freeLevels, shown.MaxLevel() - shown.Level()));
    freeLabButton->SetActive(!shown.IsMaxLevel());
  } else if (isOffered) {
    miniHardButton->SetLevel(offer.LevelsToUpgrade());
    miniHardButton->SetPrice(offer.ByCrystalsPrice().value);
    miniHardButton->SetActive(bool(meta.CheckUpgradeByCrystals(propertyKey)));
  }
}

bool UpgradePropertyItem::IsFreeInTutorial(TutorialTriggerKey key) {
  using enum TutorialTriggerKey;
  return key == BattleUpgradeDamage || key == HubUpgradeHealth || key == HubUpgradeDamage;
}

// For the free lessons it also changes the row: the main button shows the free price until the
// next `UpdateUpgradeInfo`. A property already above level 0 gives no target.
UIButton* UpgradePropertyItem::GetTriggerTarget(TutorialTriggerKey key) {
  if (IsFreeInTutorial(key)) {
    const auto shown = property.lock();
    if (!shown || shown->Level() > 0) return nullptr;  // the lesson has been interrupted behind it
    // Must be set before `UpdateViewState`, which reads it to enable the button.
    isShownFree = true;
    mainButton->SetIconState(false);
    mainButton->SetPrice(LocalizeKey("PRICE_FREE"));
    UpdateViewState();
  }
  return mainButton->GetTriggerTarget(key);
}

}  // namespace Tovaru::Game
