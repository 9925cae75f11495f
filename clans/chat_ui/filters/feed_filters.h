#pragma once
#include "clans/chat_ui/filters/custom_dropdown.h"
#include "clans/core/configuration.h"

namespace Tovaru::Clans {

// What the player wants to see of one type of item. His choice is kept in the preferences.
class TimelineFilter {
 public:
  static int32_t StateCount(FilterKind kind) { return kind == FilterKind::Basic ? 2 : 3; }

  explicit TimelineFilter(const FilterData& data);
  const FilterData& Data() const { return *data; }
  int32_t Status() const { return status; }  // the first state hides all, the last one nothing
  void SetStatus(int32_t next);
  bool NeedsToBeFiltered() const { return status != StateCount(data->filterChecker) - 1; }
  bool CheckFeedItem(const ClanChatFeedItem& item, const std::string& playerId) const;  // true: it is hidden

 private:
  const FilterData* data;
  int32_t status;
};

// Fills the menu on its object with the configured filters; without any it hides.
class FeedFilterController final : public engine::Component {
 public:
  void Inject(const FeedFiltersConfiguration& config);
  bool IsOn() const;  // something may be hidden
  FeedFilterSet ServerFilters() const;
  bool HidesLocally(const ClanChatFeedItem& item, const std::string& playerId) const;
  const engine::Event<>& FilterToggleValueChanged() const { return changed; }

 private:
  struct Group {
    TimelineFilter filter;
    std::vector<engine::Ref<CustomDropdownItem>> items;
  };
  void AddItems(Group& group);
  void Choose(Group& group, int32_t status);

  std::vector<Group> groups;
  engine::EventSource<> changed;
};

}  // namespace Tovaru::Clans
