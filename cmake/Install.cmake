# The folder to give to players, see docs/updates.md.
install(TARGETS drevan DESTINATION .)
install(PROGRAMS cmake/play.sh DESTINATION . RENAME play)
install(DIRECTORY ${PROJECT_BINARY_DIR}/PackagedAssets ${PROJECT_BINARY_DIR}/game/resources DESTINATION .)
foreach(font fonts-lato fonts-nanum fonts-droid-fallback)
    install(FILES /usr/share/doc/${font}/copyright DESTINATION licences RENAME ${font}.txt)
endforeach()
install(FILES /usr/share/common-licenses/Apache-2.0 DESTINATION licences RENAME Apache-2.0.txt)
