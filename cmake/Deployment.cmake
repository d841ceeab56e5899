# What a deployment of the game sets for itself, with -D DEPLOYMENT_... or in a preset of its own. Nothing of it stands in
# the source.
# An empty address means that there is no such server: nothing is asked or told there.
set(deployment
    ARCHIVE_PASSWORD ""               # of the zip package that the scripts download
    UPDATE_SERVER    ""               # https, up to the big version that follows it; see docs/updates.md
    LOGIN_HOST       ""
    LOG_SERVER       ""               # https; gets reports of errors and events
    IP_LOOKUP        ""               # https; tells the IP address of who asks
    COUNTRY_LOOKUP   ""               # https; tells the country of an IP address at /line/ADDRESS
    USER_AGREEMENT   ""               # https; two texts. Without them those stand that come with the game.
    PRIVACY_POLICY   ""
    NOTICES          ""               # address of the publisher's notices; without one those of the package are shown
    WEAK_PHONES      ""               # the maker, in capitals, whose phones the scripts may spare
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
