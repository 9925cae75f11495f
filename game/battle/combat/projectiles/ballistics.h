#pragma once
#include "game/api/names.h"

// How shots fly. Points are those of the battle with y as the height; angles are in degrees. What cannot
// reach its target has no angle (not a number) and no speed (the zero vector).
namespace Tovaru::Game::Components {

// Which of the two arcs to a point.
enum class BallisticArcHeight : int32_t { UseHigh = 0, UseLow = 1, PreferHigh = 2, PreferLow = 3 };

namespace BallisticUtils {

constexpr float kGravity = 9.81f;
constexpr float kMinSpeed = 0.001f;  // so that every straight shot arrives some day

// ---- Straight on ----
Vec3 CalculateLinearFireVector(Vec3 from, Vec3 to, float speed);
float CalculateLinearFlightTime(Vec3 from, Vec3 to, float speed, float acceleration);
// Where to aim at who moves with a velocity; the more passes, the nearer.
Vec3 CalculateLinearLeadingTargetPoint(int32_t passes, Vec3 from, Vec3 to, Vec3 velocity, float speed,
                                       float acceleration);

// ---- In an arc ----
Vec3 CalculateBallisticFireVectorFromAngle(Vec3 from, Vec3 to, float angle, float gravity = kGravity);
Vec3 CalculateBallisticFireVectorFromVelocity(BallisticArcHeight arc, Vec3 from, Vec3 to, float speed,
                                              float gravity = kGravity);
float CalculateBallisticFireAngle(Vec3 from, Vec3 to, float speed, BallisticArcHeight arc,
                                  float gravity = kGravity);
float CalculateBallisticFlightTime(Vec3 from, Vec3 to, float speed, float angle, float gravity = kGravity);
Vec3 CalculateBallisticLeadingTargetPointWithSpeed(BallisticArcHeight arc, int32_t passes, Vec3 from, Vec3 to,
                                                   Vec3 velocity, float speed, float gravity = kGravity);
Vec3 CalculateBallisticLeadingTargetPointWithAngle(int32_t passes, Vec3 from, Vec3 to, Vec3 velocity,
                                                   float angle, float gravity = kGravity);

// ---- Around a centre ----
Vec2 GetRadiusPoint(Vec2 center, float radius, float radians);
Vec2 GetRadiusMovePoint(Vec2 center, Vec2 point, float radius, float degrees);  // turned on from the point
float GetVectorsAngle(Vec2 center, Vec2 point);  // of the way from one to the other; -180 to 180, 0 is right

}  // namespace BallisticUtils
}  // namespace Tovaru::Game::Components
