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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("title", self.title, {.required = true});
  }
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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("list", self.list, {.required = true});
    field("back", self.back, {.required = true});
  }

 private:
  void Bind(engine::ui::ListRow& row) const {
    const std::string& id = maps->locations[size_t(row.Index())].id;
    row.Get<LocationRow>().title->SetKey("LOCATION_" + id, id);
  }

  LazyInject<MapsDataConfig> maps;
  engine::Ref<engine::ui::RecyclingList> list;
  engine::Ref<engine::ui::Button> back;
};

}  // namespace Tovaru::Game
