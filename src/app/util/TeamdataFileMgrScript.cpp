#include "app/util/TeamdataFileMgr.h"
#include "script/Class.h"

namespace drevan {

void RegisterTeamdataFileMgr(script::State& state)
{
    script::Class<TeamdataFileMgr>(state, "TeamdataFileMgr")
        .Static("WriteOnFile", &TeamdataFileMgr::WriteOnFile)
        .Static("DeleteFile", &TeamdataFileMgr::DeleteFile)
        .Static("ReadFromFile", &TeamdataFileMgr::ReadFromFile);
}

} // namespace drevan
