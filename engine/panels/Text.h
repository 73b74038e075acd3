#pragma once

#include <string>

#include "engine/panels/Graphic.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Paragraph.h"
#include "engine/panels/Tint.h"

/// A text, an icon, or both. It breaks into lines
/// that fit its box, and is never cut off.
class Text : public Graphic {
public:
    static void Describe(ClassOf<Text>& it);

    const std::string& Get() const { return text; }
    bool IsTitle() const { return style == TextStyle::Title; }
    /// With tags for colours, line breaks, bold words and icons. Put foreign texts through `WithoutTags`.
    void SetText(std::string text);
    /// Shown as it stands, whatever is in it.
    void SetPlainText(std::string text);
    void SetColour(const Tint& colour);
    void SetIcon(const std::string& icon);
    /// In units; 0 is that of the style.
    void SetSize(float size);

    Vector2 Wanted(float width) override;
    /// In a box of that width, one of its words would not fit into a line.
    bool BreaksWords(float width);
    void Draw(Painter& painter, const Box& box) override;

private:
    enum class IconPlace { Before, Above, After };

    float Size() const;
    float IconSize() const;
    /// What the icon takes of the line, with its gap.
    float IconRoom() const;
    const Paragraph& Shaped();
    /// What others on the element take at its sides.
    float TakenBeside() const;
    /// What others on the element leave to the text.
    Area Room(const Box& box) const;

    std::string text;
    Tint colour;
    TextStyle style = TextStyle::Small;
    float size = 0;
    Horizontal x = Horizontal::Left;
    Vertical y = Vertical::Middle;
    bool tags = true;
    IconAsset icon;
    Tint iconColour;
    float iconSize = 0;
    bool showsLock = true;  // instead of the icon, while its control is locked
    IconPlace iconPlace = IconPlace::Before;

    std::optional<Paragraph> paragraph;
};
