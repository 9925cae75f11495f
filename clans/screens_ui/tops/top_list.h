#pragma once
#include "clans/screens_ui/tops/top_filters.h"
#include "clans/widgets/parts/player_rows.h"
#include "framework/ui/widgets/loaders.h"

namespace Tovaru::Clans {

// What the tops are shown with; the lists of clans and of players take turns in it.
struct TopListView final : engine::Component {
  enum RowType : int32_t { ClanRow, UserRow, LoaderRow };  // as the list's template has them

  engine::Ref<engine::ui::RecyclingList> list;
  engine::Ref<OwnRowMarks> marks;
  engine::Ref<GameCore::CircleLoader> loader;  // of further pages
  engine::Ref<engine::Object> notFoundAlert, recommendationsTitle, findResultTitle, noLocalClansAlert;
  engine::Ref<ClanTopFilterSelectorController> filters;

  static void Fields(auto& self, auto& field) {
    field("list", self.list);
    field("marks", self.marks);
    field("loader", self.loader);
    field("notFoundAlert", self.notFoundAlert);
    field("recommendationsTitle", self.recommendationsTitle);
    field("findResultTitle", self.findResultTitle);
    field("noLocalClansAlert", self.noLocalClansAlert);
    field("filters", self.filters);
  }
};

// Hears also those turns of a wheel that move nothing, as the list stands at its end already.
class WheelListener final : public engine::Component, public engine::ui::IScroll {
 public:
  const engine::Event<>& OnTurnedDown() const { return turns; }
  void OnScroll(const engine::ui::PointerEvent& event) override {
    if (event.wheel.y < 0) turns.Raise();
  }

 private:
  engine::EventSource<> turns;
};

// A clan, or a player.
struct TopEntry {
  std::string id;
  ClanPtr clan;
  GameServer::ProfilePtr profile;
  std::optional<int64_t> place;  // without one it is numbered by its position
  double score = 0;
};

struct TopPage {
  std::vector<TopEntry> entries;  // none: the list has ended
  std::optional<TopEntry> own;    // wherever that stands
  bool isLast = false;
  std::optional<std::vector<CountryTopEntry>> countries;
};

// One tab of the tops: it is loaded page by page as the player scrolls. While it is hidden it only notes
// which top is wanted.
class TopListController : public engine::Referable {
 public:
  void ShowRoot();  // loads it anew
  void HideRoot();
  void SwitchToType(TopType type, bool force = false);  // forced: loads also the type that is shown
  void SwitchToDateType(DateType type);
  void ReloadTop();
  TopType CurrentType() const { return topType; }  // the whole world where there is no top of the wanted type
  bool CanChangeController() const { return !isLoading; }
  void OnFocus();  // the player may come from a page where he has taken another name

 protected:
  TopListController(ClanFragmentBase& screen, TopListView& view, TopTargetType target);

  virtual Reply<TopPage> LoadPage(int32_t page) = 0;
  virtual void Bind(engine::Object& row, const TopEntry& entry, int64_t place, bool isOwn) = 0;
  virtual void OnSelected(const TopEntry& entry) = 0;
  virtual bool CanPointAhead() const { return true; }  // at an own row that has not been loaded
  virtual float ApplyDelay() const { return Screens::Fragment::LoaderDelay; }
  virtual void OnFirstPage(const TopPage& page);

  void LoadFirstPage();  // whatever is on its way is dropped
  void ClearRows();
  bool IsShown() const { return isShown; }

  ClanFragmentBase& screen;
  TopListView& view;
  TopType topType = TopType::Local;
  DateType dateType = DateType::AllTime;

 private:
  static engine::Task<> Load(engine::Ref<TopListController> self, int32_t page);
  void OnPageFailed(const AsyncResult& failure, bool isFirst);
  void Append(const TopPage& page);
  void ShowEntries();
  void BindRow(engine::ui::ListRow& row);
  void LookForEnd();

  const TopTargetType target;
  const TopListView::RowType rowType;
  std::vector<TopEntry> entries;
  std::optional<TopEntry> own;
  int32_t loadedPages = 0;
  uint32_t serial = 0;  // of the reload
  bool isShown = false, isLoading = true, allLoaded = false, lastPageFailed = false;
  std::map<const engine::ui::ListRow*, engine::Subscription> taps;
  engine::Bag whileShown;
};

// The clans of a country or of the world, those that suit the player, and those that he searches for.
class ClanTopListController final : public TopListController {
 public:
  ClanTopListController(ClanFragmentBase& screen, TopListView& view)
      : TopListController(screen, view, TopTargetType::Clans) {}

  void OnStartSearching();  // until a search runs, it recommends
  void Search(ClanSearch wanted);
  void OnFinishSearching();
  void InvalidateCache() { recommendations.reset(); }
  const engine::Event<const std::vector<CountryTopEntry>&>& OnCountries() const { return countries; }

 private:
  Reply<TopPage> LoadPage(int32_t page) override;
  void Bind(engine::Object& row, const TopEntry& entry, int64_t place, bool isOwn) override;
  void OnSelected(const TopEntry& entry) override;
  bool CanPointAhead() const override;
  float ApplyDelay() const override { return search ? 0 : TopListController::ApplyDelay(); }
  void OnFirstPage(const TopPage& page) override;
  bool CanJoin(const Model::Clan& clan) const;

  std::optional<ClanSearch> search;  // whose results are shown
  std::optional<TopPage> recommendations;
  engine::EventSource<const std::vector<CountryTopEntry>&> countries;
};

class PlayerTopListController final : public TopListController {
 public:
  PlayerTopListController(ClanFragmentBase& screen, TopListView& view)
      : TopListController(screen, view, TopTargetType::Players) {}

 private:
  Reply<TopPage> LoadPage(int32_t page) override;
  void Bind(engine::Object& row, const TopEntry& entry, int64_t place, bool isOwn) override;
  void OnSelected(const TopEntry& entry) override;
};

}  // namespace Tovaru::Clans
