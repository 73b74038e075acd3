#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/maths/Matrix.h"

/// Where a bone lies below its parent.
struct BonePlace {
    Vector3 position;
    Quaternion rotation;
    Vector3 scale = Vector3::One;

    bool operator==(const BonePlace&) const = default;
    Matrix ToMatrix() const { return Matrix::Place(position, rotation, scale); }
};

/// From one place (0) to another (1).
BonePlace Blend(const BonePlace& a, const BonePlace& b, float share);

/// A part of a model that moves as a whole: a limb of a creature, the turret of a tank, or only a mark.
struct Bone {
    std::string name;
    int parent = -1;  // comes before it in the list
    BonePlace rest;
    // How the mesh was made: where the bone was then in the space of the model, and the way back.
    Matrix made;
    Quaternion madeTurn;
    Matrix toBone;
};

/// A movement of a whole model, with a key for each of its bones at even times.
struct Clip {
    std::string name;
    float seconds = 0;
    int keyCount = 1;
    /// All bones at the start.
    std::vector<BonePlace> first;
    /// The bones that move, and their places, key by key.
    std::vector<int> moving;
    std::vector<BonePlace> places;
    /// The weights of all blend shapes, key by key; empty when none changes.
    std::vector<float> shapes;

    /// Writes the places of all bones at a time, and the weights of the shapes if it has any.
    void Sample(float time, std::span<BonePlace> pose, std::span<float> weights) const;
    BonePlace PlaceOf(int bone, float time) const;
};

/// All of a model that can move; its `Mesh` follows.
struct Rig {
    std::vector<Bone> bones;
    std::vector<std::string> shapes;
    std::vector<Clip> clips;

    /// The number of a bone, or -1.
    int FindBone(std::string_view name) const;
    int FindShape(std::string_view name) const;
    const Clip* FindClip(std::string_view name) const;
};
