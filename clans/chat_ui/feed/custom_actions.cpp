/*
 * Supplies the feed's extra buttons and keeps the shown row in step with its provider. The
 * controller compares the wanted buttons with the shown ones by Id at injection and again on each
 * update signal, telling the provider what it adds or removes.
 */
#include "clans/chat_ui/feed/custom_actions.h"

#include "engine/data/content.h"

namespace Tovaru::Clans {

namespace {

struct CustomActionsConfig {
  std::vector<std::string> buttons;

  static void Fields(auto& self, auto& field) { field("buttons", self.buttons); }
};

bool HasAction(const IFeedCustomActionProvider::ButtonList& buttons, const std::string& id) {
  return std::any_of(buttons.begin(), buttons.end(), [&](auto& each) { return each->Id() == id; });
}

}  // namespace

IFeedCustomActionProvider::ButtonList SimpleFeedCustomActionController::Buttons() {
  // The exchange empties the templates, so the buttons are created on the first call and later
  // calls return the same ones.
  for (const std::string& address : std::exchange(templates, {}))
    preparedButtons.emplace_back(engine::Instantiate(address));
  ButtonList list;
  for (const engine::Instance& button : preparedButtons) {
    if (button.Get()) list.emplace_back(&button.Get()->Get<FeedCustomActionButton>());
  }
  return list;
}

std::unique_ptr<IFeedCustomActionProvider> MakeCustomActionProvider(const std::string& file) {
  if (file.empty()) return std::make_unique<FeedCustomActionController>();
  return std::make_unique<SimpleFeedCustomActionController>(
      engine::The<engine::Content>().ReadRecord<CustomActionsConfig>(file).buttons);
}

void FeedCustomActionButtonController::Inject(IFeedCustomActionProvider& provider) {
  // The provider is captured by reference and must outlive this subscription.
  bag += provider.ButtonsUpdated().Subscribe([this, &provider] { UpdateButtons(provider); });
  UpdateButtons(provider);
}

void FeedCustomActionButtonController::UpdateButtons(IFeedCustomActionProvider& provider) {
  const IFeedCustomActionProvider::ButtonList wanted = provider.Buttons();
  for (const auto& button : std::exchange(buttons, {})) {
    // A button that has been destroyed is dropped without a call to ButtonRemoved.
    if (!button) continue;
    if (HasAction(wanted, button->Id())) {
      buttons.push_back(button);
    } else {
      button->GetObject().SetParent(nullptr);
      provider.ButtonRemoved(*button);
    }
  }
  for (const auto& button : wanted) {
    // The list grows in this loop, so of two wanted buttons with one Id just the first is added.
    if (HasAction(buttons, button->Id())) continue;
    button->GetObject().SetParent(root.Get());
    button->GetObject().SetScale(1.0f);
    buttons.push_back(button);
    provider.ButtonAdded(*button);
  }
  // Buttons with equal indexes keep their present order, so they do not swap places between
  // updates.
  std::stable_sort(buttons.begin(), buttons.end(), [](auto& a, auto& b) { return a->Index() < b->Index(); });
  for (size_t i = 0; i < buttons.size(); ++i) buttons[i]->GetObject().SetSiblingIndex(i);
  root->SetActive(!buttons.empty());
}

}  // namespace Tovaru::Clans
