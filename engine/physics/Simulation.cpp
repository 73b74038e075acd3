/*
 * Runs Bullet's world with a division of its own: colliders have shapes and places in the broad
 * phase, while bodies have only mass and speed. The broad phase finds pairs, Meet decides which of
 * them are looked at closely, and the bodies then stand in for their colliders in the sleeping
 * islands and while contacts are solved. A step first finds the speeds of kinematic bodies, then
 * applies gravity, collides, solves and moves the bodies. Colliders report their own moves, marked
 * with the number of the coming step, so that resting pairs cost little.
 */
#include "engine/physics/Simulation.h"

#include <BulletCollision/CollisionDispatch/btSimulationIslandManager.h>
#include <LinearMath/btAabbUtil2.h>
#include <btBulletDynamicsCommon.h>

#include <algorithm>
#include <cmath>

#include "engine/objects/SceneObject.h"
#include "engine/physics/Bullet.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

namespace {

/// A kinematic body that is faster than this was put elsewhere, and pushes nothing on its way.
constexpr float FastestPush = 50;
/// Share of a joint's slack that is taken up in one step.
constexpr float JointFirmness = 0.6f;

// Holds only for solids that a RigidBody made, as those in m_nonStaticRigidBodies are; the ground
// has no such pointer.
RigidBody& BodyOf(const btRigidBody& body) {
    return *static_cast<RigidBody*>(body.getUserPointer());
}

/// A sweep that passes its hits through a filter.
class SweepResult : public btCollisionWorld::ConvexResultCallback {
public:
    // Keeps only a reference to the filter, which has to outlive the sweep.
    explicit SweepResult(const std::function<bool(const Collider&)>& sees) : sees(sees) {}

    Simulation::Swept found;

private:
    // Bullet asks this before it looks at a shape, so what the filter refuses can't shorten the
    // sweep.
    bool needsCollision(btBroadphaseProxy* proxy) const override { return sees(ColliderOf(*proxy)); }

    btScalar addSingleResult(btCollisionWorld::LocalConvexResult& result, bool isWorldNormal) override {
        // What the shape touches at the start doesn't count, or a body that leans on something
        // could never leave it. The closest share stays as it was, and the search goes on.
        if (result.m_hitFraction <= 0)
            return 1;
        const btVector3& normal = result.m_hitNormalLocal;
        // Bullet then passes over whatever lies further away, so the last hit that is stored is
        // the nearest.
        m_closestHitFraction = result.m_hitFraction;
        found = {
            &ColliderOf(*result.m_hitCollisionObject), result.m_hitFraction,
            FromBullet(result.m_hitPointLocal),
            FromBullet(isWorldNormal ? normal
                                     : result.m_hitCollisionObject->getWorldTransform().getBasis() * normal),
            result.m_localShapeInfo ? result.m_localShapeInfo->m_triangleIndex : -1};
        return m_closestHitFraction;
    }

    const std::function<bool(const Collider&)>& sees;
};

}  // namespace

// Bullet's objects, which point to one another, in one place, so that users of the simulation
// needn't know them.
struct Simulation::Parts {
    /// Colliders of one body never meet, nor do those that belong to none.
    struct PairFilter : btOverlapFilterCallback {
        bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override {
            // Two colliders without a body both have null here, so the one comparison turns them
            // away as well.
            return ColliderOf(*a).body != ColliderOf(*b).body;
        }
    };

