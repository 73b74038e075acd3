/*
 * Asks each late frame which snap points lie near the carried piece, puts a ring from a growing
 * pool on each and turns it to the view. Without a carried piece, or with snapping off, the
 * meeting stays empty, which hides all rings.
 */
#include "game/editor/things/SnapMarks.h"

#include "engine/objects/Create.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/EditorSelection.h"
#include "game/editor/things/SnapPointController.h"
#include "game/foundation/sound/SoundManager.h"

void SnapMarks::Describe(ClassOf<SnapMarks>& it) {
    it.Field("mark", &SnapMarks::mark);
}

void SnapMarks::OnLateFrame() {
    const Ref<EditorActor> piece = EditorSelection::instance->Last();
    const bool isShown = piece && piece->IsCarried() && EditorOptions::instance->Now().snapObjects;
    SnapPointController::Meeting meeting;
    if (isShown)
        meeting = SnapPointController::MeetingOf(piece->object);
    // False is less than true, so the sound comes just in the frame in which the piece joins. An
    // empty meeting resets this, and the next join is heard again.
    if (std::exchange(isJoined, meeting.isJoined) < meeting.isJoined)
        SoundManager::instance->PlayItemSnapped();
    while (marks.size() < meeting.points.size())
        marks.push_back(Create(*mark, {.parent = object}));
    const Ref<Camera> view = Pointing::View();
    for (std::size_t place = 0; place < marks.size(); ++place) {
        marks[place]->SetActive(place < meeting.points.size());
        if (place >= meeting.points.size() || !view)
            continue;
        // The ring lies on its back.
        const Vector3 point = meeting.points[place];
        marks[place]->transform.SetPlace(
            point, Quaternion::Look(point - view->transform.Position()) * Quaternion::Euler(90, 0, 0));
    }
}
