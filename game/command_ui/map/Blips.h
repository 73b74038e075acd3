#pragma once

#include <string>
#include <vector>

#include "engine/panels/Graphic.h"

/// The marks on a map or a radar. They are no objects, so that hundreds cost little.
class Blips : public Graphic {
public:
    static void Describe(ClassOf<Blips>& it);

    struct Blip {
        enum class Form { Dot, Square, Icon, Arrow, Ring };

        Form form = Form::Dot;
        /// In metres east and north.
        Vector2 place;
        /// The name of one of the theme's.
        std::string colour;
        std::string icon = {};
        /// An arrow's heading in degrees; a ring's radius in metres.
        float measure = 0;
        /// Beside an icon, or alone.
        std::string letter = {};

        bool operator==(const Blip&) const = default;
    };

    /// Of a dot, in units; the other forms are larger.
    float size = 22;
    /// It brings its own round ground, as a radar has.
    bool isRound = false;

    /// Later ones lie on top. `reach` is how many metres there are from the middle to the edge; what is
    /// beyond is left out.
    void Show(std::vector<Blip> blips, float reach);
    const std::vector<Blip>& Shown() const { return blips; }

    void Draw(Painter& painter, const Box& box) override;

private:
    void Draw(Painter& painter, const Blip& blip, float unitsAMetre) const;
    void DrawSign(Painter& painter, const Blip& blip, Vector2 middle) const;

    std::vector<Blip> blips;
    float reach = 1;
};