    /// Bullet's, which would look for pairs among things that stand still, too: where thousands lie in one
    /// another, that takes minutes.
    class Broadphase : public btDbvtBroadphase {
    public:
        /// For a collider without a body. It goes straight to those that rest, and meets only what moves.
        btBroadphaseProxy* AddStill(const btVector3& low, const btVector3& high, btCollisionObject& solid) {
            // Bullet frees the proxy in destroyProxy with its own aligned allocator, so it has to
            // come from the same one.
            auto* proxy = new (btAlignedAlloc(sizeof(btDbvtProxy), 16)) btDbvtProxy(low, high, &solid, 1, 1);
            const btDbvtVolume volume = btDbvtVolume::FromMM(low, high);
            // STAGECOUNT is the stage of things at rest. It has to agree with both the tree and
            // the list that hold the proxy, since Bullet picks by it where to remove the proxy
            // from.
            proxy->stage = STAGECOUNT;
            // The pair cache tells proxies apart by this number, so it must be unique.
            proxy->m_uniqueId = ++m_gid;
            proxy->leaf = m_sets[FIXED_SET].insert(volume, proxy);
            btDbvtProxy*& first = m_stageRoots[STAGECOUNT];
            // Puts the proxy at the head of the doubly linked list of resting ones: links[0] is
            // the one before, links[1] the one after.
            proxy->links[1] = first;
            if (first)
                first->links[0] = proxy;
            first = proxy;
            // Tells Bullet how many leaves of the changed tree are left to rebalance, which it
            // does bit by bit in later steps.
            m_fixedleft = m_sets[FIXED_SET].m_leaves;
            Noter noter(*m_paircache, *proxy);
            // Only the tree of moving things is searched. Bodies that have come to rest are in the
            // other one, and MeetResting finds those.
            m_sets[DYNAMIC_SET].collideTV(m_sets[DYNAMIC_SET].m_root, volume, noter);
            return proxy;
        }

    private:
        struct Noter : btDbvt::ICollide {
            Noter(btOverlappingPairCache& pairs, btDbvtProxy& proxy) : pairs(pairs), proxy(proxy) {}
            void Process(const btDbvtNode* other) override {
                pairs.addOverlappingPair(&proxy, static_cast<btDbvtProxy*>(other->data));
            }
            btOverlappingPairCache& pairs;
            btDbvtProxy& proxy;
        };
    };

    class Dispatcher : public btCollisionDispatcher {
    public:
        Dispatcher(btCollisionConfiguration& configuration, const Simulation& simulation)
            : btCollisionDispatcher(&configuration), simulation(simulation) {
            // Bullet takes a plain function here, which is why Meet is static and gets its
            // dispatcher back by a cast.
            setNearCallback(&Meet);
        }

        static bool IsPushed(const Collider& collider) {
            return collider.body && !collider.body->isKinematic;
        }
        static void WakePushed(const Collider& collider) {
            if (IsPushed(collider))
                collider.body->Wake();
        }
        /// Whether the two stop each other.
        static bool AreSolid(const Collider& a, const Collider& b) {
            // One of the two must be able to give way: between kinematic or still colliders there
            // is nothing to solve.
            return !a.isTrigger && !b.isTrigger && (IsPushed(a) || IsPushed(b));
        }
        bool IsMoving(const Collider& collider) const {
            // A collider without a body counts as moving for one step. Moved while stepCount is 7,
            // it is marked 8; the next step raises the count to 8 and sees it move, and step 9
            // doesn't.
            return collider.body ? !collider.body->IsAsleep() : collider.movedInStep == simulation.stepCount;
        }

    private:
        /// Looks closely at a pair whose bounds overlap.
        static void Meet(btBroadphasePair& pair, btCollisionDispatcher& dispatcher,
                         const btDispatcherInfo& info) {
            const auto& self = static_cast<const Dispatcher&>(dispatcher);
            Collider& a = ColliderOf(*pair.m_pProxy0);
            Collider& b = ColliderOf(*pair.m_pProxy1);
            const unsigned step = self.simulation.stepCount;
            // A pair is dropped when it may not meet, or when it neither stops anything nor has
            // anyone listening. This is asked in each step, since layers, triggers and listeners
            // can change while the bounds still overlap.
            if (!self.simulation.MayMeet(a, b) || (!AreSolid(a, b) && !a.IsHeard(step) && !b.IsHeard(step))) {
                if (pair.m_algorithm) {
                    // Its contacts go with it.
                    WakePushed(a);
                    WakePushed(b);
                    // The algorithm lies in the dispatcher's own memory, so it is destroyed by
                    // hand and then given back. The null lets the pair start afresh if it may meet
                    // again.
                    pair.m_algorithm->~btCollisionAlgorithm();
                    dispatcher.freeCollisionAlgorithm(pair.m_algorithm);
                    pair.m_algorithm = nullptr;
                }
                return;
            }
            // Two that rest keep the contacts they had.
            if (!pair.m_algorithm || self.IsMoving(a) || self.IsMoving(b))
                defaultNearCallback(pair, dispatcher, info);
        }

