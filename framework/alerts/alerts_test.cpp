/*
 * Tests the alert queue, the base of the game's alert views and the text of an error. The fixture
 * registers a factory that serves only Note alerts and writes each show and hide event into a
 * string, together with what the player sees at that moment, so a test can compare a whole course
 * of events with one literal. The view tests skip the queue: they put a Diary straight onto an
 * object and step the loop.
 */
#include "framework/alerts/back_press_feature.h"
#include "framework/testing/alert_testing.h"
#include "framework/testing/feature_testing.h"

using namespace engine;

namespace Tovaru::GameCore::Features::Alerts {
namespace {

struct Note final : Alert {
  explicit Note(char name, AlertKinds kind = AlertKinds::Default) : name(name), kind(kind) {}
  AlertKinds Kind() const override { return kind; }
  char name;
  AlertKinds kind;
  Block<> read;
};
struct Unknown final : Alert {};
constexpr AlertKinds kBadge = AlertKinds::Default | AlertKinds::Badge;

struct Notes final : IAlertControllerFactory {
  AlertController* GetController(const std::shared_ptr<Alert>& alert) override {
    return dynamic_cast<Note*>(alert.get()) ? player.GetController(alert) : nullptr;
  }
  AlertPlayer player;
};

class AlertsTest : public FeatureTest {
 protected:
  AlertsTest() {
    Start();
    alerts.AddFactory(notes);
    listening += alerts.OnAlertShow().Subscribe([this](const Alert& alert) { Log('+', alert); });
    listening += alerts.OnAlertHide().Subscribe([this](const Alert& alert) { Log('-', alert); });
  }
  // "+a(b)": a was added, and b is what the player sees by then.
  void Log(char what, const Alert& alert) {
    // The cast to a reference throws std::bad_cast for an alert that is no Note, so such an alert
    // adds nothing to the order.
    order += std::string{what, dynamic_cast<const Note&>(alert).name, '(', Seen(), ')'};
  }
  char Seen() const {
    const Note* note = notes->player.Asked<Note>();
    return note ? note->name : '.';
  }
  void Read() { notes->player.Answer(&Note::read); }
  // Empties the record as it returns it, so each check covers only what happened since the last
  // one.
  std::string Take() { return std::exchange(order, ""); }

