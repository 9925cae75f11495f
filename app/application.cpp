/*
 * Registers the game's controller type with the framework and, at the start, covers the screen
 * before it opens the root scene; LaunchGame later shows the first page and removes that cover.
 */
#include "app/application.h"

#include "app/first_page.h"
#include "foundation/fake_game_adapter.h"
#include "framework/app/app_controller.h"
#include "framework/app/declare.h"

namespace app {

using Tovaru::GameCore::Adapters::FakeGameAdapter;

namespace {

constexpr const char* kCover = "Starting";  // hides the screen until the first page brings its own cover

class Application final : public Tovaru::GameCore::AppController {
 protected:
  engine::Task<Tovaru::AsyncResultOf<IGameAdapter*>> InitGame() override {
    player.playerId = "";  // nobody has registered here
    co_return &player;
  }
  void LaunchGame() override {
    ShowFirstPage().Forget();
    // Comes after ShowFirstPage, which brings a cover of its own. This one is found by its name
    // alone, and having none is no error.
    if (engine::Object* cover = engine::The<engine::Scenes>().FindByPath(kCover)) cover->Destroy();
  }

 private:
  FakeGameAdapter player;
};

}  // namespace

void DeclareApplication() {
  Tovaru::GameCore::DeclareFramework();
  engine::The<engine::ComponentTypes>().Add<Application>("AppController");
}

void StartApplication() {
  engine::Object& cover = engine::Instantiate("loading");
  cover.SetName(kCover);
  engine::Instantiate("root");
}

}  // namespace app
