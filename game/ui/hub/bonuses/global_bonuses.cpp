/*
 * Shows a list of bonuses with one pooled row for each bonus entity. The canvas makes itself known
 * through an entity that carries a reference to it; CreateItem() and ReleaseItem() then add and
 * drop rows, keyed by the bonus. Rows are not told of changes: MainUpdate() has each one read its
 * view model and entity again, and enables the reward button if at least one row is free and idle.
 */
#include "game/ui/hub/bonuses/global_bonuses.h"

#include "engine/scene/templates.h"
#include "game/battle/ecs/game_systems.h"
#include "game/bonuses/global/gbonus_upgrade_manager.h"
#include "game/meta/view_config/time_texts.h"
#include "game/ui/kit/basics/state_objects.h"

namespace Tovaru::Game {

namespace {

Entity NewLastingEntity() {
  return CreateEntity(The<Systems::IGameController>().GetWorld(), Blueprints::EntityType::Const);
}

}  // namespace

void GBonusItem::InitActivation(std::shared_ptr<const IBonusValuesViewModel> values, Entity bonus) {
  model = std::move(values);
  entity = bonus;
  // Rows are pooled, so the flag of the previous bonus must be cleared. Otherwise UpdateView()
  // would skip the setup and the pay button would keep callbacks for the old entity.
  isPriceShown = false;
  const std::string title = model->TitleBonusKey();
  nameText->SetKey(title);
  ShowPicture(*picture, pictures[pictures.contains(title) ? title : ""]).Forget();
  UpdateView();
}

void GBonusItem::UpdateView() {
  const float left = model->ProgressPercent();
  const std::optional<float> length = model->TimeFullOriginal();
  statusActive->SetActive(model->IsCurrentActive());
  const bool isForSale = entity.Has<Components::BonusPay>();
  levelUpBadge->SetActive(left <= 0 && (!isForSale || The<GBonusUpgradeManager>().CheckPay(entity)));
  SetShown(slider, left > 0);
  slider->SetShare(left);
  sliderTextProgress->SetText(model->TimeRemainder());
  SetShown(timeInfo, left <= 0 && length);
  if (length) timeInfo->SetText(DurationText(int64_t(*length)));

  SetShown(payButton, isForSale);
  // The exchange stores the new state and returns the old one, so the button is set up when a
  // price appears and not on every update.
  if (std::exchange(isPriceShown, isForSale) || !isForSale) return;
  payButton->Init([bonus = entity] { return The<GBonusUpgradeManager>().CheckPay(bonus); },
                  [bonus = entity] { The<GBonusUpgradeManager>().Pay(bonus); });
}

bool GBonusItem::IsFreeAndIdle() const {
  return !entity.Has<Components::BonusPay>() && !model->IsCurrentActive() && model->ProgressPercent() <= 0;
}

GBonusCanvas::GBonusCanvas()
    : pool({.create =
                [this] {
                  engine::Object& pattern = itemTemplate->GetObject();
                  return &engine::Copy(pattern, pattern.Parent()).Get<GBonusItem>();
                },
            .onGet = [](GBonusItem& row) { row.GetObject().SetActive(true); },
            .onRelease = [](GBonusItem& row) { row.GetObject().SetActive(false); }}) {}

void GBonusCanvas::OnOpen() {
  // A living entity is kept, so opening the screen again does not announce it twice.
  if (!entity.IsAlive()) entity = NewLastingEntity().Replace(Components::CanvasGBonusReference{this});
  adsButton->Dispose();
  adsButton->Init({});
  disp += adsButton->OnSuccess().Subscribe([] { NewLastingEntity().Add<Components::AdsEventSuccessTag>(); });
}

void GBonusCanvas::OnDestroyed() {
  if (entity.IsAlive()) entity.Add<Components::Destroy>();
  PopUpCanvas::OnDestroyed();
}

void GBonusCanvas::CreateItem(std::shared_ptr<const IBonusValuesViewModel> values, Entity bonus) {
  GBonusItem& row = pool.Get();
  row.InitActivation(std::move(values), bonus);
  spawnedItems[bonus] = &row;
}

void GBonusCanvas::ReleaseItem(Entity bonus) {
  // A bonus without a row yields an empty node and is ignored.
  if (const auto row = spawnedItems.extract(bonus)) pool.Release(*row.mapped());
}

void GBonusCanvas::MainUpdate() {
  if (!GetObject().IsActive()) return;
  bool canBeFreed = false;
  for (const auto& [bonus, row] : spawnedItems) {
    row->UpdateView();
    canBeFreed |= row->IsFreeAndIdle();
  }
  adsButton->TutorialButton()->SetInteractableState(canBeFreed);
}

}  // namespace Tovaru::Game
