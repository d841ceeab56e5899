/*
 * Loads a text with notices, parses it into entries and shows them as a list with the text of the
 * selected one. Init connects the widgets and starts the routine Load, which takes the text from
 * noticeUrl or, if that is empty, from the asset package. Fill then parses the text and selects
 * the first entry. The list's callbacks use their index directly on `entries`, so the list's count
 * has to match its size.
 */
#include "ui/panels/NoticePanelView.h"

#include "engine/AssetPackage.h"
#include "engine/Engine.h"
#include "engine/Log.h"
#include "services/LTLocalization.h"
#include "services/ResourceManager.h"
#include "services/WebRequest.h"
#include "stage/Label.h"
#include "stage/screen/Button.h"
#include "stage/screen/List.h"
#include "stage/screen/Pages.h"
#include "stage/screen/ScrollView.h"
#include "stage/screen/Widget.h"
#include "ui/Layout.h"
#include "ui/ScreenOrder.h"
#include "ui/UIManager.h"

namespace drevan {

using stage::Button;
using stage::Label;

namespace {

/// Returns the text between the first tag of the given name and its end tag, or an empty text if either is missing.
std::string FieldOf(std::string_view entry, const std::string& tag)
{
    const std::string open = "<" + tag + ">";
    const size_t start = entry.find(open);
    if (start == std::string_view::npos) return {};
    // The end tag is searched only behind the start tag. For "<name>A</name>" this cuts off 6
    // characters, and "A</name>" is left with its end tag at 1, which gives "A".
    entry.remove_prefix(start + open.size());
    const size_t end = entry.find("</" + tag + ">");
    return end == std::string_view::npos ? "" : std::string(entry.substr(0, end));
}

} // namespace

struct NoticePanelView::Parts : Layout {
    explicit Parts(engine::SceneObject& main) : Layout(main) {}
    Label& heading = Get<Label>("n1/heading");
    Button &close = Get<Button>("n1/n13"), &confirm = Get<Button>("n1/n8");
    stage::List& list = Get<stage::List>("n1/n15/content");
    stage::ScrollView& view = Get<stage::ScrollView>("n1/n6");
    stage::Pages& pages = GetPages("n1/n6", "c1"); ///< 0 with a title, 1 without
    stage::Widget& content = Get<stage::Widget>("n1/n6/content");
    Label &title = Get<Label>("n1/n6/content/n8"), &text = Get<Label>("n1/n6/content/n6");
};

std::vector<NoticePanelView::NoticeEntry> NoticePanelView::Parse(std::string_view text)
{
    std::vector<NoticeEntry> entries;
    while (true) {
        const size_t start = text.find('{');
        // An entry ends at the first '}', so its content can't contain one. If there is no '{',
        // `start` is npos and this search finds nothing either.
        const size_t end = text.find('}', start);
        if (start == std::string_view::npos || end == std::string_view::npos) return entries;
        const std::string_view entry = text.substr(start, end - start);
        NoticeEntry read{FieldOf(entry, "name"), FieldOf(entry, "title"), FieldOf(entry, "content")};
        if (!read.name.empty() && !read.content.empty()) entries.push_back(std::move(read));
        // Continues behind the brace. The text gets shorter each time, so the loop ends.
        text.remove_prefix(end + 1);
    }
}

NoticePanelView::NoticePanelView() = default;

NoticePanelView::~NoticePanelView() = default;

void NoticePanelView::Init(PanelType panelType)
{
    instance = this;
    View::Init(panelType);
    UIPanel->order = ScreenOrder::kLoading;
    parts = std::make_unique<Parts>(Main());
    parts->heading.text = LTLocalization::GetText("Notice_Title");
    parts->confirm.title = LTLocalization::GetText("Confirm1");
    parts->close.onClick = parts->confirm.onClick = [this] { CloseView(); };
    parts->list.onShow = [this](int index, engine::SceneObject& item) {
        if (auto* button = item.GetComponent<Button>()) button->title = entries[size_t(index)].name;
    };
    parts->list.onClickItem = [this](int index) { ShowEntry(index); };
    StartRoutine(Load());
}

void NoticePanelView::Close()
{
    instance = nullptr;
    // Load may still be waiting for its answer, after which it would go on to use the panel's
    // members.
    StopRoutines();
    View::Close();
}

void NoticePanelView::CloseView()
{
    UIManager()->hooks.firstLogin();
    UIManager()->Close(UiPanelKind::Notice);
}

engine::Routine NoticePanelView::Load()
{
    if (noticeUrl.empty()) {
        Fill(ReadPackaged());
        co_return;
    }
    constexpr size_t kMaxBytes = 1 << 20;
    WebText answer;
    co_await FetchText(noticeUrl, kMaxBytes, answer);
    // After a failed download the list stays empty; the packaged notices don't take its place.
    if (answer.problem.empty())
        Fill(answer.text);
    else
        engine::Log::Error("读取公告文本失败 {}", answer.problem);
}

std::string NoticePanelView::ReadPackaged() const
{
    const engine::AssetPackage* package = ResManager()->LoadAssetBundle("notice");
    if (!package) return {};
    // Prefers the file for the language in use to the common one. If both are missing, the empty
    // text gives no entries.
    const auto own = package->Find(fmt::format("Notice/notices_{}.txt", AppConst::systemLanguage));
    return own ? *own : package->Find("Notice/notices.txt").value_or("");
}

void NoticePanelView::Fill(std::string_view text)
{
    // The entries must be there before the count is set, since the list's callbacks read them by
    // index.
    entries = Parse(text);
    parts->list.count = int(entries.size());
    if (!entries.empty()) ShowEntry(0);
}

void NoticePanelView::ShowEntry(int index)
{
    const NoticeEntry& entry = entries[size_t(index)];
    parts->list.selected = index;
    parts->pages.Select(entry.title.empty() ? 1 : 0);
    parts->title.text = entry.title;
    parts->text.text = entry.content;
    // Goes back to the top, as the previous notice may have been scrolled down.
    parts->view.position = 0;
}

/// Makes the scrolled area as high as its text.
void NoticePanelView::OnLateFrame()
{
    constexpr float kTitle = 56;
    if (!UIPanel) return;
    // With a title the text is moved by 56 to make room for it: a text 300 high gives a content
    // height of 356, and without a title 300.
    const float top = parts->pages.Selected() == 0 ? kTitle : 0;
    auto& text = *parts->text.Object().GetComponent<stage::Widget>();
    text.size.y = parts->text.TextSize().y;
    text.Object().transform.SetLocalPosition({0, -top, 0});
    parts->content.size.y = top + text.size.y;
}

} // namespace drevan
