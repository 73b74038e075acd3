/*
 * Each late frame picks one thing to write, either the words of the running lesson or, without
 * lessons, an errand of the match. The arrow is set first, because an errand without a name is
 * written only while the arrow shows. The strip around the text is hidden when there is nothing to
 * say, and otherwise placed according to the mode.
 */
#include "game/tutorials/LessonLine.h"

#include <cmath>

#include "engine/panels/Box.h"
#include "engine/panels/Text.h"
#include "game/actors/visuals/Floating.h"
#include "game/command_ui/hud/ClearOfSigns.h"
#include "game/command_ui/placement/DepositSign.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/tutorials/ControlHint.h"
#include "game/tutorials/Lessons.h"

void LessonLine::Describe(ClassOf<LessonLine>& it) {
    it.Field("line", &LessonLine::line);
    it.Field("arrow", &LessonLine::arrow);
}

void LessonLine::OnLateFrame() {
    const Ref<Lessons> lessons = Lessons::instance;
    const Ref<MatchMode> mode = MatchMode::played;
    const std::optional<MatchMode::Errand> errand = lessons ? std::nullopt : Errand();
    // While a lesson asks for a button, the arrow would lead away from it.
    const bool leadsOn = lessons && !lessons->AsksForButton();
    // Has to come before isTold, which reads whether the arrow is on in this frame.
    PointTo(errand ? std::optional(errand->place) : leadsOn ? lessons->Goal() : std::nullopt);
    const bool isTaught = lessons && !lessons->IsPanelInView() && !ControlHint::IsPlayerAiming();
    const bool isTold = errand && (errand->isNamed || arrow->IsActiveSelf());
    std::string words = isTaught ? lessons->Words() : isTold ? errand->words : "";
    // Only the strip is switched off, not this object, so the next frame can bring it back.
    line->object.Parent()->SetActive(!words.empty());
    if (words.empty())
        return;
    // Where scores stand on top, it joins the other lines.
    constexpr float AboveTheOthers = 350;
    const bool areScoresOnTop = !lessons && (ModeNow().IsVersus() || ModeNow().isForBases);
    ClearOfSigns& place = *line->object.Parent()->Get<ClearOfSigns>();
    place.height = areScoresOnTop ? 0 : AboveTheOthers;
    place.sinks = areScoresOnTop;
    // Up there, others that come and go would push it onto a banner.
    line->object.Parent()->Get<Box>()->loose = !areScoresOnTop;
    if (const std::string left = isTaught && mode ? mode->Countdown() : ""; !left.empty())
        words += "  " + left;
    line->SetText(words);
    line->SetIcon(lessons ? "droid" : "pin");
}

// A deposit to be found goes before whatever the mode calls for.
std::optional<MatchMode::Errand> LessonLine::Errand() {
    if (const std::optional<Vector3> deposit = DepositSign::PlaceToFind())
        return MatchMode::Errand{*deposit, LocalizationManager::GetText("Build it on crystals")};
    return MatchMode::played ? MatchMode::played->Elsewhere() : std::nullopt;
}

void LessonLine::PointTo(std::optional<Vector3> goal) const {
    constexpr float InView = 38, MoreToLeaveIt = 5;
    const Ref<SceneObject> viewer = Viewer();
    const float bearing = goal && viewer ? BearingOf(*goal, viewer->transform) : 0;
    // Two limits keep the arrow from flickering: it appears beyond 43 degrees and goes at 38 or
    // less, so at 40 it stays as it was. Without a goal or viewer the bearing is 0, which hides
    // it.
    arrow->SetActive(std::abs(bearing) > InView + (arrow->IsActiveSelf() ? 0 : MoreToLeaveIt));
    // A bearing of 90 degrees leaves the arrow unturned, one of 0 turns it by 90, and one of -90
    // by 180.
    arrow->transform.SetLocalRotation(Quaternion::Euler(0, 0, 90 - bearing));
}
