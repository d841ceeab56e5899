# What a deployment of the game sets for itself, with -D or in a preset of its own. Nothing of it stands in the source.
set(deployment
    ARCHIVE_PASSWORD ""               # of the zip package that the scripts download
    UPDATE_ADDRESS   "http://127.0.0.1/"
    LOGIN_SERVER     "127.0.0.1"
    USER_AGREEMENT   ""               # addresses of the two texts
    PRIVACY_POLICY   ""
    NOTICES          ""               # address of the publisher's notices; without one those of the package are shown
    TEST_SERVER      "127.0.0.1"
    SECOND_SERVER    "127.0.0.1"
    THIRD_SERVER     "127.0.0.1")

set(header "#pragma once\n\n")
while(deployment)
    list(POP_FRONT deployment name value)
    set(DREVAN_${name} "${value}" CACHE STRING "Set for each deployment")
    string(APPEND header "#define DREVAN_${name} R\"(${DREVAN_${name}})\"\n")
endwhile()
file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/deployment/Deployment.h CONTENT "${header}" @ONLY)
