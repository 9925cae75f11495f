#include "app/application.h"

#include "app/first_page.h"
#include "foundation/fake_game_adapter.h"
#include "framework/app/app_controller.h"
#include "framework/app/declare.h"

namespace app {

using Tovaru::GameCore::Adapters::FakeGameAdapter;

namespace {

class Application final : public Tovaru::GameCore::AppController {
 protected:
  engine::Task<Tovaru::AsyncResultOf<IGameAdapter*>> InitGame() override {
    player.playerId = "";  // nobody has registered here
    co_return &player;
  }
  void LaunchGame() override { ShowFirstPage().Forget(); }

 private:
  FakeGameAdapter player;
};

}  // namespace

void DeclareApplication() {
  Tovaru::GameCore::DeclareFramework();
  engine::The<engine::ComponentTypes>().Add<Application>("AppController");
}

void StartApplication() {
  ShowLoading();
  engine::Instantiate("root");
}

}  // namespace app
