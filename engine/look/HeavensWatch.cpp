/*
 * Gathers what is switched on in the game into one set: the first surroundings, up to two suns and
 * the first planet. Pictures are read by side tasks that outlive the call, so the caller has to
 * ask again until it gets something: while a reading is under way, the answer is empty. File names
 * and images are kept between calls, so an unchanged name starts no new reading.
 */
#include "engine/look/HeavensWatch.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/content/Content.h"
#include "engine/objects/Contain.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Sun.h"
#include "engine/scenery/Surroundings.h"

namespace {

template <class T>
std::vector<Ref<T>> AllOn() {
    std::vector<Ref<T>> found = FindAll<T>();
    std::erase_if(found, [](const Ref<T>& one) { return !one->IsOn(); });
    return found;
}

}  // namespace

template <class Kind>
const std::shared_ptr<const Image>& HeavensWatch::Picture::Of(const Asset<Kind>& asset, int enough,
                                                              const CanTake& canTake) {
    // The new name is kept at once, whatever becomes of the reading, so a file that fails is not
    // tried again until the name changes.
    if (const std::string wanted = asset.File(); std::exchange(file, wanted) != wanted) {
        image = nullptr;
        reading.reset();
        if (!asset.IsNone())
            reading.emplace([path = Game::Current()->content.PathOf(wanted), wanted, enough] {
                return ReadPicture(path, wanted, enough);
            });
    }
    if (reading && canTake(*reading)) {
        Contain("reading the sky", [&] { image = std::make_shared<const Image>(reading->Take()); });
        reading.reset();
    }
    return image;
}

std::optional<Heavens> HeavensWatch::Now(int enough, const CanTake& canTake) {
    Heavens heavens;
    if (const std::vector<Ref<Surroundings>> all = AllOn<Surroundings>(); !all.empty())
        heavens.air = *all.front();
    heavens.sky = sky.Of(heavens.air.sky, enough, canTake);
    heavens.lightFrom = lightFrom.Of(heavens.air.lightFrom, enough, canTake);

    std::vector<Ref<Sun>> suns = AllOn<Sun>();
    // Only the first sun can throw shadows, so those that do move to the front. Of A, B and C,
    // where only C throws them, C and A are taken.
    std::ranges::stable_partition(suns,
                                  [](const Ref<Sun>& sun) { return sun->shadows && sun->strength > 0; });
    for (std::size_t i = 0; i < std::min(suns.size(), heavens.suns.size()); i++)
        heavens.suns[i] = {*suns[i], -suns[i]->transform.Forward()};

    if (const std::vector<Ref<Planet>> all = AllOn<Planet>(); !all.empty()) {
        heavens.planet = *all.front();
        heavens.toPlanet = all.front()->transform.Rotation();
        heavens.planetMap = planetMap.Of(heavens.planet->colourMap, enough / 2, canTake);
    }
    if (sky.reading || lightFrom.reading || planetMap.reading)
        return {};
    return heavens;
}
