# What each deployment of the game sets for itself, with -D DEPLOYMENT_... or in a preset of its own. The source holds
# none of it.
# An empty address means that there is no such server, so nothing is asked or sent there.
set(deployment
    ARCHIVE_PASSWORD ""               # of the zip package that the scripts download
    UPDATE_SERVER    ""               # https; the part of the address before the version, see docs/updates.md
    LOGIN_HOST       ""
    LOG_SERVER       ""               # https; receives reports of errors and events
    IP_LOOKUP        ""               # https; tells clients their IP address
    COUNTRY_LOOKUP   ""               # https; tells the country of an IP address at /line/ADDRESS
    USER_AGREEMENT   ""               # https; these two texts replace the ones that come with the game
    PRIVACY_POLICY   ""
    NOTICES          ""               # address of the publisher's notices; if empty, those of the package are shown
    WEAK_PHONES      ""               # a manufacturer, in capitals, whose phones scripts may treat as slow
    TEST_SERVER      "127.0.0.1"
    SECOND_SERVER    "127.0.0.1"
    THIRD_SERVER     "127.0.0.1")

set(header "#pragma once\n\n#define DREVAN_VERSION \"${PROJECT_VERSION}\"\n")
while(deployment)
    list(POP_FRONT deployment name value)
    set(DEPLOYMENT_${name} "${value}" CACHE STRING "Set for each deployment")
    string(APPEND header "#define DREVAN_${name} R\"(${DEPLOYMENT_${name}})\"\n")
endwhile()
file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/deployment/Deployment.h CONTENT "${header}" @ONLY)
