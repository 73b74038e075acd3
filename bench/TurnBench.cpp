/*
 * Times the turning of Count points by one fixed rotation, once through the quaternion's operator
 * and once written out on bare floats. Both loops work in place and count points as items, so
 * their rates compare directly.
 */
#include <benchmark/benchmark.h>

#include <vector>

#include "engine/maths/Quaternion.h"

namespace {

constexpr int Count = 1000;

// What turning a point by a rotation costs: the engine's way, and the bare arithmetic in one loop.
void TurnPoints(benchmark::State& state) {
    const Quaternion turn = Quaternion::Euler(10, 20, 30);
    std::vector<Vector3> points(Count, Vector3{1, 2, 3});
    for (auto _ : state) {
        for (Vector3& point : points)
            point = turn * point;
        benchmark::DoNotOptimize(points.data());
        benchmark::ClobberMemory();
    }
    state.SetItemsProcessed(state.iterations() * Count);
}
BENCHMARK(TurnPoints);

void TurnPointsPlain(benchmark::State& state) {
    const Quaternion turn = Quaternion::Euler(10, 20, 30);
    // The names fit only while Quaternion lists its members in this order.
    const auto [x, y, z, w] = turn;
    std::vector<float> points(3 * Count, 1);
    for (auto _ : state) {
        for (float* point = points.data(); point != points.data() + points.size(); point += 3) {
            // With q = (x, y, z), this makes t = 2 (q cross p), and the point becomes p + w t + (q
            // cross t), which needs a unit quaternion. All of t is taken before the point changes,
            // as it reads the old coordinates. A quarter turn about z (z = w = 0.707) gives b =
            // 1.41 for (1, 0, 0) and ends at (0, 1, 0).
            const float a = 2 * (y * point[2] - z * point[1]);
            const float b = 2 * (z * point[0] - x * point[2]);
            const float c = 2 * (x * point[1] - y * point[0]);
            point[0] += w * a + y * c - z * b;
            point[1] += w * b + z * a - x * c;
            point[2] += w * c + x * b - y * a;
        }
        benchmark::DoNotOptimize(points.data());
        benchmark::ClobberMemory();
    }
    state.SetItemsProcessed(state.iterations() * Count);
}
BENCHMARK(TurnPointsPlain);

}  // namespace
