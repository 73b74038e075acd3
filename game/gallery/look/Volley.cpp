/*
 * After each drawn pause, the first included, creates the named template over the network where it
 * stands, without end.
 */
#include "game/gallery/look/Volley.h"

#include "engine/network/Network.h"
#include "game/gallery/look/ShowDice.h"

void Volley::Describe(ClassOf<Volley>& it) {
    it.Field("sent", &Volley::sent);
    it.Field("every", &Volley::every);
}

Routine Volley::Fire() {
    for (;;) {
        co_await Seconds(every.Draw(*showDice));
        network->Create(sent, transform.Position(), transform.Rotation(), OwnedBy::Room);
    }
}