        const Simulation& simulation;
    };

    // Bullet's world with those stages replaced that expect a body to have a shape of its own.
    class World : public btDiscreteDynamicsWorld {
    public:
        World(Parts& parts, const Simulation& simulation)
            : btDiscreteDynamicsWorld(&parts.dispatcher, &parts.broadphase, &parts.solver,
                                      &parts.configuration),
              simulation(simulation) {
            // Together with the empty updateAabbs this leaves the bounds to Simulation::Move; a
            // collider that moves without it would be missed.
            setForceUpdateAllAabbs(false);
            getSolverInfo().m_erp = JointFirmness;
        }

        /// Without a place in the broad phase: only its colliders have one.
        void Add(btRigidBody& body) {
            body.setWorldArrayIndex(m_collisionObjects.size());
            m_collisionObjects.push_back(&body);
            m_nonStaticRigidBodies.push_back(&body);
        }

        /// What rests is kept among the still things, where a new one of these doesn't look.
        void MeetResting(btBroadphaseProxy& still) {
            for (int i = 0; i < m_nonStaticRigidBodies.size(); ++i)
                for (Collider* own : BodyOf(*m_nonStaticRigidBodies[i]).colliders)
                    if (btBroadphaseProxy* at = own->solid ? own->solid->getBroadphaseHandle() : nullptr;
                        at &&
                        TestAabbAgainstAabb2(at->m_aabbMin, at->m_aabbMax, still.m_aabbMin, still.m_aabbMax))
                        getPairCache()->addOverlappingPair(&still, at);
        }

    private:
        Dispatcher& Own() const { return static_cast<Dispatcher&>(*m_dispatcher1); }

        // Colliders tell of their moves.
        void updateAabbs() override {}
        // `integrateTransforms` looks ahead instead.
        void createPredictiveContacts(btScalar) override {}

        void applyGravity() override {
            for (int i = 0; i < m_nonStaticRigidBodies.size(); ++i) {
                btRigidBody& body = *m_nonStaticRigidBodies[i];
                // Comes before the question whether the body is active, so one that it wakes gets
                // its gravity in this same step.
                BodyOf(body).NoticeFreedom();
                if (body.isActive() && !body.isKinematicObject() && BodyOf(body).useGravity)
                    body.applyCentralForce(ToBullet(simulation.gravity) * body.getMass());
            }
        }

        /// Finds how fast kinematic bodies were moved, for what stands on them.
        void saveKinematicState(btScalar step) override {
            for (int i = 0; i < m_nonStaticRigidBodies.size(); ++i) {
                btRigidBody& body = *m_nonStaticRigidBodies[i];
                if (!body.isActive() || !body.isKinematicObject())
                    continue;
                // Those that were not moved let what lies on them sleep.
                if (body.getInterpolationWorldTransform() == body.getWorldTransform())
                    body.forceActivationState(ISLAND_SLEEPING);
                btVector3 velocity, turning;
                btTransformUtil::calculateVelocity(body.getInterpolationWorldTransform(),
                                                   body.getWorldTransform(), step, velocity, turning);
                // At 0.02 s a step, a move of 0.5 m is 25 metres a second and pushes; one of 2 m
                // is 100, and the body gets no speed or turn at all.
                const bool isPush = velocity.length() < FastestPush;
                body.setLinearVelocity(isPush ? velocity : btVector3(0, 0, 0));
                body.setAngularVelocity(isPush ? turning : btVector3(0, 0, 0));
                // Kept as the starting point from which the next step measures.
                body.setInterpolationWorldTransform(body.getWorldTransform());
            }
            // What lay on them may have nothing below it now.
            WakeTouched();
        }

