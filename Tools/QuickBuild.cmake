# What keeps the build short: a compiler cache, precompiled headers and a quick linker.

# Paths inside the checkout reach the cache as relative ones, so a second work tree finds what the first has
# compiled. The cache takes precompiled headers only when it may overlook their macros, and they save time
# only when it does not run the preprocessor over them again (DEPEND). The dates of headers are not
# overlooked: what was compiled while somebody edited a header does not fit it, and must not be kept.
find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_DEPEND=1
        CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()

find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()

# Only headers of others: one of ours would compile everything anew with each change of it.
set(STANDARD_HEADERS algorithm array chrono cmath deque functional map memory optional ranges set span string
    string_view unordered_map variant vector)
set(QT_HEADERS QApplication QFile QImage QPainter QWidget)
set(PROTOBUF_HEADERS google/protobuf/extension_set.h google/protobuf/generated_enum_reflection.h
    google/protobuf/generated_message_reflection.h google/protobuf/generated_message_util.h
    google/protobuf/message.h google/protobuf/repeated_field.h google/protobuf/unknown_field_set.h)
set(TEST_HEADERS gmock/gmock.h gtest/gtest.h)

# precompile(TARGET [LIST...]): the standard library's headers, and those of the lists above that are named.
function(precompile TARGET)
    foreach(list STANDARD_HEADERS ${ARGN})
        list(TRANSFORM ${list} REPLACE ".+" "<\\0>" OUTPUT_VARIABLE headers)
        target_precompile_headers(${TARGET} PRIVATE ${headers})
    endforeach()
endfunction()
