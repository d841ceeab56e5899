#pragma once

#include "math/SQuaternion.h"

#include <memory>
#include <string>

namespace drevan {

enum class TransformMode { Relative = 0, Absolute = 1 };
enum SpatialDataType { e_SpatialDataType_Position = 0, e_SpatialDataType_Rotation = 1, e_SpatialDataType_Both = 2 };
enum class ChangeSource { None = 0, Graphics = 1, Physics = 2, Audio = 3, UserStart = 4 };

/// A position, rotation and scale in the simulation, which may be relative to a parent. The node keeps a copy of the
/// parent, without the parent's own parent. World values are calculated on demand and then cached until MarkDirty is
/// called, even if local values change.
class FixedTransformNode {
public:
    /// Creates a node whose scale is 0, and whose world position and scale stay 0 until MarkDirty is called.
    FixedTransformNode() = default;
    explicit FixedTransformNode(std::string name);
    /// Copies everything except the parent.
    FixedTransformNode(const FixedTransformNode& other);
    FixedTransformNode& operator=(const FixedTransformNode&) = delete;
    virtual ~FixedTransformNode() = default;

    virtual SVector3 GetLocalPosition() const { return localPosition; }
    virtual SQuaternion GetLocalRotation() const { return localRotation; }
    virtual SVector3 GetLocalScale() const { return localScale; }
    // With `notify` the setters call OnSpatialChanged.
    void SetLocalPosition(SVector3 position, bool notify);
    virtual void SetLocalRotation(SQuaternion rotation, bool notify);
    virtual void SetLocalScale(SVector3 scale);

    virtual SVector3 GetWorldPosition();
    virtual SQuaternion GetWorldRotation();
    virtual SVector3 GetWorldScale();
    virtual void MarkDirty() { positionDirty = rotationDirty = scaleDirty = true; }

    /// An absolute node ignores its parent.
    void SetMode(TransformMode newMode);
    bool IsAbsolute() const { return mode == TransformMode::Absolute; }

    void SetParent(const FixedTransformNode* newParent);
    /// Returns a new copy of the parent, or null if there is none.
    std::unique_ptr<FixedTransformNode> GetParent() const;

    void SetName(std::string newName) { name = std::move(newName); }
    const std::string& GetName() const { return name; }

protected:
    virtual void OnModeChanged() {}
    virtual void OnParentChanged() {}
    virtual void OnSpatialChanged(SpatialDataType, ChangeSource) {}

private:
    /// Returns the parent, or null if there is none or the node is absolute.
    FixedTransformNode* EffectiveParent() const { return IsAbsolute() ? nullptr : parent.get(); }

    bool positionDirty = false;
    bool rotationDirty = false;
    bool scaleDirty = false;
    SVector3 worldPosition;
    SQuaternion worldRotation = SQuaternion::Identity;
    SVector3 worldScale;
    TransformMode mode = TransformMode::Relative;
    std::unique_ptr<FixedTransformNode> parent;
    SVector3 localPosition;
    SQuaternion localRotation = SQuaternion::Identity;
    SVector3 localScale;
    std::string name;
};

} // namespace drevan
