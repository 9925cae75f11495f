/*
 * Shows clans in rows, with their place, score and marks, and keeps the crest of the player's own
 * clan up to date. A row's SetData stores the values and UpdateViews writes them out, ending with
 * the marks, whose moving parts it takes away; SetData of the marks therefore has to follow that
 * of the row. The crest is driven by events instead: one for a change of clan, one for updates
 * within it.
 */
#include "clans/widgets/parts/clan_blocks.h"

#include "clans/core/model/validate_helper.h"
#include "clans/widgets/parts/sliding_views.h"
#include "engine/core/format.h"
#include "engine/render/rich_text.h"
#include "framework/localization/localization_feature.h"
#include "framework/ui/widgets/countries.h"

namespace Tovaru::Clans {

// ---- The marks ----

void ClanBlockMarkController::SetData(bool isOwn, bool canJoin, bool canShowUserMark) {
  isUserClan = isOwn;
  canJoinClan = canJoin;
  UpdateViews();
  if (!canShowUserMark) return;
  ShowUserCanJoinClanMark(true);
  ShowUserClanMoveMark();
}

void ClanBlockMarkController::UpdateViews() {
  userCanJoinClanMarker->SetActive(canJoinClan);
  if (playerClanMarker) playerClanMarker->SetActive(isUserClan);
  // Calls SlideMark itself, as MoveOwnMark does nothing when isUserClan is false and would leave
  // the mark of the clan shown before.
  if (playerMark) SlideMark(*playerMark, false, true);  // also when the row has shown the own clan before
  HideUserCanJoinClanMark(true);
}

void ClanBlockMarkController::MoveOwnMark(bool in, bool force) {
  if (isUserClan && playerMark) SlideMark(*playerMark, in, force);
}

void ClanBlockMarkController::MoveJoinMark(bool in, bool force) {
  if (movingMarker && userCanJoinClanMoveMark) SlideMark(*userCanJoinClanMoveMark, in, force);
}

// ---- The block ----

void ClanBlockViewController::SetData(ClanPtr shown, int64_t itsPlace, double itsScore) {
  clan = std::move(shown);
  place = itsPlace;
  score = itsScore;
  UpdateViews();
}

void ClanBlockViewController::UpdateViews() {
  // Without a clan nothing is touched, and the row keeps what it showed.
  if (!clan) return;
  const ClanCore& core = *Core();
  titleText->SetText(engine::Literal(clan->Title));
  iconView->SetIcon(clan->Icon, &core.ClanIcons());
  ShowPlace();
  scoreImage->SetSpritePack(&core.FullSettings().scoreIconPack);
  scoreText->SetText(engine::Format("{0:0.#}", score));
  userAmountText->SetText(engine::Format("{0}/{1}", clan->Amount, clan->Capacity));
  privacyMarker->SetActive(!clan->IsPublic);
  if (countryText) countryText->SetText(engine::Literal(GameCore::Localize(clan->Country)));
  if (countryFlag)
    countryFlag->SetSprite(engine::The<GameCore::CountriesContainer>().Flag(clan->Country)).Forget();
  if (clanBlockMarkController) clanBlockMarkController->UpdateViews();
}

void ClanBlockViewController::ShowPlace() {
  for (size_t i = 0; i < medals.size(); ++i) medals[i]->SetActive(place == int64_t(i) + 1);
  // With three medals, place 2 shows the second and hides the number, while 0 or 4 shows the text
  // and no medal.
  placeText->GetObject().SetActive(place < 1 || place > int64_t(medals.size()));
  placeText->SetText(ValidateHelper::PlaceToString(place));
}

// ---- Small ones ----

void PlayerClanIconController::OnStarted() {
  const ClanCore* core = Core();
  if (!core) return;
  bag += core->State().OnClanChanged().Subscribe([this](const ClanPtr& clan) { Follow(clan); });
  // Shows the clan of this moment without waiting for a change.
  Follow(core->State().Clan());
}

void PlayerClanIconController::Follow(const ClanPtr& clan) {
  auto& view = GetObject().Get<GameServer::PredefinedIconView>();
  // Ends the old subscription before the null check, so that updates of a clan that was left no
  // longer set the icon.
  updates.End();
  if (!clan) return view.ClearIcon();
  auto show = [&view, shown = clan.get()] { view.SetIcon(shown->Icon, &Core()->ClanIcons()); };
  updates = clan->OnUpdated().Subscribe(show);
  show();
}

void CountryTopView::SetView(const AddressableSprites::AddressableSprite& flag,
                             std::optional<std::string> countryName) {
  image->SetSprite(flag).Forget();
  // Without a name the label keeps its last text.
  if (countryName && countryNameText) countryNameText->SetText(*countryName);
}

}  // namespace Tovaru::Clans
