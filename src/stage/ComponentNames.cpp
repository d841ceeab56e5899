#include "stage/ComponentNames.h"

#include "stage/Camera.h"
#include "stage/GroundLine.h"
#include "stage/Label.h"
#include "stage/Light.h"
#include "stage/MeshRenderer.h"

namespace drevan::stage {

ComponentNames::ComponentNames(engine::Engine&)
{
    Add<Camera>("Camera");
    Add<GroundLine>("GroundLine");
    Add<Label>("Label");
    Add<Light>("Light");
    Add<MeshRenderer>("MeshRenderer");
}

bool ComponentNames::Read(engine::SceneObject& object, XmlFile& file, pugi::xml_node element, bool mayChange) const
{
    const auto reader = readers.find(element.name());
    if (reader == readers.end()) return false;
    reader->second(object, file, element, mayChange);
    return true;
}

} // namespace drevan::stage
