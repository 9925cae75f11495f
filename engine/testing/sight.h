#pragma once
#include "engine/ui/element.h"

// What a player sees of the interface and what he can reach. Areas and points are pixels of the window, y up.
namespace engine::sight {

std::vector<Object*> ActiveObjects();  // of all scenes, parents before their children

Rect WindowArea();
Rect InWindow(const Object& object, const Rect& worldArea);
Rect AreaOf(const Object& object);
Rect ClipOf(const Object& object);  // what the window and the masks above leave
bool IsInWorld(const Object& object);
bool IsFadedOut(const Object& object);
bool IsDrawnAbove(const Object& upper, const Object& lower);

// In the window, not faded out or scrolled away, and not behind a shade or another screen.
bool IsSeen(const Object& object);
// What takes every touch meant for the screens below the topmost one; none when nothing does.
Object* FindBarrier();

bool IsControl(const Object& object);  // it answers to a tap when it is switched on
bool IsSwitchedOff(const Object& control);
Object* ControlOf(Object* touched);  // the one at or above it
// Where a tap arrives at the object: its middle, or else a part that is free.
std::optional<Vec2> PointToTap(const Object& object);
std::string WhyOutOfReach(const Object& object);

// From top to bottom, and from left to right.
void SortAsRead(std::vector<Object*>& objects);

}  // namespace engine::sight
