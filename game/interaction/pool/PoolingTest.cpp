/*
 * Checks in a running game that pooled copies come back with their state restored, one through its
 * timed `DestroyIn` and one through a delayed `DestroyPoolObject`. The game runs on between the
 * checks, since both ways back need time to pass.
 */
#include <gtest/gtest.h>

#include "engine/content/Templates.h"
#include "engine/physics/RigidBody.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/pool/PoolingManager.h"
#include "game/testing/WholeGame.h"

namespace {

TEST(PoolingManager, HandsOutWhatHasComeBackAsGoodAsNew) {
    WholeGame game;
    Ref<SceneObject> timed, frozen;
    const auto take = [] {
        const Ref<SceneObject> copy = PoolingManager::instance().GetInstance(*Template("Loose thing"));
        copy->SetActive(true);
        return copy;
    };
    game.Do([&] {
        timed = take();
        frozen = take();
        ASSERT_NE(timed, frozen);
        PoolingManager::instance().SetupDestroyInToReset(*timed, true, 0.2f);
        // Comes after the setup, so that a `DestroyIn` added there has noted the scale from
        // before.
        timed->transform.SetLocalScale(Vector3::One * 3);
        VRInteractableItem::FreezeItem(*frozen, true);
        frozen->Get<VRInteractableItem>()->interactionDisabled = true;
        EXPECT_FALSE(frozen->Get<VRInteractableItem>()->selfBody());
        PoolingManager::instance().DestroyPoolObject(frozen, 0.5f);
    });
    game.Run(0.3f);
    game.Do([&] {
        EXPECT_TRUE(frozen->IsActive());
        // After 0.3 seconds the life of 0.2 is over but the delay of 0.5 isn't, so `timed` is free
        // and `frozen` still out.
        EXPECT_EQ(take(), timed);
        EXPECT_EQ(timed->transform.LocalScale(), Vector3::One);
        // Destroyed instead of handed back, so the pool has to skip it and give out `frozen`,
        // whose delay ends within the next run.
        timed->Destroy();
    });
    game.Run(0.3f);
    game.Do([&] {
        ASSERT_EQ(take(), frozen);
        const Ref<VRInteractableItem> item = frozen->Get<VRInteractableItem>();
        EXPECT_TRUE(item->CanInteract());
        EXPECT_FALSE(item->selfBody()->IsKinematic());
        EXPECT_EQ(item->selfBody()->Mass(), 0.4f);
    });
}

}  // namespace
