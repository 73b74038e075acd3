/*
 * Keeps the list of firing places and steps through it in a ring. Bones are appended at creation,
 * so they come after the objects that were set.
 */
#include "game/actors/turrets/Sockets.h"

#include "engine/animation/Skeleton.h"

void Sockets::Describe(ClassOf<Sockets>& it) {
    it.Field("sockets", &Sockets::sockets);
    it.Field("socketBones", &Sockets::socketBones);
}

void Sockets::OnCreated() {
    for (const std::string& bone : std::exchange(socketBones, {})) {
        const Ref<Skeleton> skeleton = object.GetBelow<Skeleton>(Inactive::Include);
        sockets.push_back(skeleton->Object(skeleton->Find(bone)));
    }
}

void Sockets::AdvanceSocket() {
    // With three sockets it runs 0, 1, 2, 0.
    if (++currentSocket >= static_cast<int>(sockets.size()))
        currentSocket = 0;
}
