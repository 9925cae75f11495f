/*
 * Registers samples of the registration panel, the profiles of the player and of a rival, and the
 * profile editor. Registration first loads a save that says the player is not registered, and one
 * sample fills the name up to its limit to see that it fits.
 */
#include "engine/core/text.h"
#include "engine/data/translations.h"
#include "framework/backend/game_server/game_server_feature.h"
#include "framework/core/tqgc.h"
#include "framework/ui/panels/core_screens.h"
#include "tests/screens/sample.h"

using namespace Tovaru;
using namespace GameCore::Features::Screens;
using app::TestPlayer;

namespace {
void OpenRegistrationPanel(app::PlayedGame& game) {
  // The state has to be replaced before the panel opens, so that the panel meets an unregistered
  // player.
  The<GameServer::GameServerFeature>().PrepareFromSave(engine::Json::Object({{"registered", false}}));
  CoreScreens()->OpenRegistration({});
  game.driver->Wait(0.6f);
}

// Ordinary words of exactly so many letters, in the language that is shown. Whatever a limit on letters lets
// in has to fit where it is shown.
std::string WordsOf(size_t letters) {
  const bool isRussian = The<engine::Translations>().Current().code == "ru";
  const std::string_view words =
      isRussian ? "Дружина вышла из замка утром " : "The knights left home at dawn ";
  std::string text;
  while (engine::Utf16Length(text) < letters) text += words;
  // Lengths count UTF-16 units, since a Cyrillic letter takes two bytes in UTF-8. The English
  // phrase has 30 units: for 40 letters it is added twice, making 60, and cut to 40. For 0 the
  // text stays empty.
  return std::string(engine::CutToUtf16(text, letters));
}
}  // namespace

SCREEN(Registration, "players/register", .players = {TestPlayer::Late}) { OpenRegistrationPanel(game); }
SCREEN(RegistrationNamed, "players/register", .players = {TestPlayer::Late}) {
  OpenRegistrationPanel(game);
  game.driver->Type(WordsOf(GameServer::PlayerValidationHelper::NicknameMaxLength));
}

SCREEN(OwnProfile, "players/profile", .players = {TestPlayer::Late}) {
  CoreScreens()->OpenFragment(PlayerFragmentKind::Player);
  game.driver->Wait(1);
}
SCREEN(RivalsProfile, "players/profile", .players = {TestPlayer::Late}) {
  CoreScreens()->OpenPlayerInfo("1064");
  game.driver->Wait(1);
}

SCREEN(EditProfile, "players/edit") {
  CoreScreens()->OpenFragment(PlayerFragmentKind::PlayerEdit);
  game.driver->Tap("EditController/NextButton");
}
