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

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("buttons", self.buttons, {.required = true});
    field("viewRoot", self.viewRoot, {.required = true});
    field("additionalContainer", self.additionalContainer, {.required = true});
    field("ribbonImage", self.ribbonImage, {.required = true});
    field("ribbonDecorImage", self.ribbonDecorImage);
    field("pointText", self.pointText, {.required = true});
    field("difficultyMark", self.difficultyMarks.pattern, {.required = true});
    field("background", self.background, {.required = true});
    field("defaultColor", self.defaultColor);
    field("clanImage", self.clanImage, {.required = true});
    field("clanIconPlaceholder", self.clanIconPlaceholder, {.required = true});
    field("clanProgressPlaceholder", self.clanProgressPlaceholder, {.required = true});
    field("clanDivs", self.clanDivs, {.required = true});
    field("selectedClanDiv", self.selectedClanDiv, {.required = true});
    field("winParticle", self.winParticle, {.required = true});
    field("defeatParticle", self.defeatParticle, {.required = true});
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

    template <class Self, class Visitor>
    static void Fields(Self& self, Visitor& field) {
      field("id", self.id, {.required = true, .min = 1});
      field("controller", self.controller, {.required = true});
    }
  };
  std::vector<Point> mapPoints;
  engine::Ref<engine::Object> content;

  template <class Self, class Visitor>
  static void Fields(Self& self, Visitor& field) {
    field("mapPoints", self.mapPoints, {.required = true});
    field("content", self.content, {.required = true});
  }
};

}  // namespace Tovaru::Clans
