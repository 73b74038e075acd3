#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/classes/Ref.h"
#include "engine/maths/Vector.h"

class Skeleton;

// What a large battle asks of the engine. Benches measure these loads one by one, and all together. What is
// added goes into the current game.

inline constexpr float FrameTime = 1 / 90.0f;

// ---- Ways

inline constexpr int AgentCount = 300, QueryCount = 2000;
/// After so many frames all are on their way and meet in the middle.
inline constexpr int FramesBefore = 900;

/// 200 m of rolling ground with rocks on it.
void AddWalkingGround();
/// From one side to the other, half of them in each direction.
void ForTravellers(const std::function<void(Vector3 from, Vector3 to)>& add);
void AddTravellers();

struct WayQuestion {
    Vector3 from, to;
};
/// For ways of 30 to 100 m.
std::vector<WayQuestion> Questions();

// ---- Rays

inline constexpr float RayLength = 30;
/// Squares a side; two triangles each make a level of 100,000.
inline constexpr int LandSide = 224;

struct Land {
    Land();

    std::vector<Vector3> positions;
    std::vector<std::uint32_t> corners;
};
float HeightAt(int x, int z);
void AddLand();

struct Ray {
    Vector3 from, direction;
};
/// A thousand, as units look around: from eye height, mostly along the ground.
std::vector<Ray> Looks();

// ---- Bones

inline constexpr int SkeletonCount = 200, BoneCount = 40;

/// A model's file, with limbs of five bones each, which all turn and shift for a second.
std::string Creature();
/// Writes them into the content too.
std::vector<Ref<Skeleton>> AddCreatures();
