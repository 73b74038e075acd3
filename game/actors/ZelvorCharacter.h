#pragma once

#include <optional>

#include "engine/maths/Colour.h"
#include "game/actors/ZelvorActor.h"

class PlayerVoiceManager;
class ZelvorPlayerController;

/// The body of a player or of a bot, as all in the room know it.
class ZelvorCharacter : public ZelvorActor {
public:
    static void Describe(ClassOf<ZelvorCharacter>& it);

    /// Set by the template.
    bool isBot = false;
    /// Bots have none.
    Ref<PlayerVoiceManager> voiceManager;
    /// Set by the match hub: the bot's number among the room's properties, from 1.
    int BotID = 0;
    /// Set by the rig, on this player's own character only.
    Ref<ZelvorPlayerController> myPlayerController;

    /// That of the view with this id; none when there is no such view or it is no character's.
    static Ref<ZelvorCharacter> Find(int viewId);

    /// The colour that the match has given its owner; none before that.
    std::optional<Colour> AssignedColour() const;
    /// Until one is assigned, the first of the palette that no other player has.
    Colour GetPlayerColor() const;
};
