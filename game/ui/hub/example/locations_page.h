/*
 * A page with a back button and a list that shows one row for each location of the maps config.
 * Init gives the list two callbacks, one that counts the locations and one that fills a row by its
 * index, so the page keeps no copy of the data.
 */
#pragma once
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/recycling_list.h"
#include "framework/router/rout_container.h"
#include "game/core/configs/wave_config.h"

namespace Tovaru::Game {

// A row of the list below.
struct LocationRow final : engine::Component {
  engine::Ref<engine::ui::Label> title;

  static void Fields(auto& self, auto& field) { field("title", self.title); }
};

// The page that content/README.md quotes. Nothing in the game opens it.
class LocationsPage final : public Managers::Router::UICanvas {
 public:
  engine::Task<> Init() override {
    co_await UICanvas::Init();
    disp += OnBack().Subscribe([this] { GoBack(); });
    disp += back->OnClick().Subscribe([this] { GoBack(); });
    list->SetSource({.count = [this] { return int32_t(maps->locations.size()); },
                     .bind = [this](engine::ui::ListRow& row) { Bind(row); }});
  }

  static void Fields(auto& self, auto& field) {
    field("list", self.list);
    field("back", self.back);
  }

 private:
  void Bind(engine::ui::ListRow& row) const {
    // The index is not checked here, so it must stay below the count that Init's callback returns.
    const std::string& id = maps->locations[size_t(row.Index())].id;
    // The id "forest" gives the key "LOCATION_forest", with "forest" itself as the second
    // argument.
    row.Get<LocationRow>().title->SetKey("LOCATION_" + id, id);
  }

  LazyInject<MapsDataConfig> maps;
  engine::Ref<engine::ui::RecyclingList> list;
  engine::Ref<engine::ui::Button> back;
};

}  // namespace Tovaru::Game
