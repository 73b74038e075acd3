#pragma once

#include <string>

#include "engine/PerGame.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

/// Plays a sound at a point for all in the room, by sending its number. A derived class has the table of
/// numbers; its object needs a view. In a scene without one nothing is played. Kept for sounds that belong to
/// no object in the room.
class NetworkAudio : public Component {
public:
    static void Describe(ClassOf<NetworkAudio>& it);

    /// The one that was created last.
    static inline Instance<NetworkAudio> instance;

    static void SendPlayClipAtPoint(const Sound& clip, Vector3 position, float volume);
    static void SendPlayClipAtPoint(const std::string& clipName, Vector3 position, float volume);
    static void SendPlayClipAtPoint(int clipId, Vector3 position, float volume);

protected:
    virtual int GetClipId(const Sound& clip) const = 0;
    virtual int GetClipId(const std::string& clipName) const = 0;
    /// None for a number that is not in the table.
    virtual Sound GetClip(int clipId) const = 0;

    void OnCreated() override { instance = *this; }

private:
    void PlayClipAtPoint(int clipId, Vector3 position, float volume);
};
