#pragma once
#include "game/core/configs/rewards.h"
#include "game/meta/skins/skin_item.h"

namespace Tovaru::Game {

class InvokerMethodsSkinState;
class ShopItem;
struct RigData;

// One look of the castle, for every screen that shows, sells or applies it. Each answer is that of the
// moment.
class CastleSkinItemViewModel final : public std::enable_shared_from_this<CastleSkinItemViewModel> {
 public:
  explicit CastleSkinItemViewModel(std::string commandId);

  const std::string& CommandId() const { return commandId; }
  const SkinViewItem* View() const { return view; }  // or none
  std::string GetTitle() const;
  std::string GetDesc() const;
  const RigData* GetRigDataIcon() const;  // or none
  AddressableSprites::AddressableSprite Icon() const;

  bool IsVisibleItem() const;  // the player can come by it
  bool IsAvailableSelect() const;
  bool IsAvailablePay() const;
  bool IsRealPay() const;
  bool IsSelected() const;

  ShopItem* GetShopItem() const;  // that sells it for real money, or none
  const CastleSkinReward* GetSkinReward(const BaseReward* reward) const;
  std::vector<SkinBonus> GetUpgradePercent() const;
  std::vector<SkinConditionText> GetDescCondition() const;  // while it is locked
  IExternalAction* GetExternalAction() const;               // the first that is available, or none

  void ApplySkin() const;
  void OpenAlert();  // the model has to be a shared one

  // Whether the alert may offer the way to where a condition can be met.
  bool UseAction() const { return useAction; }
  void SetActionState(bool isOffered) { useAction = isOffered; }

  void ScrollSelect() { touched.Raise(commandId); }
  const engine::Event<const std::string&>& OnScrollSelect() const { return touched; }  // its card was touched

 private:
  const SkinItem* Skin() const;  // none for a default look
  std::string RigId() const;     // only with a view

  std::string commandId;
  InvokerMethodsSkinState& invoker;
  const SkinViewItem* view = nullptr;
  bool useAction = true;
  engine::EventSource<const std::string&> touched;
};

const SkinCollection* FindSkinCollection();

}  // namespace Tovaru::Game
