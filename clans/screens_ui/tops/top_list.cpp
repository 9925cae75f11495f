/*
 * Fetches the rankings page by page and binds them to a list view that the clan and player
 * controllers share. A page goes from LoadPage through Load into Append, and ShowEntries then
 * redraws the list and the marks of the own row. Reaching the end only shows the loader, whose
 * OnShow asks for the next page. LoadFirstPage raises serial, by which Load drops answers to
 * earlier choices.
 */
#include "clans/screens_ui/tops/top_list.h"

#include "clans/widgets/parts/clan_blocks.h"
#include "framework/backend/game_server/profile_cache.h"
#include "framework/backend/game_server/server_connection.h"

namespace Tovaru::Clans {

using engine::ui::ListRow;

// ---- What is wanted ----

TopListController::TopListController(ClanFragmentBase& screen, TopListView& view, TopTargetType target)
    : screen(screen),
      view(view),
      target(target),
      rowType(target == TopTargetType::Clans ? TopListView::ClanRow : TopListView::UserRow) {}

void TopListController::ShowRoot() {
  if (!std::exchange(isShown, true)) {
    whileShown += view.list->Scroll().OnMoved().Subscribe([this](engine::Vec2) { LookForEnd(); });
    whileShown +=
        view.list->GetObject().GetOrAdd<WheelListener>().OnTurnedDown().Subscribe([this] { LookForEnd(); });
    // loadedPages changes only when a page has arrived, so after page 2 fails it is still 1 and
    // page 2 is asked for again.
    whileShown += view.loader->OnShow().Subscribe([this] {
      if (isLoading) return;
      allLoaded ? view.loader->Hide() : Load(this, loadedPages + 1).Forget();
    });
    // A wheel reaches the new end before the loader has gone, and moves nothing there.
    whileShown += view.loader->OnHide().Subscribe([this] {
      // At the end of the list a failed page would otherwise be asked for over and over; so it
      // waits for the next scroll or turn of the wheel.
      if (!lastPageFailed) LookForEnd();
    });
  }
  ReloadTop();
}

void TopListController::HideRoot() {
  if (!std::exchange(isShown, false)) return;
  ++serial;
  // The raised serial makes a pending Load return before it clears this flag, and
  // CanChangeController would go on refusing.
  isLoading = false;
  whileShown.Clear();
  taps.clear();
}

// Compares after the fallback: if there is no Local top and World is shown already, nothing is
// loaded unless forced.
void TopListController::SwitchToType(TopType type, bool force) {
  const TopType next = HasTop(screen.State(), target, type) ? type : TopType::World;
  if (std::exchange(topType, next) != next || force) ReloadTop();
}

void TopListController::SwitchToDateType(DateType type) {
  if (std::exchange(dateType, type) != type) ReloadTop();
}

// Empties the list before asking, so that rows of the former top do not stand under the new
// choice. LoadFirstPage alone, as a search uses it, keeps the old rows until the answer comes.
void TopListController::ReloadTop() {
  if (!isShown) return;
  view.filters->ResetTopType(topType);
  ClearRows();
  LoadFirstPage();
}

// ---- Loading ----

void TopListController::LoadFirstPage() {
  ++serial;
  screen.ShowPageLoader();
  Load(this, 1).Forget();
}

void TopListController::LookForEnd() {
  constexpr float kNearEnd = 0.01f;
  if (isLoading || allLoaded || view.loader->IsWork()) return;
  // The position falls to 0 at the bottom: 0.005 counts as the end, 0.02 does not.
  if (view.list->Scroll().NormalizedPosition().y <= kNearEnd) view.loader->Show();
}

// The controller may be gone when the answer comes, hence the Ref, which is tested after the
// waits. If serial was 4 at the start and a new choice has made it 5, the answer is dropped and
// the flags are left to the newer load.
engine::Task<> TopListController::Load(engine::Ref<TopListController> self, int32_t page) {
  const uint32_t asked = self->serial;
  const float delay = self->ApplyDelay();
  self->isLoading = true;
  const AsyncResultOf<TopPage> loaded = co_await self->LoadPage(page);
  if (loaded.Success() && delay > 0) co_await engine::DelayUnscaled(delay);
  if (!self || self->serial != asked) co_return;

  self->isLoading = false;
  // Must be set before Hide, as the OnHide handler reads it.
  self->lastPageFailed = !loaded.Success();
  self->view.loader->Hide();
  if (!loaded.Success()) {
    if (page == 1) self->allLoaded = true;  // nothing can follow a page that is not there
    co_return self->OnPageFailed(loaded, page == 1);
  }
  if (page == 1) {
    // Rows from before a search may still be listed. This resets own too, so own is filled
    // afterwards.
    self->ClearRows();
    self->own = loaded.Result.own;
    self->screen.HidePageLoader();
  }
  self->loadedPages = page;
  self->Append(loaded.Result);
  // Stays last, because the clan list may start another first page from here.
  if (page == 1) self->OnFirstPage(loaded.Result);
}

void TopListController::OnFirstPage(const TopPage&) {
  view.recommendationsTitle->SetActive(false);
  view.findResultTitle->SetActive(false);
  view.noLocalClansAlert->SetActive(false);
}

void TopListController::OnPageFailed(const AsyncResult& failure, bool isFirst) {
  engine::LogInfo(engine::Format("Page load failed with code {0} - {1}", failure.ErrorCodeOrDefault(),
                                 failure.ErrorMessage.value_or("")));
  if (isFirst) screen.ShowPageError(failure, [this] { ReloadTop(); });
}

// ---- The rows ----

void TopListController::ClearRows() {
  entries.clear();
  own.reset();
  allLoaded = false;
  view.marks->Clear();
  // Count and type read the entries live, so a further page needs only a Reload. While more may
  // follow, a loader row stands behind the entries: 20 of them give a count of 21, and index 20 is
  // the loader.
  view.list->SetSource({
      .count = [this] { return int32_t(entries.size()) + (allLoaded ? 0 : 1); },
      .bind = [this](ListRow& row) { BindRow(row); },
      .type =
          [this](int32_t index) { return size_t(index) < entries.size() ? rowType : TopListView::LoaderRow; },
  });
}

void TopListController::Append(const TopPage& page) {
  entries.insert(entries.end(), page.entries.begin(), page.entries.end());
  allLoaded = page.isLast || page.entries.empty();
  ShowEntries();
}

// Runs after each page and when the player returns to the screen. Swapping in the state's record,
// for the own entry too, shows a renamed clan without a new request.
void TopListController::ShowEntries() {
  // The editor changes the state's record of the player's clan.
  const IState& state = screen.State();
  const auto follow = [&state](TopEntry& entry) {
    if (state.IsUserClan(entry.clan.get())) entry.clan = state.Clan();
  };
  std::ranges::for_each(entries, follow);
  if (own) follow(*own);
  view.list->Reload();
  if (!own) return;
  const int64_t place = own->place.value_or(0);
  const auto listed =
      std::find_if(entries.begin(), entries.end(), [&](auto& each) { return each.id == own->id; });
  // Of a clan further down only the place is known.
  const auto score = listed != entries.end() ? std::optional(listed->score) : std::nullopt;
  own->clan ? view.marks->SetClan(*own->clan, place, score)
            : view.marks->SetUser(*own->profile, place, own->score);
  if (listed != entries.end()) {
    view.marks->PointAt(int32_t(listed - entries.begin()));
  } else if (place > 0 && CanPointAhead()) {
    // The largest index stands for a row beyond those loaded so far.
    view.marks->PointAt(std::numeric_limits<int32_t>::max());
  }
}

void TopListController::BindRow(ListRow& row) {
  if (row.Type() != rowType) return;
  const TopEntry& entry = entries[size_t(row.Index())];
  Bind(row.GetObject(), entry, entry.place.value_or(row.Index() + 1), own && own->id == entry.id);
  // Rows are reused, so the new subscription replaces the one this row had. The entry is copied
  // because a further page may move the vector's elements.
  taps[&row] = row.Get<engine::ui::Button>().OnClick().Subscribe([this, entry] { OnSelected(entry); });
}

void TopListController::OnFocus() {
  if (isShown) ShowEntries();
}

// ---- Clans ----

namespace {

// Both parameters are taken by value so that they last through the wait. A failure keeps its error
// and skips convert.
template <class Answer, class Convert>
Reply<TopPage> AsPage(Reply<Answer> asking, Convert convert) {
  const AsyncResultOf<Answer> answer = co_await asking;
  if (!answer.Success()) co_return Failed<TopPage>(answer);
  co_return convert(answer.Result);
}

template <class ToEntry>
TopPage ListClans(const TopResponse& top, ToEntry toEntry) {
  TopPage page{.countries = top.countries};
  for (const ClanPtr& clan : top.Clans) page.entries.push_back(toEntry(clan));
  if (top.UserClan) page.own = toEntry(top.UserClan);
  return page;
}

TopPage ListTimeTop(const TopResponse& top) {
  return ListClans(top, [](const ClanPtr& clan) {
    return TopEntry{clan->Id, clan, {}, clan->TimeTopPlace, clan->TimeTopScore};
  });
}

TopPage ListFound(const std::vector<ClanPtr>& clans) {
  return ListClans({.Clans = clans}, [](const ClanPtr& clan) {
    return TopEntry{clan->Id, clan, {}, clan->WorldPlace, clan->Score};
  });
}

// These clans carry no place, so BindRow numbers them 1, 2, 3 by position. The own clan gets its
// world place, and marking the page as last keeps page 2 from being asked for.
TopPage ListRecommended(const TopResponse& top) {
  TopPage page = ListClans(top, [](const ClanPtr& clan) {
    return TopEntry{clan->Id, clan, {}, {}, clan->Score};
  });
  if (page.own) page.own->place = top.UserClan->WorldPlace;
  page.isLast = true;
  return page;
}

TopPage ListPlayers(const GameServer::UserTopResponse& top) {
  TopPage page;
  for (const auto& each : top.PlayersList) {
    const auto place = each.Place > 0 ? std::optional(each.Place) : std::nullopt;
    page.entries.push_back({each.PlayerId, {}, each.Profile, place, each.Score});
  }
  const auto& own = top.LocalUserInfo;
  // ShowEntries dereferences the own profile, so a missing one is made from the id alone.
  const GameServer::ProfilePtr profile =
      own.Profile ? own.Profile : std::make_shared<GameServer::PlayerProfile>(own.PlayerId);
  page.own = {own.PlayerId, {}, profile, own.Place, own.Score};
  return page;
}

}  // namespace

Reply<TopPage> ClanTopListController::LoadPage(int32_t page) {
  ClanCore& core = screen.Core();
  if (search) return AsPage(core.SearchClan(*search, page), &ListFound);
  if (topType == TopType::Recommendations)
    return recommendations ? Reply<TopPage>::Done(*recommendations)
                           : AsPage(core.GetRecommendedClans(), &ListRecommended);
  const std::string country =
      topType == TopType::Local ? HomeCountry(core.State(), TopTargetType::Clans) : "";
  return AsPage(core.GetTimeTop(page, GetTimeKey(dateType), country), &ListTimeTop);
}

void ClanTopListController::OnFirstPage(const TopPage& page) {
  const bool isEmpty = page.entries.empty(), recommends = topType == TopType::Recommendations;
  view.noLocalClansAlert->SetActive(isEmpty && topType == TopType::Local);
  view.findResultTitle->SetActive(search && !isEmpty);
  view.recommendationsTitle->SetActive(search ? isEmpty : recommends);
  if (page.countries) countries.Raise(*page.countries);
  // Returns before the not-found alert is touched: after an empty search the recommendations
  // arrive as a first page of their own, and the alert has to stay with them.
  if (!search) {
    if (recommends) recommendations = page;
    return;
  }
  view.notFoundAlert->SetActive(isEmpty);
  if (!isEmpty) return;
  // Reset first, or LoadFirstPage would repeat the search instead of loading topType.
  search.reset();
  LoadFirstPage();
}

void ClanTopListController::OnStartSearching() {
  SwitchToType(TopType::Recommendations);
  view.recommendationsTitle->SetActive(true);
  view.findResultTitle->SetActive(false);
}

void ClanTopListController::Search(ClanSearch wanted) {
  if (!IsShown()) return;
  search = std::move(wanted);
  LoadFirstPage();
}

// Loads nothing itself: the found rows stay listed until the type is switched or the top reloaded.
void ClanTopListController::OnFinishSearching() {
  search.reset();
  view.notFoundAlert->SetActive(false);
}

// Recommendations are a single page without ranks, so no own row can follow further down.
bool ClanTopListController::CanPointAhead() const {
  return topType != TopType::Recommendations && screen.State().IsUserInClan();
}

bool ClanTopListController::CanJoin(const Model::Clan& clan) const {
  const IState& state = screen.State();
  // With a capacity of 50, 49 members leave room and 50 do not; a score equal to the requirement
  // is enough.
  return !state.IsUserInClan() && clan.IsPublic && clan.Amount < clan.Capacity &&
         clan.JoinRequirement <= state.ProfileCache()->LocalPlayer()->Score();
}

void ClanTopListController::Bind(engine::Object& row, const TopEntry& entry, int64_t place, bool isOwn) {
  auto& block = row.Get<ClanBlockViewController>();
  block.SetData(entry.clan, place, entry.score);
  block.Marks()->SetData(isOwn, CanJoin(*entry.clan), true);
}

void ClanTopListController::OnSelected(const TopEntry& entry) {
  screen.Fragments().ShowFragment(ShowClanInfo{entry.clan});
}

// ---- Players ----

Reply<TopPage> PlayerTopListController::LoadPage(int32_t page) {
  // Here the player's own country counts, not his clan's, so one tab may have a local top while
  // the other has none.
  const std::string country =
      topType == TopType::Local ? HomeCountry(screen.State(), TopTargetType::Players) : "";
  return AsPage(screen.Core().GetUsersTop(page, GetTimeKey(dateType), country), &ListPlayers);
}

void PlayerTopListController::Bind(engine::Object& row, const TopEntry& entry, int64_t place, bool isOwn) {
  row.Get<PlayerRow>().Show(*entry.profile, place, entry.score, isOwn);
}

void PlayerTopListController::OnSelected(const TopEntry& entry) {
  screen.Fragments().ShowFragment(Screens::ShowClanPlayer{entry.id});
}

}  // namespace Tovaru::Clans
