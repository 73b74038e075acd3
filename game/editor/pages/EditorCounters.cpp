/*
 * Shows how many things and triangles the map holds against the most it may hold, as text and as
 * bars. Each frame compares the draft's count of changes with the one last shown. A refresh notes
 * that count and sets the time of the next one, so the catalogue counts after a change or when
 * that time has come, not in each frame.
 */
#include "game/editor/pages/EditorCounters.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"
#include "engine/text/NumberText.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/Catalogue.h"

namespace {

void ShowShare(Bar& bar, int used, int most) {
    // Divided as floats, since two ints would give 0 until the limit is reached.
    const float share = float(used) / float(most);
    bar.SetValue(std::min(share, 1.0f));
    // The colour goes by the uncapped share: exactly full is still "warning", and only more than
    // that is "danger".
    bar.SetColour(share < 0.8f ? "own" : share <= 1 ? "warning" : "danger");
}

}  // namespace

void EditorCounters::Describe(ClassOf<EditorCounters>& it) {
    it.Field("things", &EditorCounters::things);
    it.Field("triangles", &EditorCounters::triangles);
    it.Field("thingsBar", &EditorCounters::thingsBar);
    it.Field("trianglesBar", &EditorCounters::trianglesBar);
}

void EditorCounters::OnFrame() {
    if (MapDraft::instance->Changes() != changesShown || Game::Current()->clock.HasReachedReal(nextRefresh))
        Refresh();
}

void EditorCounters::Refresh() {
    constexpr int Thousand = 1000;
    nextRefresh = Game::Current()->clock.RealNow() + 1;
    changesShown = MapDraft::instance->Changes();
    const Catalogue::Counts counts = Catalogue::instance->Count();
    things->SetText(Plain(double(counts.things)) + " / " + Plain(double(Catalogue::MostThings)));
    // Whole thousands, rounded down: 1999 triangles show as 1. The bar below gets the exact
    // numbers.
    triangles->SetText(Plain(double(counts.triangles / Thousand)) + " / " +
                       Plain(double(Catalogue::MostTriangles / Thousand)) + "\u00a0k");
    ShowShare(*thingsBar, counts.things, Catalogue::MostThings);
    ShowShare(*trianglesBar, counts.triangles, Catalogue::MostTriangles);
}
