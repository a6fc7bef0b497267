# Fonts come from the system's packages and are embedded, so that the program looks the same everywhere.
set(inter /usr/share/fonts/opentype/inter)
set(icon_font /usr/share/fonts/truetype/material-design-icons-iconfont/MaterialIcons-Regular.ttf)
configure_file(${CMAKE_SOURCE_DIR}/assets/fonts.qrc.in ${CMAKE_BINARY_DIR}/fonts.qrc @ONLY)
qt_add_big_resources(font_resources ${CMAKE_BINARY_DIR}/fonts.qrc)
target_sources(application PRIVATE ${font_resources})

set(liberation /usr/share/fonts/truetype/liberation2)
if(NOT EXISTS ${liberation})
    set(liberation /usr/share/fonts/truetype/liberation) # Debian 13; in Debian 12 an older design lies there
endif()
set(noto /usr/share/fonts/truetype/noto)
configure_file(${CMAKE_SOURCE_DIR}/assets/document_fonts.qrc.in ${CMAKE_BINARY_DIR}/document_fonts.qrc @ONLY)
qt_add_big_resources(document_font_resources ${CMAKE_BINARY_DIR}/document_fonts.qrc)
target_sources(application PRIVATE ${document_font_resources})

qt_add_resources(web_resources assets/web/web.qrc)
target_sources(application PRIVATE ${web_resources})

qt_add_resources(icon_resources assets/icon/icon.qrc)
target_sources(application PRIVATE ${icon_resources})

qt_add_resources(browser_resources assets/browser/browser.qrc)
target_sources(application PRIVATE ${browser_resources})

# The catalogue of contracts and the text of each of them.
file(GLOB contract_texts CONFIGURE_DEPENDS assets/contracts/*.json assets/contracts/*.txt)
qt_add_resources(application contracts PREFIX /contracts BASE assets/contracts FILES ${contract_texts})
