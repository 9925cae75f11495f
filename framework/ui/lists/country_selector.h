#pragma once
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "framework/ui/lists/infinite_list.h"
#include "framework/ui/lists/scroll_paginator.h"
#include "framework/ui/widgets/countries.h"
#include "framework/ui/widgets/sprite_views.h"

namespace Tovaru::GameCore {

// One flag of a picker.
class FlagController final : public engine::Component {
 public:
  AddressableSpriteView& View() const { return *view; }
  void SetData(int32_t index, Block<int32_t> onClick);
  void SetOpacity(float alpha) { view->Image().SetAlpha(alpha); }
  void OnCreated() override;

  static void Fields(auto& self, auto& field) {
    field("view", self.view);
    field("button", self.button);
  }

 private:
  engine::Ref<AddressableSpriteView> view;
  engine::Ref<engine::ui::Button> button;
  int32_t countryIndex = 0;
  Block<int32_t> clicked;
};

// Flags in the order of their codes, from a first index on.
class CountryListAdapter final : public InfiniteScroll::InfiniteAdapter {
 public:
  CountryListAdapter(const CountriesContainer& container, std::vector<std::string> codes, int32_t startIndex)
      : container(container), codes(std::move(codes)), startIndex(startIndex) {}

  Block<int32_t> OnFlagClicked;

  int32_t FirstIndex() const { return startIndex; }
  int32_t LastIndex() const { return int32_t(codes.size()) - 1; }
  int32_t GetCountryIndex(std::string_view code) const;       // the unknown flag for a code that it lacks
  const std::string& GetCountryByIndex(int32_t index) const;  // the nearest one for an index that it lacks
  void SetItemsOpacity(std::function<float(int32_t index)> selector);  // also of those that come later

  bool IsValidIndex(int32_t index) const override { return index >= FirstIndex() && index <= LastIndex(); }
  void BindItem(engine::Object& view, int32_t index, int32_t) override;
  void UnbindItem(engine::Object& view, int32_t index, int32_t) override;

 private:
  const CountriesContainer& container;
  std::vector<std::string> codes;
  int32_t startIndex;
  std::map<int32_t, engine::Ref<FlagController>> items;
  std::function<float(int32_t)> opacity;
};

// A row of flags that is paged through, and the name of the one in the middle:
//
//   picker->Inject(The<CountriesContainer>());
//   picker->Initiate(player.country);
//   bag += picker->OnCountryChange().Subscribe(...);
class BaseCountrySelector : public engine::Component {
 public:
  const std::string& Selected() const { return selected; }
  const engine::Event<const std::string&>& OnCountryChange() const { return changes; }
  bool NeedAnyCountry() const { return needAnyCountry; }

  void Initiate(std::string_view locale);
  void Select(std::string_view locale);  // at once
  void SelectSmooth(int32_t index);

  static void Fields(auto& self, auto& field) {
    field("infiniteController", self.infiniteController);
    field("paginator", self.paginator);
    field("countryText", self.countryText);
    field("needAnyCountry", self.needAnyCountry);
    field("precedingItemOpacity", self.precedingItemOpacity, {.min = 0, .max = 1});
  }

 protected:
  void Setup(std::shared_ptr<CountryListAdapter> flags);

 private:
  void OnCountrySelected(int32_t index);

  engine::Ref<InfiniteScroll::HorizontalInfiniteController> infiniteController;
  engine::Ref<ScrollPaginator> paginator;
  engine::Ref<engine::ui::Label> countryText;
  bool needAnyCountry = false;
  float precedingItemOpacity = 0.5f;
  std::shared_ptr<CountryListAdapter> adapter;
  std::string selected;
  engine::Subscription pages;
  engine::EventSource<const std::string&> changes;
};

// Lets the player page through the flags.
class CountrySelector final : public BaseCountrySelector {
 public:
  void Inject(const CountriesContainer& container);  // which outlives it
};

// Lets the player page through the flags, the important countries first.
class SearchCountrySelector final : public BaseCountrySelector {
 public:
  void Inject(const CountriesContainer& container, const std::vector<std::string>& important);
};

}  // namespace Tovaru::GameCore
