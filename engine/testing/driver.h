#pragma once
#include "engine/core/log.h"
#include "engine/program/program.h"
#include "engine/scene/scenes.h"

namespace engine {

// Plays a program as a player does, without a window: steps frames, taps what it finds by name, reads the
// screen.
//
//   Driver driver(program);
//   driver.Tap("Hub/Battle");
//   driver.WaitFor("Wave");
//   EXPECT_EQ(driver.Text("Title"), "Green Valley");
//
// Names are those of active objects, or the ends of their paths. What cannot be done throws and says why.
class Driver {
 public:
  explicit Driver(Program& program);

  void Step(int frames = 1);
  void Wait(float seconds);
  void WaitUntil(const std::function<bool()>& condition, const std::string& what, float limit = 20);
  void WaitFor(const std::string& name, float limit = 20);  // until it is there and can be seen
  void WaitForText(const std::string& text, float limit = 20);

  Object* Find(const std::string& name) const;
  Object& Get(const std::string& name) const;
  Vec2 Center(const std::string& name) const;  // pixels of the window

  void Tap(const std::string& name);  // fails when something else lies above it
  void TapAt(Vec2 point);
  void Drag(Vec2 from, Vec2 to, int frames = 10);
  void Drag(const std::string& name, Vec2 way, int frames = 10);
  void Type(const std::string& name, const std::string& text);  // taps it first
  void Key(const std::string& key);

  std::string Text(const std::string& name) const;  // of the object or the first text below it
  std::vector<std::string> Texts() const;           // all that can be read, from top to bottom
  const std::vector<LogLine>& Lines() const { return lines; }
  std::vector<std::string> Errors() const;  // what was logged as an error since the start

  void SaveScreenshot(const std::string& path);  // of the last frame
  // How much two pictures differ, from 0 to 1, seen coarsely: small shifts and edges hardly count.
  static double Difference(const Pixels& a, const Pixels& b);

  // One step a line: wait 0.5 | wait for NAME | tap NAME | drag NAME X Y | type NAME TEXT | key NAME |
  // expect TEXT | screenshot FILE. Lines that start with # are for people.
  void RunScript(const std::string& script);

 private:
  void RunLine(const std::string& line);
  void WaitForRest(const std::string& name);
  bool IsSeen(const Object& object) const;
  Program& program;
  std::vector<LogLine> lines;
  Bag bag;
};

}  // namespace engine
