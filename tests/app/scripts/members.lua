-- Calls all functions that scripts can use of the classes in `samples`. ScriptClassesTest runs this and reports the
-- functions that were left out; it reads and writes the other members itself.

local util, helper, const = Util, LuaHelper, Quorvel.AppConst
local folder = util.DataPath .. "test/"

samples = {}
called = {} -- the callbacks that have been called

-- Scene
local scene = SceneObject.Create("Parent")
local child = SceneObject.Create("Child")
child:SetParent(scene)
child:SetParent(scene, false)
assert(scene.childCount == 1 and scene:GetChild(0) == child and scene:GetChild(1) == nil and child.parent == scene)
assert(scene:Find("Child") == child and SceneObject.FindInScene("Parent/Child") == child)
child:SetActive(false)
assert(not child.active and scene.active)
scene:SurviveLoads()
SceneObject.Create("Other"):Destroy()
scene.transform.position = Vector3.New(1, 2, 3)
assert(child.transform:ToWorld(Vector3.New()) == Vector3.New(1, 2, 3))
assert(child.transform:ToLocal(Vector3.New(1, 2, 3)) == Vector3.New())
local turn = Quaternion.FromEuler(Vector3.New(0, 90, 0))
assert(math.abs(turn:ToEuler().y - 90) < 0.01)
assert(Quaternion.New() * turn == turn and Quaternion.New() * Vector3.New(1, 0, 0) == Vector3.New(1, 0, 0))
assert(Vector3.Dot(Vector3.New(1, 2, 3), Vector3.New(1, 1, 1)) == 6)
assert(Vector3.Cross(Vector3.New(1, 0, 0), Vector3.New(0, 1, 0)) == Vector3.New(0, 0, 1))
assert(Vector3.New(1, 1, 1) + Vector3.New(1, 1, 1) * 2 - Vector3.New(3, 3, 3) == Vector3.New())
samples.SceneObject, samples.Transform, samples.Vector3, samples.Quaternion = scene, scene.transform, Vector3.New(), turn
samples.Colour = Colour.New(1, 0, 0, 0.5)
assert(Colour.New(1, 1, 1) == Colour.New())

-- Tweens
local tween = TweenUtils.TweenFloat(0, 1, 1, function() end)
TweenUtils.TweenFloatNew(0, 1, 1, 2, function() end)
TweenUtils.TweenVector2(Vector2.New(), Vector2.New(1, 1), 1, function() end)
TweenUtils.TweenVector3(Vector3.New(), Vector3.New(), 1, function() end)
TweenUtils.SetEase(tween, 2)
TweenUtils.SetDelay(tween, 100)
TweenUtils.SetLoops(tween, -1)
TweenUtils.SetLoops(tween, -1, 1)
TweenUtils.SetTarget(tween, child)
TweenUtils.SetTarget(tween, child.transform)
TweenUtils.OnComplete(tween, print)
TweenUtils.OnComplete(tween, print, {})
samples.TweenUtils = TweenUtils

-- Numbers
local two, half = SFix.FromInt(2), SFix.kHalf
assert(two + half - half == two and two * half == SFix.kOne and two / two == SFix.kOne and two % two == SFix.kZero)
assert(-two < two and two <= two and SFix.New(0.5) == half and SFix.Parse("0.5") == half)
assert(SFix.FromRaw(32768) == half and SFix.FromRatio(1, 2) == half and SFix.FromLong(2) == SFix.FromFloat(2))
assert(SFix.ToInt(two) == 2 and SFix.ToLong(two) == 2 and SFix.ToFloat(half) == 0.5)
assert(SFix.FromUInt(2) == SFix.FromULong(2) and SFix.ToUInt(two) == SFix.ToULong(two))
assert(half * 4 == two and two / 4 == half and two * 0.25 == half and half / 0.25 == two)
assert(SFix.FromInt(100000) * 100000 == SFix.FromLong(1e10)) -- more than the product of two SFix can be
for _, name in ipairs {"Abs", "Sqrt", "Log2", "Pow2", "Sin", "Cos", "Atan", "Acos", "Asin", "Floor", "Round"} do
    SFix[name](half)
end
assert(SFix.Sign(-half) == -1 and SFix.FloorToInt(-half) == -1 and SFix.Clamp(two, half, half) == half)
-- In spite of its name, Lerp returns a * b / c.
assert(SFix.Min(two, half) == half and SFix.Max(two, half) == two and SFix.Lerp(two, two, half) == SFix.FromInt(8))
assert(SFix.Pow(two, two) and SFix.Atan2(half, half))
assert(half:GetRaw() == 32768 and half:ToString() == "0.5000" and tostring(half) == "0.5000")
assert(SFix.TryParse("0.5") and select(2, SFix.TryParse("0.5")) == half and not SFix.TryParse("half"))
local angle, isMirrored, isInSecondHalf = SFix.ClampSinValue(SFix.kPi + half)
assert(angle == half and not isMirrored and isInSecondHalf)
samples.SFix = half

local east = SVector3.New(two, SFix.kZero, SFix.kZero)
assert(east + east - east == east and -(-east) == east and east * half / half == east)
assert(east:Dot(east) == SFix.FromInt(4) and east:Cross(east) == SVector3.New() and east:GetLength() == two)
assert(east:GetDistance(SVector3.zero) == two and east:GetNormalized().x == SFix.kOne)
assert(east:GetAngle2D() == SFix.kZero and east:GetRotated2D(SFix.kZero) and east:Get2D() == east)
assert(east:GetDistanceSquare(SVector3.zero) == SFix.FromInt(4) and tostring(east) == east:ToString())
assert(east:RevertToVec3() == Vector3.New(2, 0, 0) and east:ToVec3() == east:RevertToVec3())
local north = SVector3.New(Vector3.New(0, 0, 2))
north:Normalize()
north:Rotate2D(SFix.kZero)
assert(north:ToString() == "0.0000 1.0000 0.0000")
assert(east * 2 / 2 == east and east * east / two == east and SVector3.New(2) - two == SVector3.zero and SVector3.zero < east)
assert(east:GetAngle2D(north) == -SFix.kPiOver2 and SVector3.zero:GetNormalized(north) == north)
assert(east:GetNormalizedTo(two) == east and east:GetNormalizedMax(SFix.kOne) == SVector3.SV100)
assert((-east):GetAbsolute() == east and east:EnforceMaximumDeviation(north, SFix.FromInt(9)) == east)
assert(east:GetClamped2D(north, north) == north)
local changed = SVector3.New(east)
changed:NormalizeTo(two)
changed:NormalizeMax(SFix.kOne)
changed:Revert()
changed:Extrapolate(east, 500)
assert(changed == SVector3.SV100 and east.x == two)
changed:Set(east)
changed:Set(two, half, half)
changed:Set(half)
assert(changed + half == SVector3.SVOne)
samples.SVector3 = east
samples.IsDirtyClass = IsDirtyClass.New()
samples.IsDirtyClass:Reset()

