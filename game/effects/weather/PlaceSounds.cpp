/*
 * Picks the entry for the current place once, then plays its loop and scatters single sounds
 * around the viewer. Play is a routine, so its waits do not hold up the game.
 */
#include "game/effects/weather/PlaceSounds.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/content/Scenes.h"
#include "engine/maths/Quaternion.h"
#include "engine/scenery/Camera.h"
#include "engine/sound/SoundSource.h"
#include "engine/sound/Sounds.h"
#include "engine/time/Routine.h"
#include "game/world/WorldBuilder.h"

void PlaceSounds::Place::Describe(ClassOf<Place>& it) {
    it.Field("names", &Place::names);
    it.Field("loop", &Place::loop);
    it.Field("volume", &Place::volume);
    it.Field("singles", &Place::singles);
    it.Field("pause", &Place::pause);
}

void PlaceSounds::Describe(ClassOf<PlaceSounds>& it) {
    it.Field("places", &PlaceSounds::places);
}

const PlaceSounds::Place* PlaceSounds::Here() const {
    // The order decides: the outer loop in the search runs over these names, so an entry for the
    // scene wins over one for the biome even if it stands later in `places`.
    std::vector<std::string> names{Game::Current()->scenes.Active().Name()};
    if (const Ref<WorldBuilder> builder = WorldBuilder::instance)
        names.push_back(builder->currentWorld.dungeonProcedural ? "Wreck"
                                                                : builder->currentWorld.environment.biome);
    for (const std::string& name : names)
        for (const Place& place : places)
            if (std::ranges::count(place.names, name))
                return &place;
    return nullptr;
}

void PlaceSounds::OnFirstFrame() {
    Start(Play());
}

Routine PlaceSounds::Play() {
    // Only then a generated world knows its biome.
    co_await Until([] { return !WorldBuilder::instance || WorldBuilder::instance->worldLoaded; });
    const Place* here = Here();
    if (!here)
        co_return;
    // Needed on the same object, as it is used without a check.
    const Ref<SoundSource> source = object.Get<SoundSource>();
    source->volume = here->volume;
    source->Play(here->loop);
    // An entry without singles ends the routine here, while its loop plays on. `here` points into
    // `places`, which must not change while this runs.
    while (!here->singles.empty()) {
        // A pause of 12 gives waits of 12 to 36 seconds.
        co_await Seconds(chance.Float(here->pause, 3 * here->pause));
        const Ref<Camera> eyes = Camera::Main();
        if (!eyes)
            continue;
        // Turned about the upright axis only, so the sound comes from the height of the eyes.
        const Vector3 way = Quaternion::Euler(0, chance.Float(0, 360), 0) * Vector3::Forward;
        sounds->PlayAt(chance.Pick(here->singles), eyes->transform.Position() + way * chance.Float(3, 8),
                       chance.Float(0.4f, 0.8f) * here->volume, source->group);
    }
}
