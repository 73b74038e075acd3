#pragma once

#include <string>
#include <vector>

#include "engine/maths/Random.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/Sound.h"

/// What is heard where nothing happens: the `SoundSource` on its object plays what goes on all around, and
/// now and then a small sound comes from somewhere near.
class PlaceSounds : public Component {
public:
    struct Place {
        /// Of scenes, and of the biomes of maps. A scene counts more than its biome; rooms are those of a
        /// "Wreck".
        std::vector<std::string> names;
        Sound loop;
        float volume = 0.6f;
        std::vector<Sound> singles;
        /// Seconds from one to the next are between this and three times as many.
        float pause = 12;

        static void Describe(ClassOf<Place>& it);
    };

    static void Describe(ClassOf<PlaceSounds>& it);

    std::vector<Place> places;

private:
    void OnFirstFrame() override;
    Routine Play();

    /// Null where a place has none.
    const Place* Here() const;

    // Its own, so that what is only heard changes nothing else that chance decides.
    Random chance{1};
};