-- Configuration
local tables = helper.GetConfigManager():GetTable()
assert(tables:GetPlayerRoleByID(1).RoleAbbr == "GK" and tables:GetCByVariable("SkipMatch").Value)
local other = Config.PlayerRoleDefine.New()
assert(tables:GetPlayerRoleByID(-1, other) == other and #Config.Table.GetBuildID() > 0)
samples["Config.PlayerRoleDefine"] = other

samples["Quorvel.AppConst"] = const
assert(const.AppPrefix .. "AI_TeamID" == const.Settings_AITeamID and const.NeedLoadServerList() and #const.GetVersion() > 0)
const.SetScreenParam(true, 1280, 720, 1, 0.9, 1)
const.SetFullScreenParam(1280, 720, 1)
const.InitConfig()
assert(const.IsNotchInScreen and const.screenFullWidth == 1280)
samples["Quorvel.LuaDefine"] = Quorvel.LuaDefine
for name, flag in pairs(Quorvel.LuaDefine) do
    if name ~= "New" then flag() end
end
assert(Quorvel.LuaDefine.MORVA_ANDROID() and Quorvel.LuaDefine.GetSystemLanguage() == "en")

-- Texts and colours
samples.LTLocalization, samples.ColorConst = LTLocalization, ColorConst
LTLocalization.SetLanguageNameByAppConst()
LTLocalization.Clear()
assert(LTLocalization.GetText("Hello") == "[NoDefine]Hello" and LTLocalization.Init())
assert(LTLocalization.GetText("Hello") == "Good day" and LTLocalization.languageName == "english")
ColorConst.Red = ColorConst.GetColor("blue")
assert(ColorConst.Red == Colour.New(0, 0.6, 1))

-- The application
local root = helper.GetMainManager()
samples["Quorvel.MainManager"] = root
assert(root == Quorvel.MainManager.Instance and root.DontDestoryRoot.gameObject.name == "DontDestoryRoot")
root:SetAudio(true)
root:OnApplicationPause(false)
root:HideResLoadView() -- no effect without a boot screen
assert(root:ConvertSystemLanguageToCode(SystemLanguage.ChineseTraditional) == "zh-CN")
assert(root:ConvertSystemLanguageToIndex(SystemLanguage.Unknown) == 3 and root:ConvertSystemLanguageToIndex("fr") == 2)
root:EnterSceneBattle() -- no effect without a match
root:SetAutoMode(0, true)
root:SetDelayMode(0, 1, 0, 0)
root:SetWaitLoginMsg(false)
root:LeaveMatch()
root:BackToSceneMain() -- once the server has sent a team
root:DispatchTeamData({}, true)
assert(not root:IsMatchStart() and #const.GetVersion() >= 0)

samples.LuaHelper = helper
assert(helper.GetMatchSetting() == MatchSetting.Instance)
assert(helper.GetType("Quorvel.AppConst") == const and helper.GetType("No.Such.Type") == nil)
for _, name in ipairs {"Res", "Net", "Config", "ObjectPool", "Atals", "PlayerModel", "Panel", "Level", "Sound", "GameSDK", "Guide"} do
    assert(helper["Get" .. name .. "Manager"]())
end
assert(helper.ResourcesLoad("none") == nil and helper.Instantiate(helper.ResourcesLoad("Chart")).childCount == 1)
assert(helper.Instantiate(child).name == "Child(Clone)")
helper.SendMessageCommand("Test")
helper.SendMessageCommand("Test", 5)
helper.SendMessageCommand("Test", {6})
helper.OnJsonCallFunc("{}", function(text) called.json = text == "{}" end)
helper.OnCallLuaFunc(Quorvel.ByteBuffer.New("ab"), function(buffer) called.buffer = buffer:ToBytes() == "ab" end)
-- Only single Korean letters count, not complete syllables.
assert(helper.CheckKoreanChar("aㄱ") and not helper.CheckKoreanChar("가"))

local managers = SceneObject.FindInScene("GameManager")
local game = managers:GetComponent("Quorvel.GameManager")
samples["Quorvel.GameManager"] = game
assert(Quorvel.GameManager.Initialize and game.extractFinish == "")
game:LoadFontCallBack(1)
for _, step in ipairs {"Init", "CheckVersionCallBack", "CheckExtractResource", "CheckUpdate", "GetUpdateResInfo",
    "UpdateResource", "Clear", "InitFont", "DownLoadApk", "CheckApkInstallPermission", "SetInstallPermission"} do
    game[step](game)
end
local scripts = managers:GetComponent("LuaManager")
samples.LuaManager = scripts
Greet = {Double = function(n) return n * 2, "x" end}
assert(select("#", util.CallMethod("Greet", "Double", 4)) == 2 and util.CallMethod("Greet", "Double", 4) == 8)
assert(scripts:CallFunction("Greet.Double", 5) == 10)
scripts:DoFile("misc/Extra.lua")
assert(ExtraHasRun)
scripts:LuaGC()

-- A table that is tied to an object
local life = {Start = function(self, args) self.started = args[1] end, Update = function(self) self.updates = 1 end,
    LateUpdate = function(self) self.late = 1 end, OnDestroy = function(self) self.gone = 1 end,
    [""] = function() called.unnamed = true end}
local behaviour = LuaBehaviour.AddTo(scene)
behaviour:Init(life, 0, {7})
behaviour:CallFunc({})
assert(life.gameObject == scene and behaviour.gameObject == scene)
samples.LuaBehaviour = behaviour

-- The worker
local worker = managers:GetComponent("ThreadManager")
samples.ThreadManager, samples.NotiData, samples.NotiConst = worker, NotiData.New(), NotiConst
samples.ThreadJob, samples.UnzipProgress = ThreadJob.New(), UnzipProgress.New()
worker:DisposeDownLoadClient()
-- The last argument is 0 for a good certificate and 4 for one with the listed problems. Only problem 64 is accepted: it
-- isn't known whether the certificate was revoked.
assert(worker:MyRemoteCertificateValidationCallback(nil, nil, nil, 0))
assert(worker:MyRemoteCertificateValidationCallback(nil, nil, {64}, 4))
assert(not worker:MyRemoteCertificateValidationCallback(nil, nil, {64, 1}, 4))
assert(not worker:MyRemoteCertificateValidationCallback(nil, nil, {}, 4))
assert(not worker:MyRemoteCertificateValidationCallback(nil, nil, {}, 2))
local job = ThreadJob.New()
job.key, job.url = NotiConst.Down_Zip, "http://127.0.0.1:1/a.zip" -- where nobody answers
worker:AddEvent(job, System.Action_NotiData(function(report) called.report = report.key == NotiConst.JOB_FAILED end))

-- Packages
local packages = helper.GetResManager()
samples.ResourceManager = packages
packages:Initialize()
local texts = packages:LoadAssetBundle("localization")
samples.AssetPackage = texts
assert(packages.Initialized and packages.Bundles["localization.morva3d"] == texts)
assert(texts.names[1] == "chinese.csv" and #texts:Find("chinese.csv") > 0)
assert(packages:LoadOtherAsset("localization/chinese.csv") == packages:LoadOtherAsset("", "localization/chinese.csv"))
assert(packages:LoadCanvasAsset("none/none", "text") == nil)
packages:LoadPrefab("localization", {"chinese.csv"}, function(assets) called.assets = #assets == 1 end)
Routine.Start(function()
    local found
    Routine.WaitFor(packages:LoadAssetBundleAsync("localization", function(package) found = package end))
    called.package = found == texts
end)
packages:LoadAssetBundleASync("localization", function(progress) called.progress = progress == 1 end)
packages:LoadCanvasPackageSync({"localization"}, function(names) called.names = names[1] == "localization.morva3d" end)

-- Screens
local sets = AtlasManager.inst
samples.AtlasManager = sets
sets:InitAtals({Stay = {"Shop"}}, {Shop = "canvas_shop"})
sets:LoadSceneAtlas(SceneAtlas.Stay, 0, 10)
sets:UnLoadAtlas(SceneAtlas.Stay)
sets:AddPackage("Shop", "canvas_shop", "ShopPanel")
sets:AddPackageAsync({}, {}, "ShopPanel")
sets:RemoveAltalsPackage("Shop", "canvas_shop", "ShopPanel")
sets:RemoveAltalsPackage({"Shop"}, {Shop = "canvas_shop"}, "ShopPanel")
sets:AddBattleFinishStayToStay()
sets:RemoveBattleFinishStayToStay()
Routine.Start(function() Routine.WaitFor(sets:OnAddPackageAsync("Shop", "canvas_shop", "ShopPanel")) end)
sets:Clear()

local panels = helper.GetPanelManager()
samples["Quorvel.PanelManager"] = panels
panels:ShowWait("login")
panels:ShowWait(7)
panels:ShowWait(7, 1234)
panels:CloseWait("login")
panels:CloseWait(7)
panels:ShowBlock("login", 0)
panels:ShowBlock(7, 1)
panels:CloseBlock("login")
panels:CloseBlock(7)
assert(not panels:IsBlock() and not pcall(panels.ShowWait, panels, {}))
panels:SetClickEffect(true)
panels:OpenWindow("Title", "Text", print)
panels:OpenSpecWindow(2, print)
panels:CloseNativePanel(6)
local window = panels:onCreatPanel("Common", false, "Window", "Window")
local shop = {Start = function(self, args) called.start = #args == 0 end}
panels:CreatePanel("Common", "Shop", "Window", shop, false, function(_, panel) called.panel = not panel.enabled end, 0)
panels:CreatePanelAsyncEntry("CmWait", "SceneAllAB", {}, false, print, 0)
panels:ScreenAdaption(window)
assert(panels:onCreatPanel("Common", false, nil, "Window").name == "CommonPanel")
assert(window.name == "WindowPanel" and not panels:CreateView("None", "none", "None", false))
panels:ClosePanel("Common", "Window")
panels:RemovePackage("None")
assert(#panels:GetScaleCoefficient() == 0)
local view = SceneObject.FindInScene("GuiCamera/ShopPanel"):GetComponent("Quorvel.View")
samples["Quorvel.View"] = view
view:OnMessage("Test", 1)
Quorvel.View.Init(view, 0)

local sounds = helper.GetSoundManager()
samples["Quorvel.SoundManager"] = sounds
assert(sounds:LoadAudioClip("Audio/UI/click") and sounds:CanPlayBackSound() and sounds:CanPlaySoundEffect())
sounds:SwitchBacksound("Audio/UI/main_screen")
sounds:CloseBacksound()
sounds:SetVolume(0.5)
sounds:CloseBacksoundImmediately()
sounds:ResetAudio()
assert(sounds:PlaySoundEffect("Audio/UI/click", true) > 0)
assert(not sounds:LoadAudioClip(nil) and sounds:PlaySoundEffect(nil, true) == 0)
sounds:SwitchBacksound(nil)
panels:OpenNoticeView()

assert(Vector2.New(3).x == 3 and Vector2.New() == Vector2.New(0, 0))
assert(helper.GetGRootInst().isDownward)
local widgets = Prefab.Load("Widgets"):Instantiate()
for _, name in ipairs {"Widget", "Label", "Image", "Shape", "Button", "Slider", "Selector", "TextField", "ScrollView", "Pages",
    "TouchArea"} do
    samples[name] = assert(widgets:GetComponent(name), name)
end
samples.CanvasSelector = widgets:GetComponent("CanvasSelector")
samples.CanvasSelector:NextValue()
samples.CanvasSelector:Toggle(0)
samples.Canvas, samples.List = Canvas.AddTo(scene), List.AddTo(widgets)
samples.Sprite, samples.Prefab, samples.Vector2 = Sprite.New(), Prefab.New(), Vector2.New()
assert(Sprite.Load("ui://Shop/none"))
-- Returns a callback that adds the number of its arguments to the list.
local function argumentCounter(counts) return function(...) counts[#counts + 1] = select("#", ...) end end
local argumentCounts = {}
samples.Button:OnClick(argumentCounter(argumentCounts))
sounds:SetClickSound(samples.Button, "click")
sounds:SetClickSoundForLoad(samples.Button, "click")
samples.Button:OnSwitch(argumentCounter(argumentCounts))
samples.Button:Click()
samples.Button:Switch(true)
assert(#argumentCounts == 2 and argumentCounts[1] == 0 and argumentCounts[2] == 1)
samples.Slider:Set(30)
samples.Slider:OnChange(argumentCounter(argumentCounts))
samples.Selector:OnChange(argumentCounter(argumentCounts))
samples.TextField:OnChange(argumentCounter(argumentCounts))
samples.TextField:OnDone(argumentCounter(argumentCounts))
samples.ScrollView:OnEnd(argumentCounter(argumentCounts))
samples.Pages:OnChange(argumentCounter(argumentCounts))
samples.Pages.selected = 1
assert(#argumentCounts == 3 and samples.Slider.value == 30)
samples.List:OnMeasure(function() return 40 end)
samples.List:OnShow(argumentCounter(argumentCounts))
samples.List:OnClickItem(argumentCounter(argumentCounts))
samples.List:Refresh()
samples.List:ScrollTo(0)
assert(samples.List:ObjectOf(0) == nil)
for _, touch in ipairs {"OnPress", "OnMove", "OnRelease", "OnClick", "OnDrop"} do
    samples.TouchArea[touch](samples.TouchArea, argumentCounter(argumentCounts))
end
assert(TouchArea.AddTo(scene))
local drag = helper.GetDragDropManagerInst()
samples.DragDropManager = drag
drag:StartDrag(nil, "ui://Shop/none", "a card", 1)
assert(not drag.dragging and not drag.dragAgent) -- no finger with this number touches the screen
drag:Cancel()
local chart = Prefab.Load("Chart"):Instantiate()
helper.DrawRadarChart(chart, {1, 1, 1, 1, 1, 1}, 100, Colour.New(), Colour.New(1, 0, 0))
local corner = chart:Find("n1"):GetComponent("Shape").points[3]
assert(math.abs(corner.x - 86.60254) < 1e-4 and corner.y == -50)
assert(not pcall(helper.DrawRadarChart, chart, {1, 1}, 100, Colour.New(), Colour.New()))
local shape = chart:Find("n1"):GetComponent("Shape")
helper.DrawRegularPolygon(shape, 0, {1, 1, 1, 1, 1, 1}, 2, Colour.New(), Colour.New(), Colour.New(), 0) -- a triangle
assert(#shape.points == 5 and #chart:Find("n1/line"):GetComponent("Shape").points == 4)
helper.DrawLine(shape, Vector2.New(1, 2), Vector2.New(3, 4), 5)
assert(shape.points[2] == Vector2.New(3, 4) and shape.line == 5)

local name = chart:Find("n1")
helper.CheckPlayerNameCanTween(100, 120, name)
helper.CheckPlayerNameCanTween(100, 120, nil)
assert(name.transform.localPosition.x == 5)
samples.Animation = widgets:GetComponent("Animation")
samples.Animation:OnMark(print)
assert(samples.Animation:Play("in") and samples.Animation:IsPlaying() and not samples.Animation:Play("none", 2, 1, print))
samples.Animation:Stop()
local director = widgets:GetComponent("Director")
samples.Director, samples.Sound = director, Sound.New()
assert(Sound.Load("none"))
director:Play()
director:Pause()
director:Stop()
helper.ChangePlayerShowHead(director, chart)

-- Guides, maps, cards and films
local guides, info = helper.GetGuideManager(), GuideDataInfo.New()
samples.GuideManager, samples.GuideDataInfo = guides, info
info.Desc, info.Skew = "text", Vector2.New(1, 2)
local steps = {}
function Game.guideCallBack(step) steps[#steps + 1] = step.Desc end
function Game.finishCallBack(isNow) steps[#steps + 1] = isNow end
function Game.nodeCallBack(node, step) steps[#steps + 1] = node + step end
function Game.CloseGameGuide() end
guides:SetGuideIndex("5")
guides:SetGuideIndex(nil)
guides:SetCurGuideName("none")
assert(guides.GuideIndex == "5" and not guides:GetGuide("none") and not guides:GetFeatureTipsGuide("none", 2))
guides:StartTimeLineByName("none", 0)
guides:StartFeatureTipsTimeLine("none", 0, 2)
guides:GuideBeginTime(1)
guides:GuideTime(1)
guides:TryDoGuide(info)
guides:TryOpenTheMask("")
guides:GuidePause(director, true, 1, 2, true)
assert(#steps == 3 and steps[1] == "text" and steps[2] and steps[3] == 3 and not guides:GuideContinue())
guides:DestroyGuide()
guides:CloseGuide()
assert(guides.GuideIndex == nil)

local others = Prefab.Load("Others"):Instantiate()
for _, class in ipairs {"MapView", "LeagueBattle", "LeagueBattleCity", "LeagueMap", "FilmPlayer", "GuideVideo", "DrawCardVideo", "TvVideo"} do
    samples[class] = others:GetComponent(class)
end
local map = samples.MapView
map:Init(scene.transform)
assert(map.wayView == scene.transform and map.player == nil)
map:Goto("none", "1", print)
map:GoOutside("none", "1", print)
map:TweenPath("none", "1", print)
map:Next()
map:Scale(tween)
map:HideNpc(SceneObject.Create("Npc"))
samples.LeagueBattle.map, samples.LeagueBattle.citys = scene, {child}
samples.LeagueBattle:SetMapPosition(1, 2)
samples.LeagueBattle:MoveMap(1, 2)
assert(scene.transform.localPosition.z == 4 and samples.LeagueBattle.citys[1] == child)
samples.LeagueBattle:ClickMap(Vector2.New())
samples.LeagueMap:MovePlayer(Vector2.New())
samples.LeagueBattleCity.icon = samples.Image

local cards = helper.GetCardDragDropManagerInst()
samples.CardDragDropManager = CardDragDropManager.New()
assert(cards == CardDragDropManager.inst)
cards:StartDrag(nil, "a card", 1)
cards:StartDrag(SceneObject.Create("Card"), "a card", 1)
assert(not cards.dragging and not cards.dragAgent)
cards:Cancel()
assert(not cards.dragging)

local video, drawing = samples.GuideVideo, helper.Instantiate(others):GetComponent("DrawCardVideo")
local filmEnds = 0
video.mediaPlayer, video.finishCallback = samples.FilmPlayer, function() filmEnds = filmEnds + 1 end
drawing.finishCallback = video.finishCallback
video:Play("none", true, false)
video:PlayForURL("", "", true, false)
video:OnVideoEvent(samples.FilmPlayer, VideoEvent.PlaylistFinished, nil)
video:OnVideoEvent(samples.FilmPlayer, VideoEvent.FinishedPlaying, nil)
video:Stop()
drawing:Play("none", true)
drawing:NextItem()
drawing:OnVideoEvent(samples.FilmPlayer, VideoEvent.PlaylistFinished, nil)
drawing:Close()
samples.TvVideo:Play("none")
samples.TvVideo:ResetSubtitleText()
helper.Instantiate(others):GetComponent("GuideVideo"):Close()
assert(filmEnds == 2)

-- Stories
local stage = Prefab.Load("Stage"):Instantiate()
local story, actor = stage:GetComponent("DialogueHelper"), stage:Find("ActorPlayer/Ann")
samples.DialogueHelper, samples.BindingItems, samples.TimeLineBindings = story, story.bindingItems, story.timelineBindings[1]
story:Init({Start = function(self, args) called.story = args end, Close = argumentCounter(argumentCounts)}, true)
story:CallFunction("Close", {1, 2})
story:Close()
assert(argumentCounts[#argumentCounts - 1] == 3 and argumentCounts[#argumentCounts] == 1)
for _, name in ipairs {"test", "SkipToNextNode", "PauseTimeline", "ResumeTimeline", "SkipToNextClips", "ConversationEnd",
    "PlayClickSound"} do
    story[name](story)
end
story:SetVariable("shy", "yes")
for _, name in ipairs {"SetContinueMode", "SetTextCentered", "SetContinueBlock", "SwitchTimeline"} do story[name](story, true) end
story:SetSequenceCode("")
story:SetTimeOut(0)
story:TimeTravel(0, 0)
assert(story:InitTimeLine(stage, nil, nil, 0) == stage:GetComponent("Director"))
story:InitTracks(story.playableDirector)
story:BindingActor(actor, actor, actor, 0, 0, 0)
story:BindingActor(actor, actor.transform, actor.transform, 0, 0, 0)
story:SwitchTimeline("none/none", true)
story:ShowActorInfo(1, "Ann", "left")
story:ShowChoiceCard("none/none")
story:ShowSkillTips(actor, 1)
story:ShowTips(actor, "Ann", "Pass", 1)
story:ShowBlurPanel(true, 1, 0)
story:DestroyStage(stage)
samples.CardView = stage:GetComponent("CardView")
for name, which in pairs {GetPlayableAsset = 1, GetTexture = "none", GetTexture2D = "none", GetMaterial = "none"} do
    assert(samples.CardView[name](samples.CardView, which) == nil)
end
director.timeline = assert(samples.CardView:GetPlayableAsset(0))
samples.ActorAnimatorController, samples.ActorAnimator = stage:GetComponent("ActorAnimatorController"), ActorAnimator.New()
samples.ActorAnimatorController:Init("Player", {"listen"})
samples.ActorAnimatorController:Play("listen")

-- Utilities
samples.Util = util.New()
util.CreateDirectory(folder .. "file")
util.WriteFile("text", folder .. "file")
assert(util.GetFileText(folder .. "file") == "text\n" and util.FileSize(folder) == 5)
assert(util.md5file(folder .. "file") == util.md5("text\n") and not pcall(util.FileSize, folder .. "none"))
local good, message = pcall(util.md5file, folder .. "none")
assert(not good and message:find("md5file() fail, error:", 1, true))
assert(util.DataPathMain() == util.DataPath .. "main/" and util.DataPathPlayerModel() == util.DataPath .. "playermodel/")
assert(not util.IsWifi() or util.NetAvailable())
assert(util.AppContentPath() and util.GetRelativePath() == "file:///" .. util.DataPath and util.GetTime() > 1e12)
assert(util.Random(3, 4) == 3 and util.Randomf(1, 2) <= 2 and util.Int("12") == 12 and util.Int(2.5) == 2)
assert(util.Long(1234567890123456) == 1234567890123456 and util.Long("9007199254740993") == "9007199254740993")
assert(util.Long(true) == 1 and util.Float(1.005) == 1 and not pcall(util.Int, "x") and not pcall(util.Int, 1e10))
assert(util.Uid("a_b") == "b" and util.GetLength("a中") == 3 and util.RemoveNumber("a1") == "a")
samples.LoadTiming = LoadTiming.New()
samples.LoadTiming.startTime = util.GetTime()
util.SetProgressValue(helper.Instantiate(helper.ResourcesLoad("Widgets")):GetComponent("Slider"), samples.LoadTiming, 50)
util.SetProgressText(0.5)
assert(util.Resize(Sprite.Load("NPCArea/npc_0_001_picture"), 4, 2) and not pcall(util.Resize, Sprite.New(), 4, 2))
assert(not pcall(util.Resize, Sprite.Load("NPCArea/npc_0_001_picture"), 1, 8193))
util.SetProgressText(helper.Instantiate(helper.ResourcesLoad("Widgets")):GetComponent("Label"), 2, 50)
assert(util.GetSize(1024) == "1.00MB" and util.GetStage(50) == 1 and util.FormatMatchTime(0) == "00:00")
assert(util.GetShowTimesec(0) == 0 and util.GetShowTimemin(0) == 0 and util.GetMatchTimeByShowTime(0) == 0)
assert(util.GetSixDimensionDic()[0] and util.ReverToColor({255, 0, 0}) == util.ReverToColor({}))
assert(util.ReverToColor(nil) == util.ReverToColor({"red"}))
assert(util.GetCombineShirtName(TeamData.New(), "10", true) == "_0_10.png")
assert(util.Child(scene, "Child") == child and util.Child(scene.transform, "Child") == child)
assert(util.Peer(child, "Child") == child and util.Peer(child.transform, "Child") == child)
util.ChangeTransLayer(scene, 5)
assert(child.layer == 5)
util.ClearChild(helper.Instantiate(scene).transform)
util.ClearChild(nil)
assert(util.TryGetIntValue({a = 3}, "a") == 3 and util.TryGetIntValue({a = "3"}, "a") == 3)
assert(util.TryGetIntValue({}, "a") == 0 and table.concat(util.TryGetIntArrayValue({a = {"4", 2}}, "a", 3), "-") == "4-2")
for value, truth in pairs {[true] = true, [false] = false, [1] = true, [0] = false, ["true"] = true, ["false"] = false} do
    assert(util.TryGetBooleanValue({a = value}, "a") == truth)
end
assert(not util.TryGetBooleanValue({}, "a"))
assert(#util.TryGetIntArrayValue({}, "a", 3) == 3 and util.TryGetIntArrayValue({}, "a", 0) == nil)
assert(not pcall(util.TryGetIntArrayValue, {a = 5}, "a", 0))
assert(util.CheckRuntimeFile() == 0 and util.CheckEnvironment())
util.LogD("")
util.LogWarning("")
util.LogError("from a script")
util.ClearMemory()

-- Match data
local function call(object, names, ...)
    for name in names:gmatch("%S+") do object[name](object, ...) end
end

local slot = FormationEntry.New(FormationEntry.New())
samples.FormationEntry = slot
call(slot, "InitProp InitFxName InitTechID")
slot:Clone(slot)
slot.addPropValue = {20}
local copy = FormationEntry.New()
copy:Clone(slot)
assert(copy.addPropValue[1] == 20)

PlayerData.New()
PlayerData.New(5)
PlayerData.New(5, 1, {}, {})
local player = PlayerData.New {DatabaseID = 7, ClubID = 1}
samples.PlayerData, samples.TechSlotInfo, samples.TechInfo = player, TechSlotInfo.New(), TechInfo.New()
assert(samples.TechInfo:CompareTo(samples.TechInfo) == -1)
call(player, "SetStat SetGreenStat", 1, half, false)
assert(player:GetStat(1, false) == half and player:GetGreenStat(1, false) == half)
call(player, "GetWhiteAddStat GetGreenAddStat GetFormationAddWhiteStat GetFormationAddGreenStat", 1)
call(player, "AddPass AddPassSuccess AddDribble AddDribbleSuccess AddShot AddShotForGoal AddFoul AddOffSide " ..
    "AddCorners AddFreekicks AddSaves AddGoalCount AddGoalCountEx SetScore SetInjuryState SetSwitchState " ..
    "SetFormationRole SetSkillID SetActiveMatchTimeStamp CalculatePlayerMinutes SetMinutes " ..
    "ActiveAddSupportClubValue", 1)
call(player, "AddOwnGoalCount AddAssists AddSteals AddPassFails AddSaveFails AddLoseGoal AddLoseGoalGK " ..
    "GiveYellowCard GiveRedCard SendOffPlayer SetMvp ResetMVP CalculateFatigue CleanTeamBuff ClearAddStat " ..
    "TakeSnap TakeSnap")
-- An offside also counts as a foul.
assert(player.Passs == 1 and player.Fouls == 2 and player.GoalCount == 2 and player.RedCards == 1)
assert(player:GetLeagueID() == 1 and player:GetHeadIcon() == "" and player:CompareTo(player) == 0)
assert(player:GetFatigues() == 0 and player:GetMaxStamina() == 0)
player:SetSpecialStat(50, half)
player:ActiveAddFormationValue(slot)
call(player, "RestoreSnap DiscardSnap", true)
call(player, "ResetSnap Reset")

local info = CoachTacticRoutineInfo.New()
samples.CoachTacticRoutineInfo = info
call(info, "InitPlayerIDsArray GetAddPerkValue GetAddGreenPropValue", 1)
call(info, "GetTotalAddPerkValue GetTotalAddGreenPropValue GetTotalSkillAddPerkValue " ..
    "GetTotalSkillAddGreenPropValue ReInit")

TeamData.New()
TeamData.New(0)
local team = TeamData.New {PlayerData = {{DatabaseID = 7}, {DatabaseID = 8, Power = 9}}, Formation = {slot, slot},
    TacticsType = {1}, CoachData = {{DatabaseID = 3}}, CoachTacticRoutine = {info}}
samples.TeamData, samples.CoachData = team, CoachData.New {DatabaseID = 3}
assert(team:GetCoachData(3):CompareTo(samples.CoachData) == 0 and team:GetCoachData(4) == nil)
assert(team:GetPlayerNum() == 2 and team:GetPlayerData(1) == team.PlayerData[2])
assert(team:GetPlayerDataByDatabaseID(8, true) == team:GetMaxPowerPlayer(1) and team:GetMaxPowerPlayer(1, 7) == 8)
local everybody = {player}
team:GetAllLineUpPlayerData(everybody, true)
assert(#everybody == 3 and team:GetFormationEntry(0) == slot and #team:GetRoleDefineIds(0) == 2)
team:SetFormationEntry(0, slot)
team:SetTeamName("Lions")
team:SetTeamIconId("5")
team:SetTeamShirtPool()
team:SetTeamShirtPool {3, 2, 1}
assert(team.Name == "Lions" and team.ShirtID == 3 and team:GetTeamLogo() == "ui://CrestAtlasAl/crest_5")
team:AddGoal(7, "Ann", 5, 12, false)
assert(team.GoalTime[1] == '12"' and not team:CheckClubTitleActive(401) and team:GetClubTitleEffect() == "")
team:AddFreeKickOrCorner(player, 1, 1)
call(team, "SwitchPlayers GetSwitchTimes", 0, 1, 1, 1)
call(team, "GameOver SetPauseApplyData", 1, 5)
call(team, "ChangeTactic SetTeamShirtData SetPauseApplyCount GetSwtichPlayerMessage", 1)
call(team, "GetPauseApplyType", true)
call(team, "GetTactics GetPauseApplyCount AddLoseGoal GiveMvp ReSetMvp AddCards AddUseSkillTimes TakeSnap TakeSnap")
call(team, "RestoreSnap DiscardSnap", true)
call(team, "ResetSnap Reset")

local data = MatchData.New(1, 2)
samples.MatchData = data
data:SetTeamData(0, team)
assert(data:GetTeamData(0) == team)
call(data, "AddGoalCount AddAssists AddPass AddPassSuccess AddSteals AddShot AddShotForGoal AddFoul AddOffSide " ..
    "AddCorners AddFreekicks ResetForRecording", 0)
data:SetGoalCount(1, 3)
assert(data:GetGoalCount(0) == 1 and data:GetGoalCount(1) == 3 and data:GetFoul(0) == 2 and data:GetFoul(1) == 0)
call(data, "AddPassFails AddFreeKickOrCorner", 0, player)
data:AddPossessionTime_10ms(0, true)
data:AddPossessionTime_10ms(0)
data:AddPossessionTime_ms(1, 10)
assert(data:ShotForGoalJudge(0, true) and data:GetShotForGoal(0) == 2)
call(data, "GetPass GetPassSuccess GetSteals GetShots GetOffSide GetCorners GetFreekicks GetAttackRounds " ..
    "GetPossessionTime_ms GetRoundPossessionTime_ms GetRoundTouchPossessionTime_ms GetTeamPossessionPercent", 0)
call(data, "GetPossessionFactor_60seconds GetUnionScoreDamage TakeSnap TakeSnap")
call(data, "RestoreSnap DiscardSnap SetSendMGCallBack", true)
data:SetMatchEndTime(0, 1)
data:GameOver(0, 1, 5)
assert(data.WinTeamID == 1)
call(data, "ReGameOver ResetSituation ResetSnap")
data:SimGameData(30)
data:SimGameData()
data:Reset(false)

local manager = helper.GetMatchDataManager()
samples["Quorvel.MatchDataManager"] = manager
local function makeTeam(id, side)
    return {DatabaseID = id, Side = side, Name = "Team " .. id, PlayerData = {{DatabaseID = id}}}
end
assert(manager:GetUserTeamName() == "NoName" and manager:GetTeamData(0) == nil)
manager:InitMatchTeamData(makeTeam(5, 1), makeTeam(6, 0))
assert(manager:GetMySideID() == 1 and manager:GetTeamID(1) == 5 and manager:GetUserTeamName() == "Team 5")
Game.CreateNPCTeamData = makeTeam
manager:ChangeTeamID(9, 0)
assert(manager:GetTeamID(0) == 9 and manager:GetTeamData(0).IsDirty)
manager:ChangeTeamShirt({1, 2, 3}, 0)
manager:ChangeTeamShirt(nil, 0)
manager:SwitchPlayersIndex(0, 0, 1, 0, 1)
manager:SwitchPlayers(0, 9, 8)
manager:ChangeTeamData({})
manager.MatchData.FakeTeamPossessionPercent = {}
assert(#manager:GetAllLineUpPlayerData(0, true) == 1 and #manager:GetMatchEndTeamStatistical() == 12)
assert(manager:GetMatchActualTimeMs() == 0 and manager:GetFormatMatchTimeMs() == "90:00")
manager:GetTeamLogoUrl(1)
manager:GetBattleHeadAtlas({})
call(manager, "CheckTeamData InitTeamColor ResetDefaultTeamData ResetMatchData InitMatchData UnloadData")

-- Portraits
local models = helper.GetPlayerModelManager()
samples.PlayerModelManager, samples.PlayerModelInfo = models, PlayerModelInfo.New()
assert(models.TeamLogoAndShirtPath == "TeamShirtAndLogoHotFix" and models:LoadGoFromHotFixAB("none") == nil)
assert(not models:GetTeamShirtorLogo("none", "none") and not models:GetTeamShirtorLogoMatch("none", "none"))
local portrait = models:GetPlayerModel(1, 0)
samples.PlayerHumanoidInfo = portrait.humanoidInfo
portrait.humanoidInfo:Init()
portrait.humanoidInfo:Show(true)
models:ShowPlayerModel(portrait, team)
models:ShowPlayerModel(portrait, player, team, true, false)
models:ShowPlayerModel(portrait, player, 2, 3)
models:ShowPlayerModel(portrait, {DatabaseID = 7}, "9", 2, 3, true)
models:UpdateShirt(portrait, 1, 2, -1)
call(models, "PlayAnimator PlayAnimatorSetTrigger ChangeRollGoPos", portrait, "idle")
call(models, "ShowLevelUpEffect RecylePlayerModel", portrait)
models:ShowPlayerCardEffect(portrait, 0)
models:LoadPlayerShow(1)
models:ShowOpenCardPlayerModel(models:GetOpenCardShowInfo(), player, team)
call(models, "ResetOpenCardPlayerModel DestoryOpenCardShowInfo LoadTeamLogoAndShirtAB ClearPool Clear")
PlayerModelInfo.New():Destroy()

MatchModule = setmetatable({IsOnline = function() return true end}, {__index = function() return function() end end})
local setting = MatchSetting.Instance
samples.MatchSetting = setting
call(setting, "SetCameraMoveType SetJoystickType SetJoystickRadiusType SetMatchDifficulty SetQualitySettings " ..
    "SetTechUIShowType SetMatchDefine SetMatchRule GetTeamShirtID", 1)
call(setting, "SetAutoMode SetAutoModeFlag SetAutoModeFlagPVP SetCursorMode SetRadarMode SetBgMusic SetMusic " ..
    "SetDamageNumShow SetTacticLineShow SetCheckGameController SetReplaySkip SetOnlineSync SetCursorModeEx " ..
    "SetUseShirtCombine SetGuidPlayerSetting SetAgreenmentState", true)
assert(setting:GetMatchPlayerNum() == 11 and setting.PitchWidth == 1100000 and setting:GetAgreenmentState())
call(setting, "SetDefaultServerID SetLoginUID SetAttackPosition SetDefencePosition", "7")
assert(setting:GetDefaultServerID() .. setting:GetLoginUID() == "77")
assert(setting:GetAttackPosition() .. setting:GetDefencePosition() == "77")
setting:SetTutorialCounts {1, 2}
assert(#setting:GetTutorialCounts() == 2 and setting:ChampionShipDayFinishShowed())
setting:AddAgreementCount()
assert(setting:GetAgreementCount() == 1)
setting:SetFrameRate(60)
setting:SetMatchTag(3)
assert(setting.IsGameing and setting:GetMatchTag() == 3)
call(setting, "SetMatchTag SetMatchEndType", 1)
call(setting, "SetMatchSetting ClearTeamBuff")
setting:CheckCameraPostProcess(nil)
setting:CheckCameraPostProcess(SceneObject.FindInScene("GuiCamera/Stage Camera"):GetComponent("Camera"))
call(setting, "SetAntiAliasing SetShadows SetShadowProjection", 1)
setting:SetTeamShirtID(1, 2)
assert(not setting.TeamBuffID and not setting.TacticRoutineGroupAddParam)
setting:InitTeamBuffID({}, {})
assert(#setting.TeamBuffID == 2)
setting:InitTeamBuffID({1}, {2})
setting:InitTacticRoutineGroupAddParam {1, 50, 2, 3}
assert(setting:GetTeamShirtID(1) == 2 and setting.TeamBuffID[2][1] == 2)
assert(setting.TacticRoutineGroupAddParam[1][1] == half)
assert(setting:GetMatchTypeFromLua("IsOnline") and setting.IsOnline)
setting:SetCallback(print)
setting:InitLSMModeData {1, 2, 3, "Cup"}
samples.IdNameEntry, samples.IntVector3 = setting:GetUnionScoreMatchSetting(), IntVector3.New()
assert(samples.IdNameEntry.name == "Cup")
Game = {CheckClubTitleActive = function() return true end, SetDefaultGraphics = function() end}
setting:InitMatchBG {TeamStrategy = true}
assert(setting.MatchBG and setting.IsStrategyEnabled)
setting:Init()

-- The account
root:LoginSuccess(false)
root:LoginSuccess(true, "marta", "secret")
assert(root.LoginSuc and Settings.Has(const.Settings_Logined) and Settings.GetString(const.Settings_UserName) == "marta")
root:OnDisconnected()
call(root, "ConnectGameServerSuccess ReconnectGameServerSuccess", false)
call(root, "SetSDKInited CheckIP CheckHotFix StarHeartBeat StopHeartBeat OnGameStart EnterGloryUnLoadAtals GetBannerConfig")
assert(root:GetServerTimeStampms() - root:GetClientTimeStampms() < 1000 and root.SDKInited)
root:SyncTimeFunc("5", "5", 1)
root:SetSendLog(true)
root:SendData("file:///none")
root:SendGuideLog("5a", 2)
root:SendMatchLog("Panel")
root:HandleLog("text", "trace", 0)
root:UpdateLogUserInfo {userName = "marta", userLevel = 3}
samples.ServerRoleInfo = ServerRoleInfo.New()
root:SetLogUserInfo(samples.ServerRoleInfo)
root:AddServerInfo {id = 1, name = "One"}
samples.ServerInfo = root:GetServerInfo(1)
samples.ServerInfo:AddInfo()
assert(ServerInfo.New().ID == 0 and samples.ServerInfo.SN == "S0")
assert(root:GetStatFromString("ShortPass") and root:GetGreenStatFromString("Pass"))

root:InitAtals({}, {})

samples["Quorvel.GameManager"] = managers:GetComponent("Quorvel.GameManager")
samples["Quorvel.GameManager"]:LoadStoryAsset(10, 95, false)
samples["Quorvel.GameManager"]:UnloadStoryAsset()

samples.Settings, samples.TeamdataFileMgr = Settings, TeamdataFileMgr
Settings.SetInt("number", 5)
Settings.SetString("text", "five")
assert(Settings.GetInt("number") == 5 and Settings.GetInt("none", 6) == 6 and Settings.Save())
Settings.Delete("number")
TeamdataFileMgr.WriteOnFile("squad", {"a"})
assert(TeamdataFileMgr.ReadFromFile("squad")[1] == "a")
TeamdataFileMgr.DeleteFile("squad")

local device = helper.GetGameSDKManager()
samples.GameSDKManager = device
assert(not (device:GetUid() or device:GetUsername() or device:GetToken() or device.packageParam))
call(device, "SDKDoInit ChannelSdkInited CheckSDKInitState Login OnLogOut Awake_Push EnterGame_Push OnUpdateGame " ..
    "OnUserGuide OnAwardButtonClick OnIntoGame OnRecordServerState OnAfterSDKLoginPage OnGameFirstPage SDKLoginSuccess")
call(device, "SDKReInit", true)
call(device, "SendPhoneModel ChangeIcon onSucceed onFailed", "X1|maker|id")
device:OnSDKLoginCallBack {id = "7", name = "marta", token = "t"}
call(device, "OnEnterGame OnEnterGame_ChannelSdk OnCreateRole OnRoleLevelUp", {userID = 7, level = 3, nickname = "marta"})
assert(device:GetUid() .. device:GetUsername() .. device:GetToken() .. device:GetDeviceID() == "7martatid")
assert(device:GetChannelType() == 0 and device:GetChannelName() ~= "" and device:UseHighModel() and not device:GetIsSwitch())

-- Some frames later
function Finished()
    for _, name in ipairs {"json", "buffer", "unnamed", "report", "assets", "package", "progress", "names", "panel", "start"} do
        if not called[name] then return false end
    end
    return life.late
end

function Finish()
    assert(Finished() and life.started == 7 and life.updates and not life.gone)
    behaviour:Destroy()
    view:Close()
    root:LoadSceneBattle(0, 50, true, 1)

    local item = worker.m_item
    samples.DownloadItem = item
    assert(item:GetProcess() + item:GetCurrentLength() + item:GetLength() + item:GetSpeed() == 0)
    item:FinishDownLoad()
    item:Destroy()
    assert(not item.isStartDownload and not item.DownloadItemFinish)

    packages:UnloadAssetBundle("localization")
    packages:UnloadStoryBundle("localization")
    packages:UnloadStoryBundle(true)
    packages:UnloadStoryBundle()
    packages:Clear()
    helper.GetConfigManager():LoadAsset()
    scripts:InitStart()

    device:OnSDKSwitchCallBack {id = "8", name = "jon", token = "t"}
    call(device, "OnSDKLogOutCallBack OnServerLogOutCallBack OnExit ChannelSdkExit OnRestartAndroid ExitGame")
    call(root, "ReLogin FixRes")
end

function End()
    assert(life.gone)
    scripts:Close()
end
