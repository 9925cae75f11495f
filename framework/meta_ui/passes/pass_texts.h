#pragma once
#include "engine/ui/label.h"
#include "framework/core/battle_pass_look.h"
#include "framework/core/battle_passes.h"
#include "framework/ui/widgets/sprite_views.h"

// What the screen of a pass and its alerts all show.
namespace Tovaru::GameCore::Features::BattlePass {

class SeasonBattlePassInstance;

std::string PassTimeText(int64_t seconds);                        // "3d 04:05:06", or that it has ended
int64_t SecondsOfPeriod(const SeasonBattlePassInstance& season);  // of the main one, then of the closing one
std::string SeasonDescription(const SeasonBattlePassInstance& season);

// The label follows the store for as long as the subscription lives.
[[nodiscard]] engine::Subscription ShowPassPrice(engine::ui::Label& label, const IBattlePassInstance& pass);
void ShowHardCurrencyIcon(SpritePackView& view);

using PassPicture = const IBattlePassMainViewConfig::Picture& (IBattlePassMainViewConfig::*)() const;
void ShowPassPicture(AddressableSpriteView& view, const IBattlePassInstance& pass, PassPicture which);
void ShowEmblem(AddressableSpriteView& view, const IBattlePassInstance& pass, bool isPaid);

}  // namespace Tovaru::GameCore::Features::BattlePass
