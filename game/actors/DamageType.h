#pragma once

/// The kind of a hit. Hit boxes multiply by it, and it travels with every hit.
enum class DamageType { Bullet, Melee, Plasma, Explosive, BulletIndirect, KillVolume, Fire, Sniper };
