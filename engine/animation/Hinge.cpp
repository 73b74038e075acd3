/*
 * Stores where each part's bone rests when it is created, then places the bone from that rest plus
 * a share of the part's turn and shift. Starting from the stored rest rather than the current pose
 * keeps frames from adding up. `rests` and `parts` are matched by index.
 */
#include "engine/animation/Hinge.h"

#include "engine/maths/Numbers.h"

void Hinge::Part::Describe(ClassOf<Part>& it) {
    it.Field("bone", &Part::bone);
    it.Field("turn", &Part::turn);
    it.Field("shift", &Part::shift);
}

void Hinge::Describe(ClassOf<Hinge>& it) {
    it.Field("parts", &Hinge::parts);
    it.Field("seconds", &Hinge::seconds);
    it.Field("isSwung", &Hinge::isSwung);
}

void Hinge::OnCreated() {
    skeleton = object.GetAbove<Skeleton>(Inactive::Include);
    if (!skeleton)
        throw std::runtime_error("it needs a Skeleton above");
    const Transform& model = skeleton->transform;
    for (const Part& part : parts) {
        const int bone = skeleton->Find(part.bone);
        rests.push_back({bone, model.PointToLocal(skeleton->Position(bone)),
                         model.Rotation().Inverse() * skeleton->Rotation(bone)});
    }
    if (isSwung)
        Show(1);
}

void Hinge::OnLateFrame() {
    // With `seconds` at 2, a frame of 0.1 s moves the share by 0.05. Once it is back at 0 and not
    // swung, the bones are left alone.
    if (isSwung || shown > 0)
        Show(seconds > 0 ? shown + (isSwung ? 1 : -1) * FrameTime() / seconds : shown);
}

void Hinge::Show(float share) {
    shown = Clamp01(share);
    for (std::size_t i = 0; i < rests.size(); ++i) {
        const Transform& model = skeleton->transform;
        const Rest& rest = rests[i];
        skeleton->SetRotation(rest.bone,
                              model.Rotation() * Quaternion::Euler(parts[i].turn * shown) * rest.rotation);
        skeleton->SetPosition(rest.bone, model.PointToWorld(rest.position + parts[i].shift * shown));
    }
}
