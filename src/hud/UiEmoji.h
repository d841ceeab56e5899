#pragma once

#include "services/Base.h"
#include "stage/screen/Button.h"
#include "stage/screen/List.h"
#include "stage/screen/ScrollView.h"
#include "ui/Layout.h"

#include <memory>
#include <string>
#include <vector>

namespace drevan {

/// A list of messages for developers that shows what the touch buttons did, and when. The match screen works without
/// it.
class UiEmoji : public Base {
public:
    static UiEmoji* Instance() { return instance.Get(); }

    void AddMsg(std::string text);
    void Show() { panel->Object().SetActive(true); }
    void Hide() { panel->Object().SetActive(false); }

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    static inline engine::Handle<UiEmoji> instance;

    std::unique_ptr<Layout> panel;
    stage::List* list = nullptr;
    stage::ScrollView* view = nullptr;
    std::vector<std::string> messages;
};

} // namespace drevan
