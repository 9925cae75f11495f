#pragma once
#include "engine/program/program.h"
#include "engine/scene/scenes.h"
#include "engine/testing/log_watch.h"

namespace engine {

// Plays a program as a player does, without a window: steps frames, taps what it finds by name, reads the
// screen.
//
//   Driver driver(program);
//   driver.Tap("Hub/Battle");
//   driver.WaitFor("Wave");
//   EXPECT_EQ(driver.Text("Title"), "Green Valley");
//
// Names are those of active objects, or the ends of their paths. "Row[2]/Buy" is in the third of the siblings
// named Row, or in the row of a list's third item. Of several with one name the one that can be seen is
// meant. What cannot be done throws and says why.
class Driver {
 public:
  // Given a watch that listens already, it also knows what was logged before.
  explicit Driver(Program& program, LogWatch* earlier = nullptr);

  // ---- Waiting ----
  void Step(int frames = 1);
  void Wait(float seconds);
  void Skip(double seconds);  // the same in the longest frames there are: 20 times as fast
  void WaitUntil(const std::function<bool()>& condition, const std::string& what, float limit = 20);
  void WaitFor(const std::string& name, float limit = 20);  // until it is there and can be seen
  void WaitForNo(const std::string& name, float limit = 20);
  void WaitForText(const std::string& text, float limit = 20);  // also as a part of a longer one
  void WaitForNoText(const std::string& text, float limit = 20);

  // ---- Finding ----
  Object* Find(const std::string& name) const;  // also what cannot be seen
  Object& Get(const std::string& name) const;   // throws for none, and when it is not clear which
  std::vector<Object*> FindAll(const std::string& name) const;
  bool Sees(const std::string& name) const;
  bool SeesText(const std::string& text) const;
  std::optional<Vec2> PointToTap(const std::string& name) const;  // of the first that would answer just now
  bool CanTap(const std::string& name) const { return PointToTap(name).has_value(); }
  Vec2 Center(const std::string& name) const;  // pixels of the window

  // ---- Touching ----
  // These wait a moment for it to arrive. They fail when it stays covered, out of sight or switched off.
  void Tap(const std::string& name);
  void TapText(const std::string& text);  // the whole text, or else a part of one
  void Press(const std::string& name);    // until Release
  void Hold(const std::string& name, float seconds);
  void Release();
  void TapTwice(const std::string& name);  // so quickly that the second tap hits whatever has come there
  void TapAt(Vec2 point);                  // whatever is there
  void PressAt(Vec2 point);
  void Drag(Vec2 from, Vec2 to, int frames = 10);
  void Drag(const std::string& name, Vec2 way, int frames = 10);
  void Wheel(const std::string& name, float notches);  // above 0: away from the player, to the top of a list
  void ScrollTo(const std::string& name);              // also to a "Row[40]" that its list has not made yet
  void Resize(int width, int height);

  // ---- The keyboard ----
  void Type(const std::string& name, const std::string& text);  // taps it first
  void Type(const std::string& text);                           // into the field that has the focus
  void Key(const std::string& key);

  // ---- Reading ----
  std::string Text(const std::string& name) const;  // of the object or the first text below it
  std::vector<std::string> Texts() const;           // all that can be read, from top to bottom
  std::vector<std::string> Tappable() const;        // the paths of all that would answer to a tap
  std::vector<std::string> Faults() const;          // of the topmost screen, see screen_faults.h
  const std::vector<LogLine>& Lines() const { return log.Lines(); }
  std::vector<std::string> Errors() const { return log.Errors(); }  // what was logged as one since the start

  void SaveScreenshot(const std::string& path);  // of the last frame
  // How much two pictures differ, from 0 to 1, seen coarsely: small shifts and edges hardly count.
  static double Difference(const Pixels& a, const Pixels& b);

  // One step a line; lines that start with # are for people. Fails when an error was logged that is not
  // allowed.
  //   wait SECONDS           skip SECONDS          check (fails on faults)   screenshot FILE
  //   wait for NAME          wait for no NAME      expect TEXT               expect no TEXT
  //   tap NAME               tap text TEXT         press NAME                release
  //   hold NAME SECONDS      drag NAME X Y         wheel NAME NOTCHES        scroll to NAME
  //   type NAME TEXT         write TEXT            key NAME                  resize WIDTH HEIGHT
  //   allow error TEXT       list (prints texts and what can be tapped)
  //   where NAME (prints it with the pixel to click, from the top left corner)
  void RunScript(const std::string& script);

 private:
  using Finder = std::function<std::vector<Object*>()>;
  Vec2 Aim(const Finder& find, const std::string& what);
  void RunLine(std::string_view line);

  Program& program;
  LogWatch own;
  LogWatch& log;
  Vec2 finger;
};

}  // namespace engine
