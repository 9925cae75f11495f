/*
 * Shows the presents a player has received as a row of award views inside a notice. The alert view
 * sets its texts and background from the payload and the configuration, then hands both to the
 * spawner, which creates one view for each configured award that the payload contains. Once the
 * frame has laid out the row, a row too wide for its parent is moved to its beginning. The
 * registration at the end ties the bonus alerts to their templates.
 */
#include "framework/ui/alert_views/awards.h"

#include "engine/ui/scroll_view.h"
#include "foundation/base/native_utils.h"
#include "framework/ui/alert_views/notice_controllers.h"
#include "framework/ui/widgets/sprite_views.h"

namespace Tovaru::GameCore::Features::Alerts {

namespace {

// Lists what was received, and begins at the first one where it is too much for the row.
class AwardsSpawnController final : public engine::Component {
 public:
  void Inject(const AwardsConfig& config, const RewardDataContainer& container) {
    // The configuration sets the order and decides what can appear: an award in the container
    // whose id is not listed there gets no view.
    for (const AwardData& listed : config.awardsDataList) {
      const RewardAdditionalData* received = container.GetAdditionalData(listed.id);
      if (!received) continue;
      engine::Object& view = engine::Instantiate(config.GetData(listed.id)->view, awardsRoot.Get());
      view.Get<BaseAwardObject>().SetData(listed.id, *received);
    }
    // Started after the loop because the width it measures comes from the views just added.
    StartRoutine(ShowTheFirst());
  }

  static void Fields(auto& self, auto& field) {
    field("scrollRect", self.scrollRect);
    field("awardsRoot", self.awardsRoot);
  }

 private:
  engine::Routine ShowTheFirst() {
    co_await engine::EndOfFrame();  // when the row has its width
    engine::RectTransform& row = scrollRect->Content()->Rect();
    // A row that fits keeps the position it has.
    if (row.Local().width <= scrollRect->Content()->Parent()->Rect().Local().width) co_return;
    // Half the size delta brings the left end into view: a row of 1200 moves to x 600, with y
    // unchanged.
    row.SetAnchoredPosition({row.SizeDelta().x / 2, row.AnchoredPosition().y});
  }

  engine::Ref<engine::ui::ScrollView> scrollRect;
  engine::Ref<engine::Object> awardsRoot;
};

// Shows what the player has received as a present.
class AwardAlertController final : public NoticeAlertControllerOf<BonusAlert> {
 public:
  void InjectData() {
    const AwardsConfig& config = alerts->Config().awardsConfig;
    title->SetKey(Payload().Content.TitleKey);
    text->SetKey(Payload().Content.TextKey);
    backgroundView->SetSprite(config.backgroundImage).Forget();
    awardsSpawnController->Inject(config, Payload().Content.DataContainer);
  }

  static void Fields(auto& self, auto& field) {
    NoticeAlertController::Fields(self, field);
    field("title", self.title);
    field("text", self.text);
    field("backgroundView", self.backgroundView);
    field("awardsSpawnController", self.awardsSpawnController);
  }

 private:
  // The back key does not close the notice, so a present cannot be dismissed unseen that way.
  void ProcessBackPress() override {}

  engine::Ref<engine::ui::Label> title, text;
  engine::Ref<AddressableSpriteView> backgroundView;
  engine::Ref<AwardsSpawnController> awardsSpawnController;
};

}  // namespace

void DeclareAwardAlerts() {
  auto& types = engine::The<engine::ComponentTypes>();
  types.Add<AwardsSpawnController>("AwardsSpawnController");
  types.Add<AwardAlertController>("AwardAlertController");
  // InjectData is named here because this view must be filled from its alert; the restart notice
  // below does with the plain notice controller.
  engine::The<AlertViews>().Add<BonusAlert>("awardAlertTemplate", &AwardAlertController::InjectData);
  engine::The<AlertViews>().Add<BonusRestartAlert, NoticeAlertController>("bonusRestartTemplate");
}

}  // namespace Tovaru::GameCore::Features::Alerts
