#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/panels/Picture.h"
#include "game/editor/draft/MapThings.h"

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
        /// What maps call it: of props, the name of their template.
        std::string id;
        /// The key of its name, which others may share.
        std::string title;
        /// The key of what it does, where neither name nor look tell that.
        std::string about;
        /// The same in maps on which players fight each other, if it differs there.
        std::string aboutAmongRivals;
        Theme theme = Theme::Bright;
        /// Empty for all of them.
        std::string biome;
        /// "Rocks" and "Plants" with `isCommon` are always at hand.
        std::string kind;
        bool isCommon = false;
        /// Others are there for maps that have them already.
        bool isOffered = true;
        /// Of its second level of detail.
        int triangles = 0;
        /// How many a map may have; 0 is any number.
        int most = 0;
        /// The modes that know it; none for all.
        std::vector<std::string> modes;
        /// The template that stands for it in the editor; none for props, which are their own.
        std::string look;
        /// Its place on the sheet, by rows from the top left.
        int picture = 0;
        /// What a new one is, but for its own id and its place.
        MapThing thing;

        /// Which of those with the same title that one page shows together, from 1; 0 for the only one.
        int number = 0;

        static void Describe(ClassOf<Entry>& it);

        /// As the player reads it: "Ice block 2".
        std::string Name() const;
        /// A space that does something to what is in it.
        bool IsZone() const { return theme == Theme::Special; }
    };

    // ---- Set by the template

    /// In the order in which pages show them.
    std::vector<Entry> entries;
    /// All their pictures.
    struct Sheet {
        PictureAsset picture;
        int columns = 1, rows = 1;

        static void Describe(ClassOf<Sheet>& it);
    };
    Sheet sheet;

    void ShowPicture(const Entry& entry, Picture& picture) const;

    /// None if there is no such entry.
    const Entry* Find(const std::string& id) const;
    /// The key of what it does on the edited map; empty where nothing need be said.
    static std::string AboutOf(const Entry& entry);
    /// What a thing of a map is one of; none for what only older maps have.
    const Entry* EntryOf(const MapThing& thing) const;
    /// Of several, the name of that with most triangles, and how many others there are: "Door + 3".
    std::string TitleOf(const std::vector<MapThing>& things) const;
    /// How it looks in the editor. None for what this game doesn't know.
    Ref<SceneObject> LookOf(const MapThing& thing) const;
    /// Whether the map that is open may have it.
    bool IsOffered(const Entry& entry) const;
    /// Those of which something is offered, in the order of the catalogue.
    std::vector<Theme> Themes() const;

    // ---- What lies in the land

    static constexpr int MostThings = 900, MostTriangles = 100'000;
    struct Counts {
        int things = 0, triangles = 0;
    };
    Counts Count() const;
    int Count(const Entry& entry) const;

    enum class Room { Enough, NoMoreOfThese, Full };
    /// Whether the land takes one more of an entry, and matches open it then. Too many triangles only warn.
    Room RoomFor(const Entry& entry) const;
    /// The same for several, each with those before it that have room. No entry has always room.
    std::vector<Room> RoomFor(const std::vector<const Entry*>& wanted) const;
    /// Whether there is room for some more of what the land has or had: older maps may have more than they
    /// could get now.
    Room RoomToKeep(const Entry& entry, int more) const;
    /// Tells the player why there is no room.
    void Refuse(Room room) const;

private:
    void OnCreated() override;
    void NumberNamesakes();

    std::unordered_map<std::string, const Entry*> byId;
    /// By their type or, of places, by their list: maps may have them without an id.
    std::unordered_map<std::string, const Entry*> marks;
};
