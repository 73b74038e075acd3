#pragma once

#include "engine/panels/Dialog.h"

/// Offers the first battle to who has never played and is about to play with others. It asks once: whoever
/// says to know how to play is believed.
class NewcomerQuestion : public Component {
public:
    static void Describe(ClassOf<NewcomerQuestion>& it);

    /// Has neither won that battle, nor said so, nor earned experience.
    static bool IsNewcomer();

    Ref<Dialog> question;

    // ---- The answers

    void LearnByPlaying();
    void PlayAtOnce();

private:
    void OnFirstFrame() override;
    void Ask();
};
