#pragma once

#include "engine/Component.h"

namespace drevan {

/// One of several options. What it shows of the one that is chosen is up to derived classes.
class CanvasSelector : public engine::Component {
public:
    virtual int Index() const { return 0; }
    virtual void SetIndex(int) {}
    virtual int Count() const { return 0; }

    /// After the last option comes the first.
    void NextValue()
    {
        if (Count() > 0) SetIndex((Index() + 1) % Count());
    }
    void Toggle(int i) { SetIndex(i); }
};

/// Shows that one of its object's children.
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

/// Hands its option to the selectors on its object's children: three arrows, say, that are all up or all down.
class CanvasSelectorGroup : public CanvasSelector {
public:
    int Index() const override;
    void SetIndex(int i) override;
    int Count() const override;

private:
    CanvasSelector* First() const;
};

} // namespace drevan
