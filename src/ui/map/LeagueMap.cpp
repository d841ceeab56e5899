/*
 * Turns taps on a 3D map into calls of a script function and moves the league's map. A tap becomes
 * a ray through mapCamera, which is cast against the boxes of the scene; a miss calls nothing.
 */
#include "ui/map/LeagueMap.h"

#include "engine/Engine.h"
#include "stage/effects/Box.h"

namespace drevan {

void TouchedMap::Click(engine::Vector2 screenPoint, float length) const
{
    if (!mapCamera) return;
    const auto hit = GetEngine().Get<stage::Boxes>().Cast(mapCamera->Through(screenPoint), length);
    if (hit) onClick.Call(hit->position, &hit->box->Object());
}

void LeagueBattle::SetMapPosition(float x, float z)
{
    // Keeps the map's height; x and z are local to its parent.
    if (map) map->transform.SetLocalPosition({x, map->transform.LocalPosition().y, z});
}

void LeagueBattle::MoveMap(float dx, float dz)
{
    if (map) map->transform.SetLocalPosition(map->transform.LocalPosition() + engine::Vector3{dx, 0, dz});
}

} // namespace drevan
