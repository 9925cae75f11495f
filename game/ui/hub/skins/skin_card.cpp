/*
 * Keeps the card of one skin in step with its model. UpdateView derives both looks from the model
 * each time, on a skin change, a purchase or the next second, and a click asks for the state anew
 * instead of trusting what is drawn.
 */
#include "game/ui/hub/skins/skin_card.h"

#include "game/api/time_manager.h"
#include "game/meta/skins/unit_skin_manager.h"
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

void CastleSkinViewItem::Init(std::shared_ptr<CastleSkinItemViewModel> skin) {
  model = std::move(skin);
  if (const SkinViewItem* view = model->View()) {
    if (picture) ShowPicture(*picture, model->Icon()).Forget();
    if (title) title->SetKey(view->titleKey.Text());
  }
  // Init can be called again on the same card; without this each click would be handled twice.
  disp.Clear();
  disp += tipsButton->OnClick().Subscribe([this] {
    model->ScrollSelect();
    model->OpenAlert();
  });
  for (const auto& button : buttons) disp += button->OnClick().Subscribe([this] { ClickButton(); });
  const UnitSkinManager& skins = The<UnitSkinManager>();
  disp += skins.OnUpdateSkin().Subscribe([this](const std::string&) { UpdateView(); });
  disp += skins.OnPaySkin().Subscribe([this](const std::string&) { UpdateView(); });
  disp += The<ITimeManager>().OnSecondPassed().Subscribe([this] { UpdateView(); });  // a season may end
  UpdateView();
}

SkinButtonType CastleSkinViewItem::GetOptimalState() const {
  using enum SkinButtonType;
  // Ownership is asked first, so an owned skin does not appear as one to buy.
  if (model->IsAvailableSelect()) return model->IsSelected() ? Select : AvailableSelect;
  return model->IsAvailablePay() ? NotPayment : InfoCondition;
}

void CastleSkinViewItem::UpdateView() const {
  GetObject().SetActive(model->IsVisibleItem());
  looks.Show(GetOptimalState());
  SwitchState(model->IsSelected() ? SkinCardState::Selected : SkinCardState::NotSelected);
}

void CastleSkinViewItem::ClickButton() const {
  model->ScrollSelect();
  // The card is not redrawn here; the subscriptions from Init see to that. A skin that is not
  // owned goes to the alert, where it can be bought.
  if (GetOptimalState() == SkinButtonType::AvailableSelect) return model->ApplySkin();
  if (!model->IsAvailableSelect() || !model->IsAvailablePay()) model->OpenAlert();
}

}  // namespace Tovaru::Game
