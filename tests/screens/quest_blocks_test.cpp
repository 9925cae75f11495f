/*
 * Registers samples of the quest blocks, upright and wide, and of the alert that resets them. The
 * beforeStart functions switch the game to the framework's quests before it starts; without them
 * there would be no daily_pack block to rely on.
 */
#include "app/testing/other_games.h"
#include "framework/meta_ui/quests/quest_list.h"
#include "framework/ui/panels/core_screens.h"
#include "tests/screens/sample.h"

using namespace Tovaru::GameCore;
using app::TestPlayer;
using engine::The;
using Features::Quests::QuestsFeature;

namespace {

void ShowSomeProgress(app::PlayedGame& game) {
  QuestsFeature& quests = The<QuestsFeature>();
  const auto daily = quests.FindBlock("daily_pack")->ActiveQuests();
  // The first two daily quests get 5 and the others 2, so four quests would get 5, 5, 2, 2.
  for (size_t i = 0; i < daily.size(); ++i) quests.UpdateQuest(daily[i]->Id(), int64_t(i < 2 ? 5 : 2));
  quests.UpdateQuest("small", int64_t(1));
  Features::Screens::CoreScreens()->OpenFragment(Features::Screens::CoreFragmentKind::Quests);
  game.driver->Wait(2);
  // Taken only once the screen is open, so the screen has to follow the change. The block needs at
  // least one active quest.
  quests.TakeReward(daily[0]);
}

void UseLandscapeQuests() {
  app::UseFrameworkQuests();
  app::TurnOnItsSide();
  app::ChangeFeature("screens", [](engine::Json& record) {
    record.At("coreScreens").At("coreFragments").Set("quests", "quest_blocks/screen_landscape");
  });
}

}  // namespace

SCREEN(QuestBlocks, "quest_blocks/screen", .players = {TestPlayer::PastTutorial},
       .beforeStart = app::UseFrameworkQuests) {
  ShowSomeProgress(game);
}
SCREEN(QuestBlocksWide, "quest_blocks/screen_landscape", .players = {TestPlayer::PastTutorial},
       .beforeStart = UseLandscapeQuests, .isLandscape = true) {
  ShowSomeProgress(game);
}
SCREEN(QuestBlockReset, "quest_blocks/reset", .players = {TestPlayer::PastTutorial},
       .beforeStart = app::UseFrameworkQuests) {
  Features::Quests::ShowResetQuestsAlert(The<QuestsFeature>().FindBlock("daily_pack"));
}
