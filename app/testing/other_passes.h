/*
 * Offers battle passes and screen layouts of another game. Passes are changed in a copy of the
 * default list, which joins the content as a file of its own, and the feature record is then
 * pointed at it. Layouts are changed through the queued feature records.
 */
#pragma once
#include "app/testing/other_games.h"
#include "foundation/base/di.h"
#include "framework/core/battle_passes.h"

// For `beforeStart`: passes and layouts that this game does not have.

namespace app {

// Changes the first pass of the file, which the late player has running.
inline void ChangeFirstPass(const std::function<void(engine::Json&)>& change) {
  // Reads and changes the list at once, so a reference to the function will do; only the switch of
  // the file name waits in the queue.
  auto& content = engine::The<engine::Content>();
  engine::Json file = content.ReadJson("config/remote/battle_pass_defaults.json");
  engine::Json passes = engine::Json::List();
  for (engine::Json pass : file["battle_pass_list"].AsList()) {
    // The new list is empty only at the first pass; the others are carried over as they are, in
    // order.
    if (passes.Size() == 0) change(pass);
    passes.Add(std::move(pass));
  }
  file.Set("battle_pass_list", std::move(passes));
  using Files = std::map<std::string, std::string>;
  content.Add(std::make_shared<Files>(Files{{"config/remote/other_passes.json", file.Write()}}));
  ChangeFeature("battle_pass",
                [](engine::Json& record) { record.Set("paramsFileName", "other_passes.json"); });
}

// Of 14 days and one more to close.
inline void UseSeasonPass() {
  ChangeFirstPass([](engine::Json& pass) {
    pass.Set("type", 2);
    pass.Set("end_time", 86400);
    pass.Set("win_count_to_complete", 10);
    pass.Set("hard_currency_complete_price", 100);
    pass.Set("attack_timer", 600);
  });
}

inline void UseWideTracks() {
  TurnOnItsSide();
  // Works from the inside out on copies: a list is taken from the screens, changed and put back,
  // and at last the screens go back into the record.
  ChangeFeature("screens", [](engine::Json& record) {
    engine::Json screens = record["coreScreens"];
    const auto replace = [&](const char* list, const char* name, const char* address) {
      engine::Json templates = screens[list];
      templates.Set(name, address);
      screens.Set(list, std::move(templates));
    };
    replace("corePanels", "dailyLoginPanel", "daily_login/panel_wide");
    replace("coreFragments", "battlePass", "passes/pass_wide");
    record.Set("coreScreens", std::move(screens));
  });
}

inline Tovaru::GameCore::Features::BattlePass::IBattlePassInstance& PassWithId(int32_t id) {
  using namespace Tovaru::GameCore;
  return Tovaru::Needed(engine::The<Features::BattlePass::IBattlePasses>().GetBattlePassInstance(id));
}

}  // namespace app
