#pragma once
#include "clans/widgets/clan_screens.h"

// Buttons that a game adds to its clan chat.

namespace Tovaru::Clans {

class FeedCustomActionButton : public engine::Component {
 public:
  virtual std::string Id() const = 0;  // of two buttons with one id, the one that is shown already stays
  virtual int32_t Index() const = 0;   // its place in the bar
};

// It owns its buttons.
class IFeedCustomActionProvider {
 public:
  using ButtonList = std::vector<engine::Ref<FeedCustomActionButton>>;
  virtual ~IFeedCustomActionProvider() = default;

  virtual void Inject(ClanCore& core, FragmentsSystem& fragments) = 0;
  virtual ButtonList Buttons() = 0;
  size_t ButtonsCount() { return Buttons().size(); }
  virtual const engine::Event<>& ButtonsUpdated() const = 0;
  virtual void ButtonAdded(FeedCustomActionButton&) {}
  virtual void ButtonRemoved(FeedCustomActionButton&) {}
};

// Has no buttons; the base of those that have.
class FeedCustomActionController : public IFeedCustomActionProvider {
 public:
  void Inject(ClanCore& core, FragmentsSystem& fragments) override {
    clanCore = &core, fragmentsSystem = &fragments;
  }
  ButtonList Buttons() override { return {}; }
  const engine::Event<>& ButtonsUpdated() const override { return updated; }

 protected:
  ClanCore* clanCore = nullptr;
  engine::Ref<FragmentsSystem> fragmentsSystem;
  engine::EventSource<> updated;
};

// One button from each of its templates, made when they are first asked for.
class SimpleFeedCustomActionController final : public FeedCustomActionController {
 public:
  explicit SimpleFeedCustomActionController(std::vector<std::string> templates)
      : templates(std::move(templates)) {}
  ButtonList Buttons() override;

 private:
  std::vector<std::string> templates;
  std::vector<engine::Instance> preparedButtons;
};

// From a content file with a list of templates as "buttons"; "" for none.
std::unique_ptr<IFeedCustomActionProvider> MakeCustomActionProvider(const std::string& file);

// Keeps a provider's buttons below its root, which it hides while there are none.
class FeedCustomActionButtonController final : public engine::Component {
 public:
  void Inject(IFeedCustomActionProvider& provider);

  static void Fields(auto& self, auto& field) { field("root", self.root); }

 private:
  void UpdateButtons(IFeedCustomActionProvider& provider);
  engine::Ref<engine::Object> root;
  IFeedCustomActionProvider::ButtonList buttons;
};

}  // namespace Tovaru::Clans
