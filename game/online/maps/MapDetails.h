#pragma once

#include "engine/panels/Button.h"
#include "engine/panels/Picture.h"
#include "engine/panels/Selector.h"
#include "engine/panels/Text.h"
#include "engine/time/Routine.h"
#include "game/foundation/settings/GameModes.h"
#include "game/online/maps/MapList.h"

class AccessPicker;
class LeaderBoardUIController;
class MapBrowser;
class RulesPicker;

/// Tells of the chosen map, with its best scores, prepares the match that fits it, and starts that once the
/// map is here.
class MapDetails : public Component {
public:
    static void Describe(ClassOf<MapDetails>& it);

    // ---- Set by the template

    Ref<MapBrowser> browser;
    Ref<Picture> picture;
    Ref<Text> title, mode, award;
    /// For versus. Elsewhere it stands in place of scores, or is their tip.
    Ref<Text> description;
    /// What its author says that it changes; unseen when that is nothing.
    Ref<Text> modifiers;
    /// What players think of it on average, and how many; for the author.
    Ref<Text> rating;
    /// Shows all maps of the author.
    Ref<Button> author;
    Ref<Button> favourite, play;
    /// For one's own maps.
    Ref<Button> edit, erase;
    Ref<LeaderBoardUIController> scores;
    /// The way to more of them.
    Ref<Button> allScores;
    Ref<RulesPicker> rules;
    /// The three modes that need no more than two gates can be played on each other's maps.
    Ref<Selector> versusMode;
    /// What only those choose who stand together.
    Ref<SceneObject> forTogether;
    /// Many players and aliens at once are more than some computers can do.
    Ref<SceneObject> crowdWarning;
    /// Not asked in the lobby, where the room is there already.
    Ref<AccessPicker> access;
    /// All that is about a map.
    Ref<SceneObject> content;

    void Show(const wsMapInfo& map);
    void ShowNothing();
    void ShowPicture();
    void Play();

private:
    void OnCreated() override;
    void LeaveToOtherPages();
    void PrepareMatch();
    void TellOthers();
    void ShowDescription();
    void ShowFavourite();
    void ShowModifiers(const std::string& all);
    /// Of a map that the service doesn't know from its maker, the record tells the rules.
    Routine ReadModifiers(std::string uid);
    void ShowCrowdWarning();
    std::shared_ptr<const Image> Thumbnail() const;

    wsMapInfo map;
    RoutineHandle readingRules;
    /// The settings are those of its match.
    bool isPrepared = false;
    /// No map has been prepared in this scene.
    bool isFirst = true;
};
