/*
 * Carries the pose of a skeleton over to a mesh. The constructor pairs the mesh's bones with the
 * skeleton's, and each update turns their places into matrices for the card and a box around them
 * all. Bones that the model hides collapse into a point, which is worked out anew only when the
 * model's choice changes. Blend shapes come last, and are applied again only when a weight has
 * changed.
 */
#include "engine/look/Posing.h"

#include <algorithm>

#include "engine/look/CardNumbers.h"
#include "engine/scenery/Model.h"

using filament::math::float3;

Posing::Posing(Skeleton& skeleton, const Model& model, const LoadedMesh& mesh)
    : bones(mesh.bones.size()),
      box(mesh.box),
      model(model),
      skeleton(skeleton),
      mesh(mesh),
      weights(mesh.shapes.size()) {
    const std::shared_ptr<const Rig> own = RigOf(model.name);
    const Rig& posed = skeleton.Model();
    for (const LoadedMesh::Bone& bone : mesh.bones) {
        int number = own.get() == &posed ? bone.number : -1;
        // A skeleton of another rig is searched by name, first for the bone itself and then for
        // its parents, so that a finger it lacks follows the hand.
        for (int at = bone.number; at >= 0 && number < 0; at = own->bones.at(std::size_t(at)).parent)
            number = posed.FindBone(own->bones.at(std::size_t(at)).name);
        numbers.push_back(number);
    }
}

void Posing::FindHidden() {
    hiddenBones = model.hiddenBones;
    onlyBone = model.onlyBone;
    const int only = onlyBone.empty() ? -1 : skeleton->Find(onlyBone);
    shrunkTo.clear();
    for (const Bone& bone : skeleton->Model().bones) {
        // Needs parents before their children in the list, since a bone takes over what its parent
        // has. For root, arm and hand, a hidden arm gives -1, 1, 1; the arm as the only one shown
        // gives 1, -1, -1.
        const int own = int(shrunkTo.size()),
                  above = bone.parent < 0 ? only : shrunkTo[std::size_t(bone.parent)];
        const bool isHidden = above < 0 && std::ranges::count(hiddenBones, bone.name);
        shrunkTo.push_back(own == only ? -1 : isHidden ? own : above);
    }
}

void Posing::Update() {
    if (hiddenBones != model.hiddenBones || onlyBone != model.onlyBone)
        FindHidden();
    std::vector<Matrix> places = skeleton->MeshPlaces();
    for (std::size_t i = 0; i < shrunkTo.size(); i++)
        if (const int joint = shrunkTo[i]; joint >= 0)
            places[i] = Matrix::Place(
                places[std::size_t(joint)].Point(skeleton->Model().bones[std::size_t(joint)].made.origin), {},
                {});
    float3 low(INFINITY), high(-INFINITY);
    for (std::size_t i = 0; i < bones.size(); i++) {
        Matrix place = numbers[i] < 0 ? Matrix() : places[std::size_t(numbers[i])];
        // The longest axis scales the radius, so that the box also holds stretched parts; the
        // shortest one tells a collapsed bone.
        const auto [least, most] = std::minmax(
            {place.right.LengthSquared(), place.up.LengthSquared(), place.forward.LengthSquared()});
        const Vector3 centre = place.Point(mesh.bones[i].centre);
        // A bone is shrunk to nothing to hide its part; the library would divide by that.
        if (constexpr float Tiny = 1e-5f; least < Tiny * Tiny)
            place = Matrix::Place(centre, {}, Vector3::One * Tiny);
        bones[i] = PlaceOnCard(place);
        const float radius = mesh.bones[i].radius * std::sqrt(most);
        low = min(low, Floats(ToCard(centre)) - radius);
        high = max(high, Floats(ToCard(centre)) + radius);
    }
    box.set(low, high);
    UpdateShapes();
}

void Posing::UpdateShapes() {
    bool differs = false;
    for (std::size_t i = 0; i < weights.size(); i++) {
        const float weight = skeleton->Shape(mesh.shapes[i].name);
        differs |= std::exchange(weights[i], weight) != weight;
    }
    if (differs)
        mesh.Shape(weights, points);
}
