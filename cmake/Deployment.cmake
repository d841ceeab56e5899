# Settings that differ between deployments of the game. Pass them as -D DEPLOYMENT_NAME=VALUE, or keep them in a preset
# of your own; the source contains only these defaults.
# An empty address means that there is no such server, so nothing is asked or sent there.
set(deployment
    ARCHIVE_PASSWORD ""               # of the zip package that the scripts download
    UPDATE_SERVER    ""               # https; the part of the address before the version, see docs/updates.md
    LOGIN_HOST       ""
    LOG_SERVER       ""               # https; receives reports of errors and events
    IP_LOOKUP        ""               # https; tells clients their IP address
    COUNTRY_LOOKUP   ""               # https; returns the country of an IP address at /line/ADDRESS
    USER_AGREEMENT   ""               # https; these two texts replace the ones that come with the game
    PRIVACY_POLICY   ""
    NOTICES          ""               # address of the publisher's notices; if empty, the game shows its own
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
