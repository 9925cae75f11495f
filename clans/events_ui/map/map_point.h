#pragma once
#include "clans/events/versus/standings.h"
#include "clans/events/versus/versus_event.h"
#include "engine/render/particles.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "framework/backend/profile_ui/predefined_icon_view.h"
#include "framework/ui/widgets/shown_copies.h"

namespace Tovaru::Clans {

// The building of one type of points. A game may derive its own.
class VersusEventPointViewController : public engine::Component {
 public:
  virtual void Initialize(const IVersusEventMapPoint& point) { mapPoint = &point; }

 protected:
  const IVersusEventMapPoint* mapPoint = nullptr;
};

// One point of the map: how hard it is, who leads there, and whether it is locked.
class VersusEventPointController final : public engine::Component {
 public:
  static constexpr float kEffectDelay = 0.4f;  // the map has slid in by then

  void SetData(VersusEvent& shown, const IVersusEventMapPoint& point);
  void UpdateData();   // the event has data
  void UpdateTimer();  // so too
  void SetAdditionalContainerActive(bool on) { additionalContainer->SetActive(on); }
  void DropStars(int32_t count) const;  // into the clan's counter; 0 leaves their number to chance

  const IVersusEventMapPoint* MapPoint() const { return mapPoint; }  // none when the game does not know it
  const engine::Event<>& OnItemClick() const { return clicked; }

  static void Fields(auto& self, auto& field) {
    field("buttons", self.buttons, {.required = true});
    field("viewRoot", self.viewRoot);
    field("additionalContainer", self.additionalContainer);
    field("ribbonImage", self.ribbonImage);
    field("ribbonDecorImage", self.ribbonDecorImage, {.optional = true});
    field("pointText", self.pointText);
    field("difficultyMark", self.difficultyMarks.pattern);
    field("background", self.background);
    field("defaultColor", self.defaultColor);
    field("clanImage", self.clanImage);
    field("clanIconPlaceholder", self.clanIconPlaceholder);
    field("clanProgressPlaceholder", self.clanProgressPlaceholder);
    field("clanDivs", self.clanDivs, {.required = true});
    field("selectedClanDiv", self.selectedClanDiv);
    field("winParticle", self.winParticle);
    field("defeatParticle", self.defeatParticle);
  }

 private:
  void ShowLastBattle();
  void ShowBar(const PointBar& bar);
  engine::Color ColorOf(const std::string& clanId) const;
  int32_t Score() const { return event->Data() ? event->Data()->PointsScore.At(mapPoint->Id()) : 0; }

  std::vector<engine::Ref<engine::ui::Button>> buttons;
  engine::Ref<engine::Object> viewRoot, additionalContainer, clanIconPlaceholder, clanProgressPlaceholder;
  engine::Ref<engine::ui::Image> ribbonImage, ribbonDecorImage, background;
  engine::Ref<engine::ui::Label> pointText;
  ShownCopies<engine::ui::Image> difficultyMarks;
  engine::Color defaultColor = engine::kWhite;
  engine::Ref<GameServer::PredefinedIconView> clanImage;
  // The segments of the bar, each with a layout element: one for each clan, and one that marks the player's.
  std::vector<engine::Ref<engine::ui::Image>> clanDivs;
  engine::Ref<engine::ui::Image> selectedClanDiv;
  engine::Ref<engine::ParticleEmitter> winParticle, defeatParticle;

  engine::Ref<VersusEvent> event;
  const IVersusEventMapPoint* mapPoint = nullptr;
  engine::EventSource<> clicked;
};

// The land with its points on it. What can be seen of it never leaves its content's rectangle.
class VersusEventMapController final : public engine::Component {
 public:
  struct Point {
    int32_t id = 0;
    engine::Ref<VersusEventPointController> controller;

    static void Fields(auto& self, auto& field) {
      field("id", self.id, {.required = true, .min = 1});
      field("controller", self.controller);
    }
  };
  std::vector<Point> mapPoints;
  engine::Ref<engine::Object> content;

  static void Fields(auto& self, auto& field) {
    field("mapPoints", self.mapPoints, {.required = true});
    field("content", self.content);
  }
};

}  // namespace Tovaru::Clans
