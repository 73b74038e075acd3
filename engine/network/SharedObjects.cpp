/*
 * Keeps the list of views by id and makes and ends the objects they sit on. CreateOwn takes ids
 * from the client, or from a range of its own for unshared objects, while CreateForeign first
 * checks what another player claims against the template here; both end in Build, which numbers
 * the views. Destroying an object leaves its entries in the list with an empty reference, and
 * Sweep clears them away.
 */
#include "engine/network/SharedObjects.h"

#include <limits>
#include <stdexcept>

#include "engine/content/Content.h"
#include "engine/content/Scenes.h"
#include "engine/content/Templates.h"
#include "engine/network/FewForEach.h"
#include "engine/network/MadeByMaster.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"

namespace {

std::vector<Ref<NetworkView>> ViewsOf(const SceneObject& object) {
    return object.GetAllBelow<NetworkView>(Inactive::Include);
}

int CountViews(const SceneObject& object) {
    return static_cast<int>(ViewsOf(object).size());
}

/// How many a player has made of a template that has `FewForEach`.
auto CountMade(const std::map<int, Ref<NetworkView>>& views, int creator, const std::string& templateName) {
    // A creator's ids run from FirstViewOf(creator) up to just before that of the next number, so
    // only this stretch of the map is walked. Destroyed views that are still listed don't count.
    return std::count_if(views.lower_bound(FirstViewOf(creator)), views.lower_bound(FirstViewOf(creator + 1)),
                         [&](const auto& entry) {
                             const Ref<NetworkView>& view = entry.second;
                             const Ref<FewForEach> few = view ? view->object.Get<FewForEach>() : nullptr;
                             return few && few->templateName == templateName;
                         });
}

}  // namespace

Ref<NetworkView> SharedObjects::Find(int id) const {
    const auto found = views.find(id);
    return found == views.end() ? nullptr : found->second;
}

std::vector<Ref<NetworkView>> SharedObjects::All() const {
    std::vector<Ref<NetworkView>> all;
    for (const auto& [id, view] : views)
        if (view)
            all.push_back(view);
    return all;
}

void SharedObjects::Adopt(NetworkView& view) {
    const Ref<NetworkView> holder = Find(view.id);
    if (holder.Get() == &view)
        return;
    // Find also gives none when the listed view has been destroyed, so view 101 of a new scene can
    // take over the entry of the old 101.
    if (!holder && view.id > 0 && IsFromScene(view.id))
        List(view, view.id);
    else
        view.id = 0;
}

void SharedObjects::AdoptSceneViews() {
    for (const Ref<NetworkView>& view : FindAll<NetworkView>(Inactive::Include))
        Adopt(*view);
}

Ref<SceneObject> SharedObjects::CreateOwn(RoomObject object, const ValueList& data, bool isShared) {
    const Ref<SceneObject> original = Template(object.templateName);
    if (!original)
        return {};
    const Ref<NetworkView> view = original->Get<NetworkView>();
    if (!view || view->id != 0)
        throw std::invalid_argument("The template " + object.templateName +
                                    " needs a NetworkView without an id to be created for all players");
    if (!IsPlausible(object.position))
        throw std::invalid_argument(object.templateName + " can't be created outside the world");
    if (isShared && original->Get<MadeByMaster>() && !client.Room().IsMaster())
        throw std::invalid_argument("Only the master creates " + object.templateName);
    // These three travel with the object, so that CreateForeign can compare them with its own
    // template.
    object.views = CountViews(*original);
    object.outlivesOwner = view->outlivesOwner;
    object.isFree = view->isFree;
    if (isShared) {
        object.view = client.Create(object, data.empty() ? std::nullopt : std::optional(data));
    } else {
        // Starts over before the sum below can overflow. With 3 views and nextOwnView at the
        // maximum minus 2, the ids would still fit, but the next start would not.
        if (nextOwnView > std::numeric_limits<int>::max() - object.views)
            nextOwnView = FirstViewOf(LastPlayer);
        object.view = std::exchange(nextOwnView, nextOwnView + object.views);
    }
    return Build(*original, object, data, isShared);
}