        /// Whatever touches something that was moved.
        void WakeTouched() const {
            // Only movers that no force pushes, kinematic or without a body, wake others here.
            // Dynamic bodies do so through their islands.
            ForSolid([this](btPersistentManifold&, const Collider& a, const Collider& b) {
                if (Own().IsMoving(a) && !Dispatcher::IsPushed(a))
                    Dispatcher::WakePushed(b);
                if (Own().IsMoving(b) && !Dispatcher::IsPushed(b))
                    Dispatcher::WakePushed(a);
            });
        }

        /// Bodies whose colliders touch, or that a joint ties, sleep and wake together.
        void calculateSimulationIslands() override {
            // Asked again, now that the collisions have found new contacts, and before the islands
            // are judged by who is awake.
            WakeTouched();
            btSimulationIslandManager& islands = *getSimulationIslandManager();
            // The order matters: this gives each body its tag, the unions below join the tags, and
            // storeIslandActivationState writes the result back.
            islands.updateActivationState(this, m_dispatcher1);
            const auto unite = [&](const btRigidBody& a, const btRigidBody& b) {
                // Static and kinematic bodies stay out, or all that stands on one platform would
                // be a single island and keep itself awake.
                if (!a.isStaticOrKinematicObject() && !b.isStaticOrKinematicObject())
                    islands.getUnionFind().unite(a.getIslandTag(), b.getIslandTag());
            };
            // Contacts name colliders and not bodies, so Bullet can't join the bodies by itself.
            ForSolid([&](btPersistentManifold&, const Collider& a, const Collider& b) {
                if (a.body && b.body)
                    unite(*a.body->solid, *b.body->solid);
            });
            for (int i = 0; i < m_constraints.size(); ++i)
                unite(m_constraints[i]->getRigidBodyA(), m_constraints[i]->getRigidBodyB());
            islands.storeIslandActivationState(this);
        }

        /// Lets the bodies stand in for their colliders while the contacts are solved.
        void solveConstraints(btContactSolverInfo& info) override {
            struct Lent {
                btPersistentManifold* contact;
                const btCollisionObject *first, *second;
            };
            std::vector<Lent> lent;
            ForSolid([&](btPersistentManifold& contact, const Collider& a, const Collider& b) {
                for (int i = 0; i < contact.getNumContacts(); ++i) {
                    btManifoldPoint& point = contact.getContactPoint(i);
                    // The geometric mean: 0.4 against 0.9 gives 0.6, and 0 on either side makes
                    // the contact slide freely. The floor keeps a negative product out of the
                    // root.
                    point.m_combinedFriction = std::sqrt(std::max(0.0f, a.friction * b.friction));
                    // The livelier of the two decides, so a ball bounces on a floor that has no
                    // bounce.
                    point.m_combinedRestitution = std::max(0.0f, std::max(a.bounce, b.bounce));
                }
                lent.push_back({&contact, contact.getBody0(), contact.getBody1()});
                contact.setBodies(a.body ? a.body->solid.get() : a.solid.get(),
                                  b.body ? b.body->solid.get() : b.solid.get());
            });
            btDiscreteDynamicsWorld::solveConstraints(info);
            // Everything else reads the two sides of a contact as colliders, among them ForSolid
            // and Meet, so none of these may run before this loop is done.
            for (const Lent& one : lent)
                one.contact->setBodies(one.first, one.second);
        }

        void integrateTransforms(btScalar step) override {
            for (int i = 0; i < m_nonStaticRigidBodies.size(); ++i) {
                btRigidBody& body = *m_nonStaticRigidBodies[i];
                if (!body.isActive() || body.isKinematicObject())
                    continue;
                // After the contacts are solved, so that they can't push a body along a held axis,
                // and before FreeShare, which reads the resulting speed.
                BodyOf(body).Restrain(step);
                btTransform next;
                // A shorter time shortens both the way and the turn. The speed stays whole, so the
                // contact in the next step is struck with full force.
                body.predictIntegratedTransform(step * FreeShare(BodyOf(body), step), next);
                body.proceedToTransform(next);
            }
        }

