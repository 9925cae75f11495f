/*
 * Shows property cards one at a time in an alert that pauses the battle. BasePropertyAlert::Init
 * gets the cards from the derived class through ReadCards and shows the first; each tap brings the
 * next, and a tap on the last closes the alert. The two derived alerts differ in how they turn the
 * route's arguments into cards.
 */
#include "game/ui/progression/castle/property_alerts.h"

#include "engine/tween/tween.h"
#include "foundation/base/amounts.h"
#include "game/api/battle_flow.h"
#include "game/api/routes.h"
#include "game/meta/upgrades/meta_state.h"
#include "game/ui/kit/basics/state_objects.h"
#include "game/ui/kit/properties/alert_requests.h"

namespace Tovaru::Game {

namespace AlertArgs = Managers::Router::RoutArgKeys::Alerts;

void PropertyAlertItem::Show(const PropertyCard& card, size_t index, size_t count) const {
  item->SetIcon(card.icon.Exists() ? card.icon : Picture("icons/info")).Forget();
  // Levels count from 0 but are shown from 1, so level 0 reads as 1. A card without a level gets
  // an empty text and no badge.
  item->SetTextLevel(card.level ? Utils::AmountUtils::ToPrettyString(*card.level + 1) : "");
  SetShown(levelBadge, card.level.has_value());
  titleText->SetKey(card.nameKey);
  card.descriptionKey.empty() ? descText->SetText("") : descText->SetKey(card.descriptionKey);
  if (count > 1) {
    // The first of three cards passes 1 and 3.
    hint->SetKey("PROPERTY_ALERT_NEXT", int32_t(index + 1), int32_t(count));
  } else {
    hint->SetKey("PROPERTY_ALERT_CLOSE");
  }
  engine::Tween::KillAll(GetObject());
  GetObject().SetScale(0.85f);
  engine::Tween::Scale(GetObject(), 1, 0.2f).SetEase(engine::Ease::OutBack).SetRealTime();
}

engine::Task<> BasePropertyAlert::Init() {
  co_await UICanvas::Init();
  cards = ReadCards();
  // With no cards the item is hidden, and ShowCard, which would index an empty list, is not
  // called.
  SetShown(item, !cards.empty());
  if (!cards.empty()) ShowCard(0);

  const auto close = [this] { GoBack(); };
  disp += item->OnClick().Subscribe(
      [this] { currentIndex + 1 < cards.size() ? ShowCard(currentIndex + 1) : GoBack(); });
  disp += bgCloseButton->OnClick().Subscribe(close);
  if (closeButton) disp += closeButton->OnClick().Subscribe(close);
  disp += OnBack().Subscribe(close);

  // Holds the action that lets the battle go on. The battle flow is looked up again and tested
  // then, as it may be gone by that time.
  pause = engine::Subscription::Do([battles = LazyInject<IBattleFlow>()] {
    if (battles) battles->SetPauseState(false);
  });
  The<IBattleFlow>().SetPauseState(true);
}

void BasePropertyAlert::ShowCard(size_t index) {
  currentIndex = index;
  item->Show(cards[index], index, cards.size());
}

void BasePropertyAlert::GoBack() {
  // Each way of closing comes through here, so during a tutorial the alert stays open and the
  // battle stays paused.
  if (IsTutorialActive()) return;
  pause.End();
  UICanvas::GoBack();
}

std::vector<PropertyCard> UnitPropertyAlert::ReadCards() const {
  const UnitPropertiesConfig& config = The<MetaState>().PropertiesConfig();
  const UnitPropertyAlertData data = router->GetRoutArgData(AlertArgs::UnitPropertyAlert::unitPropertyKey);
  std::vector<PropertyCard> found;
  for (const auto& [key, level] : data.unitPropertyItems) {
    const UnitPropertyView* view = config.GetProperty(key);
    // An unknown property still gets a card, with its key for a name and no icon, for which Show
    // puts in the info icon.
    found.push_back(view ? PropertyCard{view->icon, view->NameKey(), view->descriptionKey.Text(), level}
                         : PropertyCard{{}, key.Text(), {}, level});
  }
  return found;
}

std::vector<PropertyCard> CategoryPropertyAlert::ReadCards() const {
  const UnitPropertiesConfig& config = The<MetaState>().PropertiesConfig();
  const PropertyCategoryAlertData data =
      router->GetRoutArgData(AlertArgs::PropertyCategoryAlert::categoryKey);
  std::vector<PropertyCard> found;
  for (const auto& [key, level] : data.categoryPropertyItems) {
    const UnitPropertyCategory* category = config.FindCategory(key);
    // An unknown category is left out. One without groups must be too, since the upper bound below
    // would be -1, and clamp needs it to be no less than 0.
    if (!category || category->groups.empty()) continue;
    // With 4 groups, level 4 or more gives the last one, index 3, and a negative level the first.
    const UnitPropertyGroup& group =
        category->groups[size_t(std::clamp(level, 0, int32_t(category->groups.size()) - 1))];
    found.push_back({group.icon, group.Name(), group.descriptionKey.Text(), std::nullopt});
  }
  return found;
}

}  // namespace Tovaru::Game
