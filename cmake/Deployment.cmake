# The settings in which deployments of the game differ. Don't change them here but set them in your build folder, with
#     cmake --preset release -D DEPLOYMENT_UPDATE_SERVER=https://example.org/drevan/
# The game contacts no server whose address is empty. Addresses of web servers begin with https://, or with http:// if
# the server is on the player's own machine.
set(deployment
    ARCHIVE_PASSWORD ""               # opens the zip package that scripts may download; the scripts here have none
    UPDATE_SERVER    ""               # offers new versions, see docs/updates.md; ends with "/"
    LOGIN_HOST       ""               # name or IP address of the login server, see docs/servers.md
    LOG_SERVER       ""               # receives reports of errors and events; without "/" at its end
    IP_LOOKUP        ""               # tells players their IP address. This and the next one find out who is in Korea.
    COUNTRY_LOOKUP   ""               # tells the country of an IP address at /line/ADDRESS
    USER_AGREEMENT   ""               # a text file; this and the next one replace the texts in content/boot
    PRIVACY_POLICY   ""
    NOTICES          ""               # a text file like content/ui/Notice/Notice/notices.txt, which it replaces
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