        /// How much of its way a body can go in this step without jumping through something.
        float FreeShare(const RigidBody& body, float step) const {
            const btVector3 way = body.solid->getLinearVelocity() * step;
            // Slow bodies, and those without solid colliders, whose thickness is 0, need no sweep.
            // A box 0.2 m thick has a thickness of 0.1: at 10 metres a second and 0.02 s it goes
            // 0.2 m and is swept, with a ball of radius 0.05.
            if (body.thickness <= 0 || way.length2() <= body.thickness * body.thickness)
                return 1;
            // Half as thick as the body: it doesn't brush what the body slides along, and ends up touching.
            const btSphereShape core(body.thickness / 2);
            const btVector3& from = body.solid->getWorldTransform().getOrigin();
            return simulation
                .Sweep(core, FromBullet(from), FromBullet(from + way),
                       [&](const Collider& other) {
                           // Only what can really stop it counts: nothing of its own, no triggers,
                           // and nothing that all its solid colliders ignore.
                           return other.body != &body && !other.isTrigger &&
                                  std::ranges::any_of(body.colliders, [&](const Collider* own) {
                                      return !own->isTrigger && simulation.MayMeet(*own, other);
                                  });
                       })
                .share;
        }

        template <class Visit>
        void ForSolid(Visit visit) const {
            // Visits solid pairs with at least one contact point; a manifold can be empty while
            // the bounds overlap and the shapes don't touch. It reads both sides as colliders, so
            // it can't be used while bodies are lent to the contacts.
            for (int i = 0; i < m_dispatcher1->getNumManifolds(); ++i) {
                btPersistentManifold& contact = *m_dispatcher1->getManifoldByIndexInternal(i);
                Collider &a = ColliderOf(*contact.getBody0()), &b = ColliderOf(*contact.getBody1());
                if (contact.getNumContacts() > 0 && Dispatcher::AreSolid(a, b))
                    visit(contact, a, b);
            }
        }

        const Simulation& simulation;
    };

    explicit Parts(const Simulation& simulation)
        : dispatcher(configuration, simulation), world(*this, simulation) {
        // Set before anything is added, so that no pair gets into the cache unfiltered.
        broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&filter);
    }

    // The order counts: members are made from top to bottom and destroyed the other way round. The
    // dispatcher needs the configuration, and the world needs all four before it and has to go
    // before them.
    PairFilter filter;
    btDefaultCollisionConfiguration configuration;
    Broadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    Dispatcher dispatcher;
    World world;
    // No mass makes it immovable. It isn't added to the world, so the loops over bodies don't meet
    // it.
    btRigidBody ground{0, nullptr, nullptr};
};

// The simulation isn't finished yet when it is passed here; the parts may only keep the reference.
Simulation::Simulation() : parts(std::make_unique<Parts>(*this)) {}

Simulation::~Simulation() = default;

// Expects a collider with shape and solid, the latter already in its place. One without a body
// goes straight among the still things, others take Bullet's usual way.
void Simulation::Add(Collider& collider) {
    btVector3 low, high;
    collider.shape->getAabb(collider.solid->getWorldTransform(), low, high);
    if (!collider.body) {
        // As wide as those that move have it.
        const btVector3 margin(gContactBreakingThreshold, gContactBreakingThreshold,
                               gContactBreakingThreshold);
        collider.solid->setBroadphaseHandle(
            parts->broadphase.AddStill(low - margin, high + margin, *collider.solid));
        // Needs the handle that was set just before.
        parts->world.MeetResting(*collider.solid->getBroadphaseHandle());
        collider.movedInStep = stepCount + 1;
        return;
    }
    collider.solid->setBroadphaseHandle(parts->broadphase.createProxy(
        low, high, collider.shape->getShapeType(), collider.solid.get(), 1, 1, &parts->dispatcher));
    // Gives the new proxy its final bounds and marks the collider as moving in the coming step.
    Move(collider);
}

