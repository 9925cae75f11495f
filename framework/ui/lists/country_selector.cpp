/*
 * Lets the player pick a country from a row of flags. Inject() builds the adapter with the country
 * codes and must come before Initiate() or Select(), which look up their index in it. A tap on a
 * flag goes through the adapter to SelectSmooth(), which only moves the paginator; the page it
 * then reports reaches OnCountrySelected(). There the code is stored, the text and the opacities
 * are set and the change is told.
 */
#include "framework/ui/lists/country_selector.h"

namespace Tovaru::GameCore {

void FlagController::OnCreated() {
  // Index and handler are read at the click, so a view that was bound to another country reports
  // the new one.
  bag += button->OnClick().Subscribe([this] { DelegateUtils::SafeInvoke(clicked, countryIndex); });
}

void FlagController::SetData(int32_t index, Block<int32_t> onClick) {
  countryIndex = index;
  clicked = std::move(onClick);
}

// ---- The flags ----

int32_t CountryListAdapter::GetCountryIndex(std::string_view code) const {
  const int32_t index = CountriesContainer::GetCountryIndex(codes, code);
  // A code that is not in the list gives the index of the default country.
  return IsValidIndex(index)
             ? index
             : CountriesContainer::GetCountryIndex(codes, CountriesContainer::kDefaultCountry);
}

const std::string& CountryListAdapter::GetCountryByIndex(int32_t index) const {
  // An index outside the range gives the nearest end: with a first index of 1 and a last of 5, 0
  // gives the code at 1 and 9 the code at 5.
  return codes.at(size_t(std::min(std::max(index, FirstIndex()), LastIndex())));
}

void CountryListAdapter::SetItemsOpacity(std::function<float(int32_t)> selector) {
  if (!selector) return;
  // Kept for flags that are bound later, which get their opacity in BindItem().
  opacity = std::move(selector);
  for (const auto& [index, flag] : items) {
    if (flag) flag->SetOpacity(opacity(index));
  }
}

void CountryListAdapter::BindItem(engine::Object& view, int32_t index, int32_t) {
  FlagController& flag = view.Get<FlagController>();
  items[index] = &flag;
  flag.SetData(index, OnFlagClicked);
  // At once, or the picker would open with those flags alone that are shown elsewhere.
  const std::string picture = container.Flag(codes[size_t(index)]).Address();
  flag.View().SetSprite(engine::The<engine::Assets<engine::Sprite>>().LoadNow(picture)).Forget();
  if (opacity) flag.SetOpacity(opacity(index));
}

void CountryListAdapter::UnbindItem(engine::Object& view, int32_t index, int32_t) {
  // The entry has to go with the binding, or SetItemsOpacity() would go on changing a view that no
  // longer shows this index.
  items.erase(index);
  view.Get<FlagController>().View().Clear();
}

// ---- The pickers ----

void CountrySelector::Inject(const CountriesContainer& container) {
  Setup(std::make_shared<CountryListAdapter>(container, container.Codes(),
                                             CountriesContainer::GetIndexOffset(NeedAnyCountry())));
}

void SearchCountrySelector::Inject(const CountriesContainer& container,
                                   const std::vector<std::string>& important) {
  // The sorted list is already made to fit NeedAnyCountry(), so its offset is 0, while
  // CountrySelector takes the container's codes with an offset.
  Setup(std::make_shared<CountryListAdapter>(container,
                                             container.GetCountriesSorted(NeedAnyCountry(), important), 0));
}

void BaseCountrySelector::Setup(std::shared_ptr<CountryListAdapter> flags) {
  adapter = std::move(flags);
  // Set before the adapter is handed over, because BindItem() passes the handler on to each flag.
  // The adapter is shared and may outlive this selector, hence the Ref.
  adapter->OnFlagClicked = [self = engine::Ref<BaseCountrySelector>(this)](int32_t index) {
    if (self) self->SelectSmooth(index);
  };
  paginator->SetPageRange(adapter->FirstIndex(), adapter->LastIndex());
  infiniteController->SetAdapter(adapter);
  // A new list can put the same country at another index, so the current choice is looked up
  // again.
  if (infiniteController->Initiated()) Select(selected);
}

void BaseCountrySelector::Initiate(std::string_view locale) {
  // Initiate() and Select() pass the call to each other depending on Initiated(), so either may be
  // called first.
  if (infiniteController->Initiated()) return Select(locale);
  pages = paginator->OnPageSelected().Subscribe([this](int32_t index) { OnCountrySelected(index); });
  const int32_t index = adapter->GetCountryIndex(locale);
  infiniteController->Initiate(index);
  paginator->Restart(index);
  OnCountrySelected(index);
}

void BaseCountrySelector::Select(std::string_view locale) {
  if (!infiniteController->Initiated()) return Initiate(locale);
  const int32_t index = adapter->GetCountryIndex(locale);
  infiniteController->ToIndex(index);
  paginator->Restart(index);
  OnCountrySelected(index);
}

void BaseCountrySelector::SelectSmooth(int32_t index) {
  // The paginator counts without the offset: with an offset of 1, flag 4 is its page 3.
  paginator->MoveToIndex(index - paginator->IndexOffset(), false);
}

void BaseCountrySelector::OnCountrySelected(int32_t index) {
  selected = adapter->GetCountryByIndex(index);
  countryText->SetKey(selected);
  // With index 3 chosen, flags 0 to 2 become faint, while 3 and those after it are fully visible.
  adapter->SetItemsOpacity(
      [index, faint = precedingItemOpacity](int32_t each) { return each < index ? faint : 1; });
  // Listeners get a copy, so one that selects another country at once does not change the text the
  // others receive.
  changes.Raise(std::string(selected));
}

}  // namespace Tovaru::GameCore