  AlertsFeature& alerts = Add<AlertsFeature>();
  BackPress::BackPressFeature& backPress = Add<BackPress::BackPressFeature>();
  std::shared_ptr<Notes> notes = std::make_shared<Notes>();
  Object& root = CreateObject("Alerts");
  std::string order;
  // Declared last and so destroyed first, before order and notes, which the listeners use.
  Bag listening;
};

TEST_F(AlertsTest, OneAfterTheOtherAndTheNextIsThereBeforeTheLastIsReportedGone) {
  alerts.AddAlert<Note>('a');
  alerts.AddAlert<Unknown>();  // has no view and holds up nobody
  alerts.AddAlert<Note>('b');
  EXPECT_EQ(Take(), "+a(.)+b(.)");
  alerts.SetRoot(&root);
  EXPECT_EQ(Seen(), 'a');
  Read();
  EXPECT_EQ(Take(), "-a(b)");
  // Alerts are told apart by their address, not their content. The temporary lives until the call
  // returns, and b stays active, as the next Read shows.
  alerts.HideAlert(std::make_shared<Note>('x').get());  // nobody knows it
  Read();
  EXPECT_EQ(Take(), "-b(.)");
  EXPECT_FALSE(alerts.IsHasAnyAlert());
}

TEST_F(AlertsTest, BlockersHoldBackTheirKindsOnly) {
  alerts.SetRoot(&root);
  // Two blockers of one kind, to show that they are counted: ending the first must not let the
  // badge through.
  engine::Subscription first = alerts.AddBlocker(AlertKinds::Badge),
                       second = alerts.AddBlocker(AlertKinds::Badge);
  EXPECT_TRUE(alerts.HasBlockers(kBadge));
  EXPECT_FALSE(alerts.HasBlockers(AlertKinds::Default));
  alerts.AddAlert<Note>('b', kBadge);
  alerts.AddAlert<Note>('a');
  // b came first, but its kinds include the blocked Badge; a has only Default and passes it.
  EXPECT_EQ(Seen(), 'a');
  Read();
  EXPECT_EQ(Seen(), '.');
  first.End();
  EXPECT_EQ(Seen(), '.');
  second.End();
  EXPECT_EQ(Seen(), 'b');
}

TEST_F(AlertsTest, TheForegroundPassesEverythingButHoldsUpTheQueue) {
  alerts.SetRoot(&root);
  const engine::Subscription blocker = alerts.AddBlocker(AlertKinds::Default);
  // Kind None matches no blocker, so w is shown although Default is held back.
  alerts.AddAlert<Note>('w', AlertKinds::None);
  Take();
  alerts.AddForegroundAlert(std::make_shared<Note>('f'));
  EXPECT_EQ(Seen(), 'f');
  ASSERT_EQ(root.Children().size(), 2u);
  alerts.AddAlert<Note>('n', AlertKinds::None);
  // No blocker holds n back; it waits because w and f are active.
  EXPECT_EQ(Take(), "+n(f)");
  Read();
  EXPECT_EQ(Take(), "-f(.)");  // the one below is still there
}

TEST_F(AlertsTest, WhatIsSwitchedOffStillCountsAndComesBack) {
  alerts.SetRoot(&root);
  alerts.AddAlert<Note>('a');
  engine::Subscription hidden = alerts.HideAlerts();
  alerts.AddAlert<Note>('b');
  // The view is switched off, not ended, so a is still the active alert and b has to wait.
  EXPECT_EQ(Seen(), 'a');
  EXPECT_FALSE(root.Child(0).IsActive());
  hidden.End();
  EXPECT_TRUE(root.Child(0).IsActive());
  Read();
  EXPECT_EQ(Seen(), 'b');
}

TEST_F(AlertsTest, ClosingTellsNobodyAndTheSameAlertMayComeAgain) {
  alerts.SetRoot(&root);
  auto note = std::make_shared<Note>('a');
  alerts.AddAlert(note);
  // The same pointer twice makes two entries: the first is shown, while the second and b wait.
  alerts.AddAlert(note);
  alerts.AddAlert<Note>('b');
  Take();
  alerts.CloseAllAlerts();
  Step(2);  // the first view is gone by now
  EXPECT_TRUE(alerts.IsHasAnyAlert());
  EXPECT_EQ(Seen(), 'a');
  alerts.HideLastAlert();
  EXPECT_EQ(Seen(), 'b');
  EXPECT_EQ(Take(), "");
}

TEST_F(AlertsTest, AViewThatIsDestroyedOrFailsDoesNotHoldUpTheQueue) {
  alerts.SetRoot(&root);
  alerts.AddAlert<Note>('a');
  alerts.AddAlert<Note>('b');
  // The view goes without a call to HideAlert; the queue has to notice that by itself.
  root.Child(0).Destroy();
  Step(2);
  EXPECT_EQ(Seen(), 'b');
  auto failing = std::make_shared<Note>('c');
  failing->read = [] { throw std::runtime_error("no"); };
  alerts.AddAlert(failing);
  Read();
  // The first Read ended b, this one runs the handler that throws. The alert must end all the
  // same.
  Read();
  EXPECT_FALSE(alerts.IsHasAnyAlert());
}

// ---- Views ----

struct Greeting final : GameAlert {};

// Writes down what is asked of it.
struct Diary final : GameAlertControllerOf<Greeting> {
  void ProcessShow() override { GameAlertController::ProcessShow(), text += "show "; }
  void ProcessHide() override { GameAlertController::ProcessHide(), text += "hide "; }
  // Unlike the two above, this and the next do not call the base, so a back press only adds a word
  // and the view stays on.
  void ProcessClose() override { text += "close "; }
  void ProcessBackPress() override { text += "back "; }
  std::string text;
};

TEST_F(AlertsTest, AViewAppearsOnceAtTheEndOfTheFrameInWhichItStarts) {
  Diary& view = root.AddChild("View").Add<Diary>();
  view.Hide();
  view.Show();
  view.Show();
  EXPECT_EQ(view.text, "");
  Bag bag;
  // Still empty in the late phase of the first frame: the view appears only after that.
  bag += The<Loop>().On(Phase::Late, [&] { EXPECT_EQ(view.text, ""); });
  Step();
  // Ends the check above, which would fail in the next frames, once the text is there.
  bag.Clear();
  Step(2);
  EXPECT_EQ(view.text, "show ");
  view.Hide();
  view.Hide();
  view.Show();  // it has started long ago
  EXPECT_EQ(view.text, "show hide show ");
}

TEST_F(AlertsTest, AViewThatWasSwitchedOffBeforeItAppearedComesLater) {
  Diary& view = root.AddChild("View").Add<Diary>();
  view.Show();
  Bag bag;
  // Switches the view off after Show was asked for but before the end of the frame, when it would
  // appear.
  bag += The<Loop>().On(Phase::Frame, [&] { view.GetObject().SetActive(false); });
  Step(2);
  bag.Clear();
  EXPECT_EQ(view.text, "");
  view.GetObject().SetActive(true);
  // Show is not called again: the earlier request has outlasted the time switched off.
  Step(2);
  EXPECT_EQ(view.text, "show ");
}

TEST_F(AlertsTest, TheGamesAlertsListenToTheBackKeyWhileTheyAreOn) {
  int router = 0;
  // Added before the view, so it is asked after it. It handles the key and counts: of the three
  // presses it gets just the second, while the view is off.
  const Subscription below = backPress.AddListener([&] { return ++router > 0; });
  Diary& view = root.AddChild("View").Add<Diary>();
  backPress.Press();
  view.GetObject().SetActive(false);
  backPress.Press();
  view.GetObject().SetActive(true);
  backPress.Press();
  EXPECT_EQ(view.text, "back back ");
  EXPECT_EQ(router, 1);
}

TEST(AlertTest, AnErrorNamesItsCode) {
  const auto text = [](int64_t code) { return ErrorAlert("", "No gold", "", {}, code).Desc; };
  EXPECT_EQ(text(0), "No gold");
  EXPECT_EQ(text(42), "No gold\n\n(Error: 42)");
  EXPECT_EQ(text(-1), "No gold\n\n(Error: -1)");
}

}  // namespace
}  // namespace Tovaru::GameCore::Features::Alerts
