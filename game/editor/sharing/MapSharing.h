#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/time/Routine.h"
#include "engine/web/WebCall.h"
#include "game/online/service/Fetched.h"

/// Brings the edited map to the web service, for its master. A private map goes there whole after each save;
/// a published one only by `Publish`, since it has to be checked first. It belongs beside the `MapDraft`.
///
/// It counts as shared once the service has said so to all of its parts. Until then it knows why not.
class MapSharing : public Component {
public:
    static void Describe(ClassOf<MapSharing>& it);

    /// None outside of the editor.
    static inline Instance<MapSharing> instance;

    /// Where the map is, as it was saved last; or that this has failed.
    enum class Place { Unsaved, UnderWay, OnService, OnlyHere, Failed };
    Place Where() const { return place; }
    /// What the player is told when it is only here or has failed, in their language.
    std::string Reason() const;
    Event<> Changed;

    /// Saves it with that status: 1 or 2 offers it to all, and 0 takes it off all lists. Without the
    /// service's consent the status is what it was.
    void Publish(int status);
    /// Whether that has worked, with the reason if not.
    Event<bool, const std::string&> Published;
    bool IsPublishing() const { return publishing.has_value(); }

private:
    void OnCreated() override;
    void OnFirstFrame() override;

    void OnOpened();
    void OnSaved(bool isWhole);
    Routine Bring();
    /// Services can lose their records, or go on with older ones.
    Routine BringIfLost();
    bool TakeNewId();
    void Show(Place now, const std::vector<ServiceProblem>& why = {});
    void ShowOnlyHere(const std::optional<ServiceProblem>& problem);
    void EndPublishing(const std::optional<ServiceProblem>& problem);
    void LogVisit();

    Place place = Place::Unsaved;
    std::vector<ServiceProblem> reasons;
    struct Publishing {
        int statusBefore;
        /// The first one with the new status; none until it is saved.
        std::optional<int> version;
    };
    std::optional<Publishing> publishing;
    /// The newest version that was given to `MapUploads`.
    int sentLast = 0;
    /// Why the status is what it was, until that is saved.
    std::optional<ServiceProblem> refusal;
    /// The map has left it to somebody else's. That happens once, whatever the service says.
    std::string lostId;
    bool hasNewId = false;
    WebCall visit;
};
