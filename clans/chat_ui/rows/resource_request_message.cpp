/*
 * Paints a chat row that asks for a resource and handles the tap that gives some. UpdateViews
 * fills the row from Info() and the warehouse, while a tap runs SendResource, whose answer changes
 * Info() and leads through a short delay to OnResourceSent, which repaints the slider and the
 * buttons. isGiving spans that whole time and keeps the button from taking a second tap. The delay
 * and the fade have the row as their target, so Clear can stop both.
 */
#include "clans/chat_ui/rows/resource_request_message.h"

#include "clans/chat_ui/feed/chat_commands.h"
#include "clans/core/localization_keys.h"
#include "clans/core/modules/warehouse.h"
#include "engine/core/text.h"
#include "engine/ui/ui_tweens.h"
#include "framework/localization/localization_feature.h"

namespace Tovaru::Clans {

namespace {
constexpr float kGiftStep = 0.2f;
}

GameCore::StateButtonLoaderAnimator& ResourceRequestMessage::Loader() const {
  return activeButton->GetObject().Get<GameCore::StateButtonLoaderAnimator>();
}

void ResourceRequestMessage::OnFirstInject() {
  OnTap(*activeButton, [this] { SendResource(); });
}

void ResourceRequestMessage::Clear() {
  Message::Clear();
  // A delayed OnResourceSent would otherwise still run after the row has been cleared, and a
  // leftover isGiving would keep the next request's button disabled.
  engine::Tween::KillAll(*this);
  isGiving = false;
}

// A loader that is switched off calls nobody.
void ResourceRequestMessage::OnActivated() {
  // A row without an item has nothing to paint, and UpdateButtons dereferences Item().
  if (!Item()) return;
  UpdateSlider();
  UpdateButtons(false);
}

void ResourceRequestMessage::UpdateViews() {
  ShowResource();
  UpdateSlider();
  UpdateButtons(false);
  const Warehouse* warehouse = State().Warehouse();
  // Without a warehouse the offered gift is 0.
  const std::string gift =
      Commands().AmountToPrettyString(warehouse ? warehouse->CalculateGiveDonationAmount(Info()) : 0);
  // Both labels carry the same text, so the fade from one button to the other does not change the
  // words.
  for (const auto& label : {giveButtonText, inactiveText})
    label->SetKey(LocalizationKeys::resourceRequestSendButton, gift);
  // The plain look comes first, so a reused row does not keep the last warning while the answer is
  // awaited. After the query it could wipe an answer that came at once.
  ShowCraft({});
  State().Game()->GetInGameResourceDependInfo(Info().resourceType, Info().resourceId,
                                              int32_t(detailImages.size()),
                                              WhileBound([this](const auto& craft) { ShowCraft(craft); }));
  ShowAuthor(author);
}

void ResourceRequestMessage::ShowResource() {
  const Warehouse* warehouse = State().Warehouse();
  const auto resource =
      warehouse ? warehouse->GetResourceWithTypeById(Info().resourceType, Info().resourceId) : std::nullopt;
  resource ? resourceImage->SetSprite(resource->icon).Forget() : resourceImage->Clear();
  resourceNameText->SetText(resource ? engine::ToUpper(GameCore::Localize(resource->nameKey.Text())) : "");
}

void ResourceRequestMessage::UpdateSlider() {
  // A goal of about 0 gives an empty slider instead of a division by zero.
  slider->SetShare(std::abs(Info().value) < 0.001 ? 0 : float(Info().CurrentValue / Info().value));
  resourceCountText->SetText(Commands().AmountToPrettyString(Info().CurrentValue) + " / " +
                             Commands().AmountToPrettyString(Info().value));
}

void ResourceRequestMessage::UpdateButtons(bool fades) {
  const Warehouse* warehouse = State().Warehouse();
  const bool isOwn = Item()->playerId == Commands().CurrentPlayerId();
  // One's own request and a complete one can't be given to, nor can one that the warehouse
  // refuses.
  const bool canGive = !isOwn && warehouse && warehouse->CanDonate(Info().requestId) && !IsComplete() &&
                       warehouse->IsAvailableResource(Info().resourceType, Info().resourceId);
  dataContainerLayout->SetMin({-1, isOwn ? minDataContainerHeight : maxDataContainerHeight});
  // During a gift the button stays visible but takes no taps.
  activeButton->SetInteractable(canGive && !isGiving);

  auto& active = activeButton->GetObject().Get<engine::ui::Group>();
  // canGive and isOwn are copied because the sequence calls this after UpdateButtons has returned.
  auto show = [=, this, &active] {
    active.GetObject().SetActive(canGive);
    inactiveButton->GetObject().SetActive(!canGive && !isOwn);
  };
  // A fade still running would go on changing the alphas set below and switch the buttons by
  // outdated values.
  change.Kill();
  // Only a visible active button that has to go is faded: 0.2 s out, the swap, then 0.2 s in for
  // the inactive one.
  fades = fades && !canGive && active.GetObject().IsSwitchedOn();
  active.SetAlpha(1);
  inactiveButton->SetAlpha(fades ? 0 : 1);
  if (!fades) return show();
  change = engine::Sequence()
               .Append(Fade(active, 0, kGiftStep))
               .Call(show)
               .Append(Fade(*inactiveButton, 1, kGiftStep).SetEase(engine::Ease::InQuad))
               .SetRealTime()
               .SetTarget(*this);
}

void ResourceRequestMessage::ShowCraft(const GameCore::Adapters::Resources::ResourceDependInfo& craft) {
  const bool warns = craft.HasText() || craft.HasSprites();
  const bool showsIcons = craft.HasSprites() && !detailImages.empty();
  ground.Load(*this, warns ? warningBgName : regularBgName, [this](GameCore::SpriteRequest::Sprite sprite) {
    if (sprite) activeButton->GetObject().Get<engine::ui::Image>().SetSprite(sprite);
  });
  giveButtonText->SetColor(warns ? warningTextGiveButtonColor : regularTextGiveButtonColor);
  craftContent->GetObject().SetActive(warns);
  if (!warns) return;

  showsIcons ? craftTitleText->SetKey(LocalizationKeys::resourceCraftTitle)
             : craftTitleText->SetText(craft.text);
  engine::ui::Padding padding = craftContent->GetPadding();
  padding.right = showsIcons ? 0 : craftContentRightOffset;
  craftContent->SetPadding(padding);
  craftIconsContainer->SetActive(showsIcons);
  for (size_t i = 0; i < detailImages.size(); ++i) {
    // With three views and two sprites the third view is hidden; sprites beyond the last view are
    // not shown.
    detailImages[i]->GetObject().SetActive(i < craft.sprites.size());
    if (i < craft.sprites.size()) detailImages[i]->SetSprite(craft.sprites[i]).Forget();
  }
}

void ResourceRequestMessage::SendResource() {
  isGiving = true;
  activeButton->SetInteractable(false);
  Loader().StartLoadingAnimation();
  Commands().SendResource(Info(), WhileBound([this](const std::optional<ResourceTransition>& gift) {
                            // Without a value the gift failed, and the amounts stay as they were.
                            if (gift) Info().ApplyTransition(*gift);
                            engine::Tween::After(
                                kGiftStep, [this, success = gift.has_value()] { OnResourceSent(success); })
                                .SetRealTime()
                                .SetTarget(*this);
                          }));
}

void ResourceRequestMessage::OnResourceSent(bool success) {
  // Has to precede finish, since UpdateButtons reads it.
  isGiving = false;
  const auto finish = WhileBound([this] {
    UpdateSlider();
    UpdateButtons(true);
    if (IsComplete()) Commands().ReloadFeed();
  });
  // A loader that isn't running would not call finish, so it is called directly.
  if (!Loader().LoadingStarted()) return finish();
  Loader().StopLoadingAnimation(0, success, GameCore::OnStoppedBehaviour::Reset, finish);
}

}  // namespace Tovaru::Clans
