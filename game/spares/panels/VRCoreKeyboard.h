#pragma once

#include "engine/PerGame.h"
#include "engine/objects/Event.h"
#include "game/spares/panels/PanelKeyboard.h"

/// Asks for a text, and tells it to whoever listens. Kept for panels on which words are typed with the
/// pointer alone.
class VRCoreKeyboard : public PanelKeyboard {
public:
    static void Describe(ClassOf<VRCoreKeyboard>& it);

    /// Of any such keyboard, at Enter.
    static inline PerGame<Event<std::string>> FinishedTyping;
    /// The same, of this one.
    Event<std::string> Typed;

    /// The `type` of a text that is shown as dots; all others show it as it is.
    static constexpr int Password = 2;
    /// Without a text it goes on with what was typed and never entered, unless that was a password.
    void ShowKeyboard(const std::string& initialText, int type);
    /// For a button: it asks for words, and goes on with the last ones.
    void AskForWords() { ShowKeyboard("", 0); }

private:
    void OnDisabled() override;
    void OnEntered(const std::string& text) override;
};
