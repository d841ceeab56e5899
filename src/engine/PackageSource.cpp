/*
 * Finds the resource manager in the facade anew on each call.
 */
#include "engine/PackageSource.h"

#include "engine/Facade.h"

namespace drevan::engine {

PackageSource* PackageSource::Current() { return Facade::Instance().GetManager<PackageSource>("ResourceManager"); }

} // namespace drevan::engine
