#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/content/Asset.h"
#include "engine/data/Image.h"
#include "engine/panels/Atlas.h"
#include "engine/panels/IconAsset.h"
#include "engine/panels/Theme.h"
#include "engine/panels/Typefaces.h"
#include "engine/time/SideTask.h"

class Canvas;

struct PictureKind {
    static constexpr const char* Folder = "panels/pictures";
    static constexpr const char* Ending = "";
};
/// A picture on a panel, with its ending: "turret.png".
using PictureAsset = Asset<PictureKind>;

/// All panels of a game, and what they share.
class Panels {
public:
    Panels();
    static Panels& Current();

    const Theme theme;
    const Typefaces faces;
    Atlas atlas;
    /// The size of the window in pixels, for the canvases on the screen.
    Vector2 window{1600, 900};

    /// Those that are on, as they came.
    const std::vector<Ref<Canvas>>& Canvases() const { return canvases; }
    /// Brings all meshes up to date. To be called before they are shown, even in the middle of a frame.
    void Update();

    /// Read at the first call, and kept while the scene lasts or somebody holds it. Throws when it is missing
    /// or damaged.
    std::shared_ptr<const Image> Picture(const PictureAsset& picture);
    /// It will be wanted soon. A page full of pictures opens faster when all are read side by side.
    void Expect(const PictureAsset& picture);

private:
    friend class Canvas;
    void Add(Canvas& canvas);
    void Remove(const Canvas& canvas);

    std::vector<Ref<Canvas>> canvases;
    std::map<std::string, std::weak_ptr<const Image>> pictures;
    std::map<std::string, SideTask<std::shared_ptr<const Image>>> expected;
    /// Of the scene that was active last.
    std::string scene;
    std::set<std::shared_ptr<const Image>> picturesOfScene;
};
