#pragma once

#include "engine/objects/SceneObject.h"

/// Plays a template again and again at its place: each copy makes way for the next.
class Encore : public Component {
public:
    static void Describe(ClassOf<Encore>& it);

    Ref<SceneObject> act;
    float seconds = 10;

private:
    void OnFirstFrame() override { Repeat(0, seconds, &Encore::Begin); }
    void Begin();

    Ref<SceneObject> playing;
};
