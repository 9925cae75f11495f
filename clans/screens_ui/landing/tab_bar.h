#pragma once
#include "clans/widgets/clan_screens.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"

namespace Tovaru::Clans {

// A dot while there is something to see, with the number up to 9 and "!" beyond.
class ActivityMark final : public engine::Component {
 public:
  int32_t EventsCount() const { return eventsCount; }
  void SetEventsCount(int32_t count);
  bool MarkActive() const { return eventsCount > 0; }
  const engine::Event<>& OnActivityChange() const { return changed; }

  static void Fields(auto& self, auto& field) {
    field("mark", self.mark);
    field("counter", self.counter, {.optional = true});
  }

 private:
  engine::Ref<engine::Object> mark;  // switched off in its template
  engine::Ref<engine::ui::Label> counter;
  int32_t eventsCount = 0;
  engine::EventSource<> changed;
};

// A tab or a card: a button on a panel that leads somewhere. It may have a mark on its object.
class PanelLink : public engine::Component {
 public:
  void Inject(ClanPanel& owner);
  virtual void Validate() {}  // whenever the panel shows the state anew
  ActivityMark* Mark() const { return GetObject().Find<ActivityMark>(); }

 protected:
  virtual void OnInjected() {}
  virtual void OnClick() = 0;
  ClanPanel& Panel() const { return *panel; }
  const IState& State() const { return panel->State(); }
  FragmentsSystem& Fragments() const { return *panel->Fragments(); }
  void SetCount(int32_t count) const;
  void FollowClan(const Block<>& show);  // now, and at every change

 private:
  engine::Ref<ClanPanel> panel;
};

// The tops; marked for as long as the player has no clan.
class ClanTopLink final : public PanelLink {
  void OnInjected() override {
    FollowClan([this] { SetCount(State().Clan() ? 0 : 1); });
  }
  void OnClick() override { Fragments().ShowFragment(ShowClanTop{}); }
};

// Leads to a screen of a kind.
template <ClanFragmentKind kKind>
class ScreenLink : public PanelLink {
  void OnClick() override { Fragments().ShowFragment(kKind); }
};

// For a place that the framework has a picture for, but no screen. It hides.
class UnsupportedLink : public PanelLink {
 public:
  static void Fields(auto& self, auto& field) { field("answer", self.answer); }

 protected:
  void OnInjected() override { GetObject().SetActive(false); }
  void OnClick() override;

 private:
  std::string answer = "Not supported yet.";  // in the log
};

// There while the player has a clan. Its mark counts the applicants for those who may accept them.
class ClanTabButton final : public PanelLink {
  void OnInjected() override;
  void Validate() override { SetCount(State().JoinRequestsCount()); }
  void OnClick() override { Fragments().ShowFragment(ShowClanInfo{State().Clan()}); }
};

// Leads from the clan's panel to the global chat.
class GlobalChatTabButton final : public PanelLink {
  void OnInjected() override { GetObject().SetActive(State().Modules().IsGlobalChatModuleActive()); }
  void OnClick() override { Panel().Core().ShowGlobalChat(); }
};

// The tabs of the landing page; few of them stand further apart.
class TabBarController final : public engine::Component {
 public:
  void Inject(ClanPanel& panel);
  void Validate();

  static void Fields(auto& self, auto& field) {
    field("layoutGroup", self.layoutGroup);
    field("fullSpacing", self.fullSpacing);
    field("childCountToFullSpacing", self.childCountToFullSpacing);
  }

 private:
  engine::Ref<engine::ui::RowLayout> layoutGroup;
  float fullSpacing = 20, defaultSpacing = 0;
  int32_t childCountToFullSpacing = 4;
};

// Hides the bar's shadow for as long as its own object is on.
class TabBarShadowController final : public engine::Component {
 public:
  void OnActivated() override { shadowObject->SetActive(false); }
  void OnDeactivated() override {
    if (shadowObject) shadowObject->SetActive(true);
  }

  static void Fields(auto& self, auto& field) { field("shadowObject", self.shadowObject); }

 private:
  engine::Ref<engine::Object> shadowObject;
};

}  // namespace Tovaru::Clans
