#pragma once

#include "engine/Component.h"

namespace drevan {

/// Selects one of several options. Derived classes define what the options are.
class CanvasSelector : public engine::Component {
public:
    virtual int Index() const { return 0; }
    virtual void SetIndex(int) {}
    virtual int Count() const { return 0; }

    /// Selects the next option, or the first one after the last.
    void NextValue()
    {
        if (Count() > 0) SetIndex((Index() + 1) % Count());
    }
    void Toggle(int i) { SetIndex(i); }
};

/// Shows one of its object's children and hides the others.
class CanvasChildSelector : public CanvasSelector {
public:
    int Index() const override { return index; }
    void SetIndex(int i) override;
    int Count() const override;

    static void Describe(auto& fields)
    {
        fields.Property("index", &CanvasChildSelector::Index, &CanvasChildSelector::SetFirst);
    }

protected:
    void OnCreate() override { SetIndex(index); }

private:
    void SetFirst(int i) { index = i; }

    int index = 0;
};

/// Selects the same option in all selectors on its object's children: three arrows, say, that all point up or down.
class CanvasSelectorGroup : public CanvasSelector {
public:
    int Index() const override;
    void SetIndex(int i) override;
    int Count() const override;

private:
    CanvasSelector* First() const;
};

} // namespace drevan
