/*
 * Turns a currency into a request for flying icons. The picture is loaded first, then the request
 * goes to the drop system with a tag that tells where the icons land. Builders check the family as
 * well, because hub and battle use the same tags. Whatever is lacking on the way, be it a view,
 * picture, system or room, ends the flight quietly.
 */
#include "game/ui/kit/drops/flying_icons.h"

#include "engine/audio/play.h"
#include "foundation/base/logger.h"
#include "game/ui/kit/basics/pictures.h"

namespace Tovaru::Game {

using engine::Vec2;

namespace {

using IconSprite = engine::Asset<engine::Sprite>;

// The parameters are taken by value because the coroutine outlives the call that started it. The
// request is made only after loading, when the icon is there and the system has room.
engine::Task<> LoadAndDrop(CurrencyType currency,
                           std::function<std::optional<IconDropItem>(IconSprite)> request,
                           engine::Ref<Drops::DropItemReceiver> receiver, engine::CancelToken token,
                           engine::Ref<engine::Object> parent = {}) {
  const CurrencyView* view = FindCurrencyView(currency);
  if (!view || !Drops::FindDropSystem()) co_return;
  const engine::Task<IconSprite> loading = view->icon.LoadAsync();
  IconSprite icon;
  try {
    icon = co_await loading;
  } catch (const std::exception& error) {
    // A failed load is logged and leaves the icon empty, so the check below ends the flight and
    // the caller sees no exception.
    DebugUtils::Warning("DropIcons", error.what());
  }
  // Looked up again, as the system may have gone while the picture was loading. The token is also
  // read only now, so a bar that was disabled meanwhile gets no late icons.
  Drops::DropItemSystem* system = Drops::FindDropSystem();
  if (!icon || !system || !system->HasRoom() || token.IsCancelled()) co_return;
  if (const auto item = request(icon)) system->DropItem(*item, receiver.Get(), parent.Get());
}

}  // namespace

std::string DropSystemTags::Of(CurrencyType currency) {
  switch (currency) {
    case CurrencyType::Soft:
      return CurrencySoftReceiver;
    case CurrencyType::Hard:
      return CurrencyHardReceiver;
    case CurrencyType::Battle:
      return CurrencyBattleReceiver;
    case CurrencyType::Soft2:
      return CurrencyScrollReceiver;
    case CurrencyType::Keys:
      return CurrencyKeysReceiver;
    case CurrencyType::VersusStars:
      return CurrencyStarsReceiver;
    default:
      // Callers read the empty tag as "cannot be received"; AddReceiver returns null for it.
      return {};
  }
}

IconDropItem::IconDropItem(DropFamily family, std::string tag, IconSprite icon, Vec2 start, IconCount count)
    : family(family), icon(std::move(icon)) {
  // These fields belong to the base struct, so the initializer list cannot set them.
  dropTag = std::move(tag);
  globalPos = start;
  minItemsCount = count.min;
  maxItemsCount = count.max;
}

std::optional<IconDropItem> CreateDropItem(CurrencyType currency, IconSprite icon, Vec2 start,
                                           IconCount count) {
  using enum CurrencyType;
  // Having a tag is not enough: battle money and versus stars have one, yet make no hub icons.
  if (currency != Soft && currency != Hard && currency != Soft2 && currency != Keys) return std::nullopt;
  return IconDropItem(DropFamily::Hub, DropSystemTags::Of(currency), std::move(icon), start, count);
}

std::optional<IconDropItem> CreateBattleDropItem(CurrencyType currency, IconSprite icon, Vec2 start) {
  using enum CurrencyType;
  const bool isSeveral = currency == Soft2 || currency == Keys;
  if (!isSeveral && currency != Soft && currency != Hard && currency != Battle) return std::nullopt;
  // The Battle family keeps hub builders from serving this request, though the tag would suit
  // them.
  return IconDropItem(DropFamily::Battle, DropSystemTags::Of(currency), std::move(icon), start,
                      isSeveral ? IconCount{3, 5} : IconCount{});
}

engine::Task<> DropIcons(CurrencyType currency, Vec2 start, IconCount count,
                         engine::Ref<Drops::DropItemReceiver> receiver, engine::CancelToken token,
                         engine::Ref<engine::Object> parent) {
  // Captured by copy, since this runs after DropIcons has returned. The sound thus waits for the
  // picture too.
  const auto request = [=](IconSprite icon) {
    engine::audio::PlaySound("coins");
    return CreateDropItem(currency, std::move(icon), start, count);
  };
  return LoadAndDrop(currency, request, std::move(receiver), std::move(token), std::move(parent));
}

engine::Task<> DropBattleIcons(CurrencyType currency, Vec2 start,
                               engine::Ref<Drops::DropItemReceiver> receiver) {
  const auto request = [=](IconSprite icon) {
    return CreateBattleDropItem(currency, std::move(icon), start);
  };
  return LoadAndDrop(currency, request, std::move(receiver), {});
}

void CompleteFlyingIcons() {
  if (Drops::DropItemSystem* system = Drops::FindDropSystem()) system->ForceComplete();
}

bool AreIconsFlying() {
  const Drops::DropItemSystem* system = Drops::FindDropSystem();
  return system && system->AmountItems() > 0;
}

IconReceiver* AddReceiver(CurrencyType currency, engine::Object& object) {
  const std::string tag = DropSystemTags::Of(currency);
  auto* receiver = object.Find<IconReceiver>();
  if (!receiver && !tag.empty()) {
    receiver = &object.Add<IconReceiver>();
    // Added together with a new receiver only, so calling this again for the same object does not
    // stack the effect.
    object.Add<Drops::DropReceiveScaleFx>(*receiver);
  }
  // An object that is reused for a currency without a tag loses its old one; otherwise it would go
  // on catching the former currency's icons.
  if (receiver) receiver->SetDropTag(tag);
  return tag.empty() ? nullptr : receiver;
}

IconSprite IconBuilder::TakeSprite(const Drops::DropItemData& request) const {
  // Other kinds of drop data may come by here as well. They give an empty sprite, and TakeItem
  // then returns no view.
  const auto* item = dynamic_cast<const IconDropItem*>(&request);
  return item && item->family == family ? item->icon : IconSprite();
}

Drops::DropViewPtr IconBuilder::TakeItem(const Drops::DropItemData& request, engine::Object& parent) {
  const IconSprite icon = TakeSprite(request);
  return icon ? TakeIcon(icon, parent, size) : nullptr;
}

void DropContainer::Disable() {
  GetObject().SetActive(false);
  // This reaches the whole drop system, so icons that were started elsewhere land as well.
  CompleteFlyingIcons();
}

}  // namespace Tovaru::Game
