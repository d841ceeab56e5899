/*
 * Maps the names of XML elements to functions that create or change components, and component
 * classes to functions that animate their fields. The constructor fills both tables through Add,
 * which generates the two functions from the class itself. Read then looks up by element name,
 * while FindMover looks up by the class of an existing component.
 */
#include "stage/ComponentNames.h"

#include "stage/Camera.h"
#include "stage/effects/Box.h"
#include "stage/effects/Glow.h"
#include "stage/effects/ImageEffect_BlurBox.h"
#include "stage/effects/Line.h"
#include "stage/effects/Particles.h"
#include "stage/effects/UpdateShadow.h"
#include "stage/GroundLine.h"
#include "stage/Label.h"
#include "stage/Light.h"
#include "stage/MeshRenderer.h"
#include "stage/motion/AnimatedTextureUV.h"
#include "stage/motion/Animation.h"
#include "stage/motion/AutoRotation.h"
#include "stage/motion/Director.h"
#include "stage/motion/FilmPlayer.h"
#include "stage/motion/KeepHeight.h"
#include "stage/screen/BloodImage.h"
#include "stage/screen/Blur.h"
#include "stage/screen/Button.h"
#include "stage/screen/ButtonMenu.h"
#include "stage/screen/Canvas.h"
#include "stage/screen/Image.h"
#include "stage/screen/List.h"
#include "stage/screen/MenuItem.h"
#include "stage/screen/Pages.h"
#include "stage/screen/ScrollView.h"
#include "stage/screen/Selector.h"
#include "stage/screen/Shape.h"
#include "stage/screen/Slider.h"
#include "stage/screen/SwipeArea.h"
#include "stage/screen/TextField.h"
#include "stage/screen/TouchArea.h"
#include "stage/screen/TouchShape.h"
#include "stage/screen/Tree.h"
#include "stage/screen/Widget.h"
#include "stage/sound/AudioSource.h"

namespace drevan::stage {

// A new component class needs its header above and a line here, or Read won't know its name.
// Adding a name again replaces its reader.
ComponentNames::ComponentNames(engine::Engine&)
{
    // Entered directly instead of with Add, so this name has a reader but brings no entry in
    // `moverMakers`.
    readers["Clip"] = &Animation::ReadClip; // no component, but a part of the object's Animation
    Add<AnimatedTextureUV>("AnimatedTextureUV");
    Add<Animation>("Animation");
    Add<AudioSource>("AudioSource");
    Add<AutoRotation>("AutoRotation");
    Add<BloodImage>("BloodImage");
    Add<Blur>("Blur");
    Add<Box>("Box");
    Add<Button>("Button");
    Add<ButtonMenu>("ButtonMenu");
    Add<Camera>("Camera");
    Add<Canvas>("Canvas");
    Add<Director>("Director");
    Add<FilmPlayer>("FilmPlayer");
    Add<FocusArea>("FocusArea");
    Add<GlowComposite>("GlowComposite");
    Add<GlowObject>("GlowObject");
    Add<GlowPrePass>("GlowPrePass");
    Add<GroundLine>("GroundLine");
    Add<Image>("Image");
    Add<ImageEffect_BlurBox>("ImageEffect_BlurBox");
    Add<KeepHeight>("KeepHeight");
    Add<Label>("Label");
    Add<Light>("Light");
    Add<Line>("Line");
    Add<List>("List");
    Add<MeshRenderer>("MeshRenderer");
    Add<OnPages>("OnPages");
    Add<Pages>("Pages");
    Add<Particles>("Particles");
    Add<ScrollView>("ScrollView");
    Add<Selector>("Selector");
    Add<Shape>("Shape");
    Add<Slider>("Slider");
    Add<SwipeArea>("SwipeArea");
    Add<TextField>("TextField");
    Add<TouchArea>("TouchArea");
    Add<TouchShape>("TouchShape");
    Add<Tree>("Tree");
    Add<UpdateShadow>("UpdateShadow");
    Add<Widget>("Widget");
}

bool ComponentNames::Read(engine::SceneObject& object, XmlFile& file, pugi::xml_node element,
                          bool updatesExisting) const
{
    // The table compares with std::less<>, so the C string from the XML is looked up without
    // making a std::string. For an unknown name the object stays unchanged.
    const auto reader = readers.find(element.name());
    if (reader == readers.end()) return false;
    reader->second(object, file, element, updatesExisting);
    return true;
}

Mover ComponentNames::FindMover(engine::Component& component, const Keys& keys, engine::AssetPackage* package) const
{
    // `typeid` of a reference gives the actual class of the component, and the match is exact: a
    // class derived from a registered one needs its own Add, or it gets an empty Mover.
    const auto maker = moverMakers.find(typeid(component));
    return maker == moverMakers.end() ? Mover() : maker->second(component, keys, package);
}

} // namespace drevan::stage
