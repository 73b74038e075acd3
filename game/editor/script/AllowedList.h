#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"
#include "game/editor/pages/ThingParameters.h"

class Button;
class List;
class Text;

/// Which weapons or units players may have on this map. Those with a mark they may have; without
/// any, they may have all.
class AllowedList : public Component {
public:
    static void Describe(ClassOf<AllowedList>& it);

    // ---- Set by the template
    Ref<List> rows;
    Ref<Text> title;
    /// Allows all of them again.
    Ref<Button> reset;

    enum class Kind { Weapons, Units };
    void Open(Kind which);
    static void AllowAll(Kind kind);

    /// "12 / 15".
    static std::string Count(Kind kind);
    static bool IsLimited(Kind kind);

private:
    void OnCreated() override;
    void Show();
    void Flip(int place);

    Kind kind = Kind::Weapons;
    std::vector<CrateWords::Choice> choices;
};