Ref<SceneObject> SharedObjects::CreateForeign(const RoomObject& object, const ValueList& data) {
    // The name comes from another player, so it is looked up before Template gets to see it.
    if (!Game::Current()->content.Templates().contains(object.templateName))
        throw std::invalid_argument("there is no such template");
    const Ref<SceneObject> original = Template(object.templateName);
    if (Game::Current()->templates.IsBase(object.templateName))
        throw std::invalid_argument("the template is only for others to build upon");
    const Ref<NetworkView> view = original ? original->Get<NetworkView>() : nullptr;
    if (!view)
        throw std::invalid_argument("the template has no NetworkView");
    if (view->id != 0)
        throw std::invalid_argument("the template is for scenes only");
    // The creator may have been the master, and have left since.
    const int creator = CreatorOf(object.view);
    // Refused only while the creator is still in the room without being its master. One who has
    // left passes, as do the master's own objects.
    if (original->Get<MadeByMaster>() && creator != client.Room().Master() &&
        client.Room().FindPlayer(creator))
        throw std::invalid_argument("only the master creates that");
    // Counts those already listed: with `most` at 2 and two of them here, the third is refused.
    // The master is exempt.
    if (const Ref<FewForEach> few = original->Get<FewForEach>();
        few && creator != client.Room().Master() &&
        CountMade(views, creator, object.templateName) >= few->most)
        throw std::invalid_argument("the player has enough of them");
    // Ids are handed out by counting through the views, so another number of them would give views
    // here ids that the creator never reserved.
    if (CountViews(*original) != object.views || view->outlivesOwner != object.outlivesOwner ||
        view->isFree != object.isFree)
        throw std::invalid_argument("the template has other views here");
    if (!IsPlausible(object.position))
        throw std::invalid_argument("its place is outside the world");
    return Build(*original, object, data, true);
}

bool SharedObjects::Destroy(SceneObject& object) {
    const Ref<NetworkView> view = object.Get<NetworkView>();
    if (view && view->IsShared()) {
        // The master may end what belongs to others; anyone else only their own.
        if (!view->IsMine() && !client.Room().IsMaster())
            return false;
        // The offline room outlasts scenes that are loaded without it, and would hold the id for ever.
        const bool concernsRoom = client.IsOnline() || !IsFromScene(view->id);
        if (concernsRoom && !client.Destroy(view->id)) {
            // A free object whose end the room didn't take is only hidden for now. True then means
            // that the end is under way, not that the object is gone.
            if (!view->isFree)
                return false;
            // It ends once the master agrees.
            client.CallMaster(view->id, "AskForEnd", {});
            view->awaitsEnd = true;
            object.SetActive(false);
            return true;
        }
    }
    // Reached by objects that no room knows and by those whose end the room has taken. The list
    // entry stays until the next Sweep.
    object.Destroy();
    return true;
}

void SharedObjects::Sweep(bool tellRoom) {
    std::erase_if(views, [&](const auto& entry) {
        const auto& [id, view] = entry;
        // The order matters, since client.Destroy acts: it is tried only for created objects of
        // this player that have vanished here. If it fails for a free one, the master is asked
        // instead.
        if (!view && tellRoom && !IsFromScene(id) && client.Room().IsMine(id) && !client.Destroy(id) &&
            client.Room().IsFree(id))
            client.CallMaster(id, "AskForEnd", {});
        return !view;
    });
}

void SharedObjects::EndRoomObjects() {
    // Walks a copy, as destroying may change the list. One object may take another with it, hence
    // the check.
    for (const Ref<NetworkView>& view : All())
        if (view && view->wasCreatedInRoom)
            view->object.Destroy();
    Sweep(false);
}

void SharedObjects::EndObjectsOfLeftRoom() {
    // Stores the current visit as it compares, so a change of room clears the objects once and
    // further calls do nothing.
    if (std::exchange(visit, client.Room().Visit()) != client.Room().Visit())
        EndRoomObjects();
}

Ref<SceneObject> SharedObjects::Build(const SceneObject& original, const RoomObject& object,
                                      const ValueList& data, bool isShared) {
    // Numbers the views in the order of ViewsOf, inactive ones included: an object at 2001 with
    // two views gets 2001 and 2002. CountViews uses the same list, so the count that was reserved
    // and the ids given out agree.
    const auto prepare = [&](SceneObject& made) {
        int id = object.view;
        // CountMade recognizes the object by this name later.
        if (const Ref<FewForEach> few = made.Get<FewForEach>())
            few->templateName = object.templateName;
        for (const Ref<NetworkView>& view : ViewsOf(made)) {
            view->creationData = data;
            view->wasCreatedInRoom = isShared;
            List(*view, id++);
        }
    };
    return Create(original, {.position = object.position, .rotation = object.rotation, .prepare = prepare});
}

void SharedObjects::List(NetworkView& view, int id) {
    view.id = view.object.sharedNumber = id;
    views[id] = view;
}
