# The settings in which deployments of the game differ. Set them with -D DEPLOYMENT_NAME=VALUE or in a preset of your
# own, not here. The game contacts no server whose address is empty.
set(deployment
    ARCHIVE_PASSWORD ""               # opens the zip package that the scripts download
    UPDATE_SERVER    ""               # https; the address without the version at its end, see docs/updates.md
    LOGIN_HOST       ""
    LOG_SERVER       ""               # https; receives reports of errors and events
    IP_LOOKUP        ""               # https; tells clients their IP address
    COUNTRY_LOOKUP   ""               # https; tells the country of an IP address at /line/ADDRESS
    USER_AGREEMENT   ""               # https; this text and the next one replace those that come with the game
    PRIVACY_POLICY   ""
    NOTICES          ""               # address of the publisher's notices; if empty, the game shows those in its data
    WEAK_PHONES      ""               # a manufacturer, in capitals, whose phones scripts may treat as slow
    TEST_SERVER      "127.0.0.1"      # this and the next two are only for scripts: AppConst.TestIP,
    SECOND_SERVER    "127.0.0.1"      # AppConst.ServerIP2
    THIRD_SERVER     "127.0.0.1")     # and AppConst.ServerIP3

set(header "#pragma once\n\n#define DREVAN_VERSION \"${PROJECT_VERSION}\"\n")
while(deployment)
    list(POP_FRONT deployment name value)
    set(DEPLOYMENT_${name} "${value}" CACHE STRING "Set for each deployment")
    string(APPEND header "#define DREVAN_${name} R\"(${DEPLOYMENT_${name}})\"\n")
endwhile()
file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/deployment/Deployment.h CONTENT "${header}" @ONLY)
