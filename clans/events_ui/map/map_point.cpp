/*
 * Draws one point of the versus map: its marks, its leader, the bar of the clans' shares and its
 * ribbon. SetData comes first, as it stores the event and the point that the other methods read
 * without a check. UpdateData redraws from the event's data, which must be loaded by then.
 * UpdateTimer redoes only the ribbon, and the map also calls it on each frame.
 */
#include "clans/events_ui/map/map_point.h"

#include "clans/core/clan_core.h"
#include "clans/widgets/extras/clan_drops.h"
#include "engine/core/format.h"

namespace Tovaru::Clans {

void VersusEventPointController::SetData(VersusEvent& shown, const IVersusEventMapPoint& point) {
  event = &shown;
  mapPoint = &point;
  pointText->SetText(engine::ToText(point.Id()));
  for (const auto& button : buttons) bag += button->OnClick().Subscribe([this] { clicked.Raise(); });
  if (const std::string look = shown.EventViewConfig().pointObjects.Find(point.Type()); !look.empty())
    engine::Instantiate(look, viewRoot.Get()).Get<VersusEventPointViewController>().Initialize(point);
  engine::Tween::After(kEffectDelay, [this] { ShowLastBattle(); }).SetRealTime().SetTarget(*this);
}

void VersusEventPointController::ShowLastBattle() {
  const VersusEventInfo::Attack last = event->State().Info->LastAttackedPointStatus;
  // Each point runs this after the delay, but only the one attacked last goes on.
  if (last.Id != mapPoint->Id()) return;
  (last.Win ? winParticle : defeatParticle)->Play();
  if (last.Win && event->TakeStarsToShow()) DropStars(Score());
}

void VersusEventPointController::DropStars(int32_t count) const {
  constexpr int32_t kMostStars = 50;
  // Without a drop system nothing falls. The count is held between 0 and 50, so a score of 70
  // drops 50.
  if (auto* drops = Drops::FindDropSystem())
    drops->DropItem(VersusEventStarGameDropItemData(viewRoot->Position()), nullptr, nullptr, kMostStars,
                    std::clamp(count, 0, kMostStars));
}

void VersusEventPointController::UpdateData() {
  constexpr int32_t kMostMarks = 10;
  difficultyMarks.Clear();
  // A score of 14 gives 10 marks.
  for (int32_t i = 0; i < std::min(Score(), kMostMarks); ++i) difficultyMarks.Add();

  const PointBar bar = BarOf(*event->Data(), mapPoint->Id());
  const Clan* leader = bar.leader ? event->Data()->FindClan(bar.segments[*bar.leader].clanId) : nullptr;
  clanImage->GetObject().SetActive(leader != nullptr);
  if (leader) clanImage->SetIcon(leader->Icon, &event->Core().ClanIcons());
  clanIconPlaceholder->SetActive(!leader);
  clanProgressPlaceholder->SetActive(!leader);
  background->SetColor(leader ? ColorOf(leader->Id) : defaultColor);
  ShowBar(bar);
  UpdateTimer();
}

void VersusEventPointController::ShowBar(const PointBar& bar) {
  for (const auto& div : clanDivs) div->GetObject().SetActive(false);
  selectedClanDiv->GetObject().SetActive(false);
  for (const size_t index : bar.order) {
    const PointBar::Segment& segment = bar.segments[index];
    if (segment.stars <= 0 || index >= clanDivs.size()) continue;
    // The player's own clan takes the selected strip in place of its numbered one, but only when
    // the point has a leader.
    const bool isMarked = bar.leader && event->Core().State().IsUserClan(segment.clanId);
    engine::ui::Image& div = isMarked ? *selectedClanDiv : *clanDivs[index];
    div.SetColor(ColorOf(segment.clanId));
    div.GetObject().SetActive(true);
    div.GetObject().Get<engine::ui::LayoutElement>().SetFlexible({segment.share, 1});
    // Moved to the end one after another, the strips end up as in bar.order: for 2, 0, 1 strip 2
    // stands first.
    div.GetObject().SetSiblingIndex(SIZE_MAX);
  }
}

engine::Color VersusEventPointController::ColorOf(const std::string& clanId) const {
  return event->EventViewConfig()
      .FindClanColor(event->Data()->ClanColorIds.Of(clanId))
      .value_or(defaultColor);
}

void VersusEventPointController::UpdateTimer() {
  const VersusEventViewConfig& views = event->EventViewConfig();
  // A lock runs out with time and not with new data, hence the check on each frame. A locked
  // point, or a score for which no ribbon is found, gets the default one.
  const VersusEventMapRibbonElement* open =
      event->Battles().LockLeft(mapPoint->Id()) > 0 ? nullptr : views.FindRibbon(Score());
  const VersusEventMapRibbonElement& ribbon = open ? *open : views.defaultRibbon;
  ribbonImage->SetColor(ribbon.mainColor);
  if (ribbonDecorImage) ribbonDecorImage->SetColor(ribbon.decorColor);
}

}  // namespace Tovaru::Clans
