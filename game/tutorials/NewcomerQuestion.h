#pragma once

#include <functional>

#include "engine/PerGame.h"
#include "engine/panels/Dialog.h"

/// Offers the first battle to who has never played and is about to play with others. It asks once: whoever
/// says to know how to play is believed, and goes on to what they wanted.
class NewcomerQuestion : public Component {
public:
    static void Describe(ClassOf<NewcomerQuestion>& it);

    /// None outside of the hangar.
    static inline Instance<NewcomerQuestion> instance;

    /// Has neither won that battle, nor said so, nor earned experience.
    static bool IsNewcomer();
    /// For what leads to others: at once, or when a newcomer has said to know how to play.
    static void AskBefore(std::function<void()> next);

    Ref<Dialog> question;

    // ---- The answers

    void LearnByPlaying();
    void PlayAtOnce();

private:
    void OnCreated() override { instance = *this; }
    void OnFirstFrame() override;
    void OnSectionOpened();

    std::function<void()> next;
};
