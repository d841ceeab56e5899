#include "tutorial/clips/FocusControlAsset.h"

#include "stage/Label.h"
#include "tutorial/clips/ClickToSkip.h"
#include "tutorial/clips/FindOptional.h"

namespace drevan {

namespace {

/// Shows the object in front of its siblings. If it is already visible, it stays active all the time.
void ShowInFront(engine::SceneObject& object)
{
    if (!object.IsActive()) object.SetActive(false); // otherwise it would start while it has no parent
    engine::SceneObject* parent = object.Parent();
    object.SetParent(nullptr, false);
    object.SetParent(parent, false);
    object.SetActive(true);
}

} // namespace

void FocusControlAsset::OnStart(const Moment& now)
{
    const auto find = [&](std::string_view path) { return FindOptional(now.director, path); };
    engine::SceneObject* bright = find(focus);
    if (engine::SceneObject* object = find(mask)) ShowInFront(*object);
    note = find(tips);
    if (note) {
        noteHome = note->Parent();
        engine::SceneObject* root = find(tipsRoot);
        if (root || bright) note->SetParent(root ? root : bright, false);
        note->transform.SetLocalPosition(tipsPos);
        note->transform.SetLocalScale(tipsScale);
        const auto labels = note->GetComponentsBelow<stage::Label>();
        if (!labels.empty()) labels.front()->text = tipsString;
        ShowInFront(*note);
    }
    if (bright) ShowInFront(*bright);
    if (engine::SceneObject* object = find(anim)) object->SetActive(true);
    if (engine::SceneObject* cover = find(transparentMask)) {
        ShowInFront(*cover);
        auto* skip = cover->GetComponent<ClickToSkip>();
        if (!clickToSkip || !skip) return;
        skip->clickToSkip = true;
        skip->skipTo = skipTo;
        skip->pd = FindDirector(now.director, pd);
    }
}

/// Hides everything but the focus.
void FocusControlAsset::OnStop(const Moment& now)
{
    for (const std::string& path : {mask, transparentMask, anim})
        if (engine::SceneObject* object = FindOptional(now.director, path)) object->SetActive(false);
    if (!note) return;
    note->SetActive(false);
    note->SetParent(noteHome.Get(), false); // otherwise the next clip wouldn't find it
}

} // namespace drevan
