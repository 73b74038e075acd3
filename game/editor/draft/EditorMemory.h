#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "game/editor/draft/Deeds.h"
#include "game/editor/draft/MapThings.h"
#include "game/editor/ground/GroundHistory.h"
#include "game/editor/pages/Catalogue.h"
#include "game/world/map/MapFolder.h"

/// What outlives the editor's scene while a match is tried on the map, so that whoever comes back can still
/// take back all that they did before. `MapDraft::GoesOn` says whether it still fits. Another room begins
/// without.
struct EditorMemory {
    // ---- Of each player

    Deeds::Steps steps, undone;
    GroundHistory ground{};
    /// What of it the map's files may lack: all that was changed here, and for a guest the whole.
    struct GroundNews {
        bool heights = false, weights = false, holes = false;
    } groundNews;
    /// Of this player on the ground, so far. No two have the same number.
    int strokes = 0;
    /// New things of this player, so far. Each has its number in its id.
    int things = 0;
    /// The things that this player has locked, by their ids; or all there are.
    std::set<int> locked;
    bool isAllLocked = false;
    /// Of the hand menu: the page that was open last, and the theme that was chosen on the page "Things".
    std::string page;
    Catalogue::Theme theme = Catalogue::Theme::Cliffs;

    // ---- Of the master

    /// The last copy that was made before guests came to this room: of which map, and when in real time.
    struct Copied {
        std::string uid;
        double at = 0;
        /// Before guests who found new work, not before the first.
        bool isFurther = false;
    };
    Copied copied;
    /// The land as all have left it, with the ids by which the deeds know its things.
    struct Left {
        /// Of the record that was saved for the match.
        MapVersion version;
        /// Whoever has come since has a higher number.
        int newestPlayer;
        struct Owned {
            MapThing thing;
            /// Who has had it last.
            int owner;
        };
        std::vector<Owned> things;
    };
    std::optional<Left> left;
};

inline PerGame<EditorMemory> editorMemory;
