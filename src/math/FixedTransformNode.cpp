/*
 * Combines a node's local values with those of its parent to get its world values. Each world
 * getter recalculates its value only if its own dirty flag is set, and then asks the parent's
 * getters, which do the same. The setters and the changes of mode or parent leave these flags
 * alone and call a hook, which does nothing in this class.
 */
#include "math/FixedTransformNode.h"

namespace drevan {

// The flags start as true so that the first call of each world getter calculates its value.
FixedTransformNode::FixedTransformNode(std::string name)
    : positionDirty(true), rotationDirty(true), scaleDirty(true), localScale(1), name(std::move(name))
{
}

// Going through the constructor above leaves the copy dirty, so it calculates its own world values
// instead of taking over cached ones.
FixedTransformNode::FixedTransformNode(const FixedTransformNode& other) : FixedTransformNode(other.name)
{
    mode = other.mode;
    localPosition = other.localPosition;
    localRotation = other.localRotation;
    localScale = other.localScale;
}

void FixedTransformNode::SetLocalPosition(SVector3 position, bool notify)
{
    localPosition = position;
    if (notify) OnSpatialChanged(e_SpatialDataType_Position, ChangeSource::None);
}

void FixedTransformNode::SetLocalRotation(SQuaternion rotation, bool notify)
{
    localRotation = rotation;
    if (notify) OnSpatialChanged(e_SpatialDataType_Both, ChangeSource::None);
}

void FixedTransformNode::SetLocalScale(SVector3 scale)
{
    localScale = scale;
    OnSpatialChanged(e_SpatialDataType_Both, ChangeSource::None);
}

SVector3 FixedTransformNode::GetWorldPosition()
{
    if (positionDirty) {
        worldPosition = localPosition;
        // Scale is applied first, then rotation, then the parent's position. With an unrotated
        // parent at (10, 0, 0) of scale 2, a local (3, 0, 0) becomes (16, 0, 0).
        if (FixedTransformNode* ancestor = EffectiveParent()) {
            worldPosition = ancestor->GetWorldRotation() * (ancestor->GetWorldScale() * localPosition) +
                            ancestor->GetWorldPosition();
        }
        positionDirty = false;
    }
    return worldPosition;
}

SQuaternion FixedTransformNode::GetWorldRotation()
{
    if (rotationDirty) {
        FixedTransformNode* ancestor = EffectiveParent();
        // Normalising keeps rounding errors in the product from changing the rotation's length.
        worldRotation = ancestor ? (ancestor->GetWorldRotation() * localRotation).Normalized() : localRotation;
        rotationDirty = false;
    }
    return worldRotation;
}

SVector3 FixedTransformNode::GetWorldScale()
{
    if (scaleDirty) {
        FixedTransformNode* ancestor = EffectiveParent();
        worldScale = ancestor ? ancestor->GetWorldScale() * localScale : localScale;
        scaleDirty = false;
    }
    return worldScale;
}

void FixedTransformNode::SetMode(TransformMode newMode)
{
    mode = newMode;
    OnModeChanged();
}

void FixedTransformNode::SetParent(const FixedTransformNode* newParent)
{
    // The copy is a plain FixedTransformNode, even if newParent is of a derived class. Later
    // changes to newParent don't reach it until SetParent is called again.
    parent = newParent ? std::make_unique<FixedTransformNode>(*newParent) : nullptr;
    OnParentChanged();
}

std::unique_ptr<FixedTransformNode> FixedTransformNode::GetParent() const
{
    return parent ? std::make_unique<FixedTransformNode>(*parent) : nullptr;
}

} // namespace drevan
