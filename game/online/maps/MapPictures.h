#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>

#include "engine/data/Image.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Routine.h"

/// The pictures of listed maps: from this device or, kept there for the next time, from the web service. They
/// come a few at a time, in the order in which they were asked for, and hold up no frame.
class MapPictures : public Component {
public:
    static void Describe(ClassOf<MapPictures>&) {}

    /// Null until it has come, and for maps without one.
    std::shared_ptr<const Image> Find(const std::string& uid);
    /// What still waits for its turn isn't wanted any more, until somebody asks for it again.
    void Forget();

    /// With the map's id.
    Event<const std::string&> Arrived;

private:
    void OnDisabled() override;
    Routine Work();
    Routine Get(std::string uid);

    std::deque<std::string> wanted;
    /// Null for those that are wanted or on their way, or have none.
    std::map<std::string, std::shared_ptr<const Image>> pictures;
    int workers = 0;
};
