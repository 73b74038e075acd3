#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <utility>

#include "engine/data/Image.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

/// The pictures of listed maps: from this device or, kept there for the next time, from the web service. They
/// come a few at a time, in the order in which they were asked for, and hold up no frame. Only so many are
/// kept; those that nobody has asked for the longest make room, and on the disk the oldest.
class MapPictures : public Component {
public:
    static void Describe(ClassOf<MapPictures>&) {}

    /// For a tile of a list, or for the map that is chosen.
    enum class Size { Small, Large };

    /// Null until it has come, and for maps without one. Ask for the large one once the small one is here:
    /// then it lies on this device.
    std::shared_ptr<const Image> Find(const std::string& uid, Size size = Size::Small);
    /// The small one until the large one has come.
    std::shared_ptr<const Image> FindLargest(const std::string& uid);
    /// What still waits for its turn isn't wanted any more, until somebody asks for it again.
    void Forget();

    /// With the map's id, for each size.
    Event<const std::string&> Arrived;

private:
    void OnDisabled() override;
    Routine Work();
    using Key = std::pair<std::string, Size>;
    struct Known {
        /// Null while it is wanted or on its way, or when there is none.
        std::shared_ptr<const Image> image;
        int lastAsked = 0;
    };

    Routine Get(Key key);
    void MakeRoom();

    std::deque<Key> wanted;
    std::map<Key, Known> pictures;
    int workers = 0, questions = 0;
    /// On the disk, where there is only so much room for them.
    bool hasKeptMore = false;
};
