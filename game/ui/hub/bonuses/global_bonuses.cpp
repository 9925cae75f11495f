#include "game/ui/hub/bonuses/global_bonuses.h"

#include "engine/scene/templates.h"
#include "game/battle/ecs/game_systems.h"
#include "game/meta/shop/extra_money.h"
#include "game/meta/shop/shopping_manager.h"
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
  isPriceShown = false;
  taps = payButton->GetObject().Get<UIButton>().OnClick().Subscribe([this] { Pay(); });
  const std::string title = model->TitleBonusKey();
  nameText->SetKey(title);
  ShowPicture(*picture, pictures[pictures.contains(title) ? title : ""]).Forget();
  UpdateView();
}

void GBonusItem::UpdateView() {
  const float left = model->ProgressPercent();
  const std::optional<float> length = model->TimeFullOriginal();
  statusActive->SetActive(model->IsCurrentActive());
  levelUpBadge->SetActive(left <= 0 && !model->IsAvailablePay());
  SetShown(slider, left > 0);
  slider->SetShare(left);
  sliderTextProgress->SetText(model->TimeRemainder());
  SetShown(timeInfo, left <= 0 && length);
  if (length) timeInfo->SetText(DurationText(int64_t(*length)));

  const auto* pay = entity.TryGet<Components::BonusPay>();
  SetShown(payButton, pay != nullptr);
  if (!pay) return;
  if (!std::exchange(isPriceShown, true)) amount->Init(pay->price.currency, pay->price.value);
  payButton->UpdatePrice(pay->price);
}

bool GBonusItem::IsFreeAndIdle() const {
  return !entity.Has<Components::BonusPay>() && !model->IsCurrentActive() && model->ProgressPercent() <= 0;
}

void GBonusItem::Pay() const {
  const auto* pay = entity.TryGet<Components::BonusPay>();
  if (!pay) return;
  if (!The<ShoppingManager>().AvailableCurrency(pay->price.currency, pay->price.value))
    return ShowExtraMoneyAlert(pay->price).Forget();
  entity.Add<Components::TryBonusPayTag>();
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
