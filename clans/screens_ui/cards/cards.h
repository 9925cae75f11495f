#pragma once
#include "clans/screens_ui/landing/tab_bar.h"
#include "engine/ui/scroll_view.h"
#include "framework/ui/settings/settings_services.h"
#include "framework/ui/widgets/sprite_request.h"

namespace Tovaru::Clans {

// A strip of large buttons. An arrow at either end leads to the nearest marked card that is out of sight
// there.
class CardsListController final : public engine::Component {
 public:
  void Inject(ClanPanel& owner);
  void OnCardAdded(PanelLink& card);  // one that was made later
  void UpdateCards();

  static void Fields(auto& self, auto& field) {
    field("movePrevButton", self.movePrevButton);
    field("moveNextButton", self.moveNextButton);
    field("scroll", self.scroll);
  }

 private:
  void FindHiddenMarks();
  void MoveTo(const engine::Ref<engine::Object>& card);
  float LeftEdge(const engine::Object& card) const;  // in the content

  engine::Ref<engine::ui::Button> movePrevButton, moveNextButton;
  engine::Ref<engine::ui::ScrollView> scroll;
  engine::Ref<ClanPanel> panel;
  std::vector<engine::Ref<PanelLink>> cards;
  engine::Ref<engine::Object> previous, next;
};

// Leads to the invites. Its mark counts the rewards that wait there.
class FriendsCard final : public ScreenLink<ClanFragmentKind::Invites> {
  void Validate() override { CountRewards(this).Forget(); }
  static engine::Task<> CountRewards(engine::Ref<FriendsCard> self);
};

// Leads to the maker's page in the store.
class StorePageCard final : public PanelLink {
  void OnInjected() override { GetObject().SetActive(Panel().Configuration().storePageEnabled); }
  void OnClick() override;
};

// Achievements or leaders of the platform's games service.
class GamesServiceCard final : public UnsupportedLink {
  void OnInjected() override { GetObject().SetActive(Panel().Configuration().gamesServiceEnabled); }
};

// Another game of the maker; marked until the player has looked at it.
class GameCard final : public PanelLink {
 public:
  void SetData(GameCore::Features::Settings::IGameBanners& banners, int32_t index);

  static void Fields(auto& self, auto& field) {
    field("icon", self.icon);
    field("loader", self.loader);
  }

 private:
  void OnClick() override;

  engine::Ref<engine::ui::Image> icon;
  engine::Ref<engine::ui::Group> loader;
  engine::Ref<GameCore::Features::Settings::IGameBanners> games;
  int32_t banner = 0;
  GameCore::SpriteRequest request;
};

// Puts a card for each of the other games in its own place in the strip.
class GamesCardsSetup final : public engine::Component {
 public:
  void OnStarted() override;

  static void Fields(auto& self, auto& field) {
    field("listController", self.listController);
    field("cardTemplate", self.cardTemplate, {.required = true});
    field("startIndex", self.startIndex, {.min = 0});
    field("count", self.count);
  }

 private:
  void SetUp(GameCore::Features::Settings::IGameBanners& games);

  engine::Ref<CardsListController> listController;
  std::string cardTemplate;
  int32_t startIndex = 0, count = -1;  // below 0: all the rest
};

void DeclareClanCards();

}  // namespace Tovaru::Clans