// The others are woken first, because cleaning the pairs destroys the contacts by which they are
// found.
void Simulation::Remove(Collider& collider) {
    btCollisionObject& solid = *collider.solid;
    // Whatever leaned on it has to fall.
    for (int i = 0; i < parts->dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold& contact = *parts->dispatcher.getManifoldByIndexInternal(i);
        if (contact.getBody0() != &solid && contact.getBody1() != &solid)
            continue;
        const Collider& other =
            ColliderOf(*(contact.getBody0() == &solid ? contact.getBody1() : contact.getBody0()));
        if (contact.getNumContacts() > 0)
            Parts::Dispatcher::WakePushed(other);
    }
    parts->broadphase.getOverlappingPairCache()->cleanProxyFromPairs(solid.getBroadphaseHandle(),
                                                                     &parts->dispatcher);
    parts->broadphase.destroyProxy(solid.getBroadphaseHandle(), &parts->dispatcher);
    // MeetResting takes a null handle as a sign that the collider has no place in the broad phase.
    solid.setBroadphaseHandle(nullptr);
}

// The collider must have been added already. It is marked with the number of the coming step,
// which Step reaches before anything asks for it.
void Simulation::Move(Collider& collider) {
    parts->world.updateSingleAabb(collider.solid.get());
    collider.movedInStep = stepCount + 1;
}

void Simulation::Add(RigidBody& body) {
    parts->world.Add(*body.solid);
}

void Simulation::Remove(RigidBody& body) {
    parts->world.removeRigidBody(body.solid.get());
}

void Simulation::Add(btTypedConstraint& joint) {
    parts->world.addConstraint(&joint);
}

void Simulation::Remove(btTypedConstraint& joint) {
    parts->world.removeConstraint(&joint);
}

btRigidBody& Simulation::Ground() {
    return parts->ground;
}

void Simulation::Step(float seconds) {
    // Raised first, so that the marks set since the last step match now.
    ++stepCount;
    // With 0 substeps Bullet makes one step of just this length, and saves up no remainder for
    // later.
    parts->world.stepSimulation(seconds, 0);
}

// Only the row of layers and the list of the first collider are read. The answer is the same both
// ways round only if whoever fills them does so for both sides.
bool Simulation::MayMeet(const Collider& a, const Collider& b) const {
    // The mask keeps the index within 0 to 31, one row for each bit of a layer mask.
    if (ignoredLayers[static_cast<std::size_t>(a.object.layer & 31)] & LayerBit(b.object.layer))
        return false;
    if (!a.ignored.empty() && std::ranges::find(a.ignored, &b, &Ref<Collider>::Get) != a.ignored.end())
        return false;
    // Joints keep the bodies that they tie apart from each other.
    return !a.body || !b.body || a.body->solid->checkCollideWith(b.body->solid.get());
}

// Triggers are visited as well, unlike in ForSolid. A pair comes once for each of its manifolds,
// and shapes of several parts can have more than one. The visitor must not add or remove
// colliders, as that changes the list under the loop.
void Simulation::ForTouching(
    const std::function<void(Collider&, Collider&, const btPersistentManifold&)>& visit) const {
    for (int i = 0; i < parts->dispatcher.getNumManifolds(); ++i) {
        const btPersistentManifold& contact = *parts->dispatcher.getManifoldByIndexInternal(i);
        if (contact.getNumContacts() > 0)
            visit(ColliderOf(*contact.getBody0()), ColliderOf(*contact.getBody1()), contact);
    }
}

btCollisionWorld& Simulation::World() const {
    return parts->world;
}

// The shape keeps its turn on the way, as both ends have the same rotation. Hits at the very start
// are left out, and without a hit the result stays as it was made.
Simulation::Swept Simulation::Sweep(const btConvexShape& shape, Vector3 from, Vector3 to,
                                    const std::function<bool(const Collider&)>& sees) const {
    SweepResult result(sees);
    parts->world.convexSweepTest(&shape, ToBullet(from, Quaternion::Identity),
                                 ToBullet(to, Quaternion::Identity), result);
    return result.found;
}
