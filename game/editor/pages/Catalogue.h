#pragma once

#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/panels/Picture.h"
#include "game/editor/MapThings.h"

/// All that players can put into the land of a map, and how much of it lies there. `content/authoring`
/// writes its entries.
class Catalogue : public Component {
public:
    static void Describe(ClassOf<Catalogue>& it);

    /// None outside of the editor.
    static inline Instance<Catalogue> instance;

    enum class Theme {
        Bright,
        Dark,
        SciFi,
        Ancient,
        Units,
        Space,
        Special,
        City,
        BasicShape,
        Decals,
        Thermogen,
        Military,
        Cliffs,
        Vegetation,
        TitanBase
    };

    struct Entry {
        std::string id;
        /// The key of its name.
        std::string title;
        Theme theme = Theme::Bright;
        /// Empty for all of them.
        std::string biome;
        /// "Rocks" and "Plants" with `isCommon` are always at hand.
        std::string kind;
        bool isCommon = false;
        /// Of its second level of detail.
        int triangles = 0;
        /// How many a map may have; 0 is any number.
        int most = 0;
        /// The modes that know it; none for all.
        std::vector<std::string> modes;
        /// What a new one is, but for its id and place.
        MapThing thing;

        static void Describe(ClassOf<Entry>& it);
    };

    /// In the order in which pages show them.
    std::vector<Entry> entries;

    /// None if there is no such entry.
    const Entry* Find(const std::string& id) const;
    /// What a thing of a map is a copy of; none for what only older maps have.
    const Entry* EntryOf(const MapThing& thing) const;
    /// Whether the map that is open may have it.
    bool IsOffered(const Entry& entry) const;

    // ---- What lies in the land

    static constexpr int MostThings = 900, MostTriangles = 100'000;
    struct Counts {
        int things = 0, triangles = 0;
    };
    Counts Count() const;
    int Count(const Entry& entry) const;

    enum class Room { Enough, NoMoreOfThese, Full };
    /// Whether the land takes some more of an entry. Too many triangles only warn.
    Room RoomFor(const Entry& entry, int more = 1) const;

private:
    void OnCreated() override { instance = *this; }
};
