#pragma once

#include "engine/panels/Graphic.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Tint.h"

/// A picture from the content or from code.
class Picture : public Graphic {
public:
    static void Describe(ClassOf<Picture>& it);

    /// Inside shows all of it, Cover fills the box and cuts off what is too much.
    enum class Fit { Inside, Cover, Stretch };

    void SetPicture(const std::string& picture);
    void SetImage(std::shared_ptr<const Image> image);
    /// Shows only that part of it, as if it were the whole; in shares of its size, from the bottom left.
    void SetPart(const Area& part);
    /// None when it is a plain colour.
    const std::shared_ptr<const Image>& GetImage();
    /// What it is multiplied with.
    void SetColour(const Tint& colour);

    void Draw(Painter& painter, const Box& box) override;

private:
    void OnEnabled() override;

    PictureAsset picture;
    std::shared_ptr<const Image> image;
    Tint colour;
    Area part{{0, 0}, {1, 1}};
    Fit fit = Fit::Inside;
    float zoom = 1;
    Vector2 focus{0.5f, 0.5f};  // the place in the picture that is in the middle
};
