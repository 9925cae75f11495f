/*
 * Runs the alert of one skin, from its route argument to the choice the player makes. Init takes
 * the model, wires the buttons and draws the view; after that a purchase or the passing of a
 * second redraws it from the model, so no state of the skin is stored here. OnHide ends the
 * subscriptions and cancels the loading of the figure.
 */
#include "game/ui/hub/skins/skin_alert.h"

#include "game/api/routes.h"
#include "game/api/time_manager.h"
#include "game/meta/shop/shop_item.h"
#include "game/meta/skins/unit_skin_manager.h"

namespace Tovaru::Game {

void SkinConditionItem::Init(const SkinConditionText& condition) const {
  // An empty title is switched off as well, while the description only gets its text.
  if (titleText) {
    titleText->SetText(condition.title);
    titleText->GetObject().SetActive(!condition.title.empty());
  }
  if (descriptionText) descriptionText->SetText(condition.description);
}

engine::Task<> SkinAlertCanvas::Init() {
  co_await UICanvas::Init();
  model = router->GetRoutArgData(Managers::Router::RoutArgKeys::Alerts::SkinAlert::modelItem);
  if (!model) throw std::invalid_argument("The alert of a skin was opened without one");
  InitButtons();
  // Conditions are met on other screens, or when a season ends.
  disp += The<UnitSkinManager>().OnPaySkin().Subscribe([this](const std::string&) { UpdateView(); });
  disp += The<ITimeManager>().OnSecondPassed().Subscribe([this] { UpdateView(); });
  upgradeContainer->Init(model);
  UpdateView();
  // The figure comes last, since loading it may take a while and the rest of the alert should
  // already work. The token lets OnHide cancel the wait.
  if (!rigContainer) co_return;
  rigContainer->Disable();
  co_await rigContainer->Init(model->GetRigDataIcon(), token.Token());
}

void SkinAlertCanvas::OnHide() {
  disp.Clear();
  token.Cancel();
  priceButton->Disable();
  upgradeContainer->Disable();
  if (rigContainer) rigContainer->Disable();
}

void SkinAlertCanvas::InitButtons() {
  const std::string& skin = model->CommandId();
  // Both callbacks copy the id, so they do not depend on the model.
  priceButton->Init([skin] { return The<UnitSkinManager>().CheckBuySkin(skin); },
                    [skin] { The<UnitSkinManager>().BuySkin(skin); });
  if (model->GetShopItem()) realButton->Init(*model->GetShopItem());
  disp += selectButton->OnClick().Subscribe([this] { OnSelect(); });
  for (const auto* closing : {&closeButton->OnClick(), &closeButtonBackground->OnClick(), &OnBack()})
    disp += closing->Subscribe([this] { GoBack(); });
  if (!actionButton) return;
  disp += actionButton->OnClick().Subscribe([this] {
    // The action is fetched at the click, not at Init, because it may be absent or have changed by
    // then.
    if (IExternalAction* action = model->GetExternalAction()) action->ExecuteAction();
  });
}

void SkinAlertCanvas::UpdateView() {
  if (IsGoingBack()) return;
  // Owned rules out the three other buttons: an owned skin offers select, or nothing when it is
  // already worn. One that is for sale shows the price unless it costs real money, and the store
  // button if it has a shop item.
  const bool isOwned = model->IsAvailableSelect(), isForSale = !isOwned && model->IsAvailablePay();
  SetShown(selectButton, isOwned && !model->IsSelected());
  SetShown(priceButton, isForSale && !model->IsRealPay());
  priceButton->UpdatePrice();  // while it was locked, nobody asked for the money
  SetShown(realButton, isForSale && model->GetShopItem());
  SetShown(actionButton, !isOwned && model->UseAction() && model->GetExternalAction());
  if (title) title->SetText(model->GetTitle());
  if (description) description->SetText(model->GetDesc());
  UpdateConditions();
}

void SkinAlertCanvas::UpdateConditions() {
  const std::vector<SkinConditionText> locks = model->GetDescCondition();
  conditions.Clear();
  for (const SkinConditionText& lock : locks) {
    // A lock with neither title nor description gets no row.
    if (!lock.title.empty() || !lock.description.empty()) conditions.Add().Init(lock);
  }
  conditionContainer->SetActive(!locks.empty());
}

void SkinAlertCanvas::OnSelect() {
  if (!model->IsAvailableSelect()) return;
  model->ApplySkin();
  // Drawn before GoBack, because UpdateView does nothing once the alert is on its way out.
  UpdateView();
  GoBack();
}

}  // namespace Tovaru::Game
