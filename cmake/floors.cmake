# Floors, features and their tests.
#
#   floor(engine/core)                                    a library of all .cpp files of that folder
#   floor(game/lobby LINKS game/frame game/session)       may include headers of these, and of what they link
#   program(server LINKS server/game)                     an executable of that folder's .cpp files
#
# Includes name the file from the project's root: #include "engine/core/value.h". A library sees only the folders
# of the libraries that it links, because each one's include path holds nothing but a link to its own folder. So
# an include that goes up the house does not build.
#
# Builds compile a folder's files a few together, since most of the time goes into reading headers; those for daily work
# take fewer, or one changed file would wait for all. Names in unnamed namespaces are used once in a folder. Where many
# files are alike by design, floor(... APART) compiles each alone.
#
# tests/engine/core/*.cpp become the test "engine/core" (doctest), linked to that library. Of these, files named
# fuzz_*.cpp are fuzzers: programs of their own in the sanitized build, run for some seconds each.

set(headers <algorithm> <array> <cmath> <cstdint> <cstring> <deque> <functional> <map> <memory> <optional> <string>
            <string_view> <unordered_map> <utility> <variant> <vector>)

# Standard headers, precompiled once for all targets that are compiled alike.
function(precompiled_headers carrier)
    add_library(${carrier} STATIC ${CMAKE_SOURCE_DIR}/cmake/precompiled.cpp)
    target_compile_options(${carrier} PRIVATE ${ARGN})
    target_precompile_headers(${carrier} PRIVATE ${headers})

    # Clang writes paths of its folder into the precompiled headers, so no two are alike. This sum, of all that they are
    # made of, stands for them in the compiler cache.
    string(SHA256 sum "${headers} ${CMAKE_CXX_COMPILER_VERSION} ${CMAKE_CXX_FLAGS} ${QUORVEL_SANITIZE}${ARGN}")
    file(WRITE ${CMAKE_BINARY_DIR}/CMakeFiles/${carrier}.dir/cmake_pch.hxx.pch.sum ${sum})
endfunction()

precompiled_headers(precompiled)

# What leads fuzzers through the code costs compilers and tests time, so only the floors that fuzzers try are built with
# it.
set(fuzzed "^(engine|framework|pool)(/|$)")
if(QUORVEL_SANITIZE)
    set(for_fuzzers -fsanitize=fuzzer-no-link)
    precompiled_headers(precompiled_fuzzed ${for_fuzzers})
endif()

# Gives files that include so many of the sources each, where QUORVEL_TOGETHER says how many. Unlike CMake's own
# way, they name no absolute path.
function(together target sources result)
    set(${result} ${sources} PARENT_SCOPE)
    list(LENGTH sources count)
    if(NOT QUORVEL_TOGETHER OR count LESS 2)
        return()
    endif()
    set(files "")
    set(number 0)
    while(sources)
        list(SUBLIST sources 0 ${QUORVEL_TOGETHER} batch)
        list(REMOVE_ITEM sources ${batch})
        set(text "")
        foreach(source IN LISTS batch)
            file(RELATIVE_PATH way ${CMAKE_BINARY_DIR}/together ${source})
            string(APPEND text "#include \"${way}\"\n")
        endforeach()
        set(file ${CMAKE_BINARY_DIR}/together/${target}_${number}.cpp)
        file(CONFIGURE OUTPUT ${file} CONTENT "${text}")
        list(APPEND files ${file})
        math(EXPR number "${number} + 1")
    endwhile()
    set(${result} ${files} PARENT_SCOPE)
endfunction()

function(target_of folder result)
    string(REPLACE "/" "_" name ${folder})
    set(${result} ${name} PARENT_SCOPE)
endfunction()

# Links folders of the house by their path, system libraries by their target.
function(link_all target scope)
    foreach(one IN LISTS ARGN)
        if(one MATCHES "^(app|engine|framework|game|pool|server|tests|tools)(/|$)")
            target_of(${one} one)
        endif()
        target_link_libraries(${target} ${scope} ${one})
    endforeach()
endfunction()

# Lets a target include headers of this folder, and of no other.
function(show_headers folder target scope)
    set(view ${CMAKE_BINARY_DIR}/include/${target})
    file(GLOB inner ${CMAKE_SOURCE_DIR}/${folder}/*/CMakeLists.txt)
    set(shown ${folder})
    if(inner) # these floors show their own headers
        if(IS_SYMLINK ${view}/${folder}) # from before they came
            file(REMOVE ${view}/${folder})
        endif()
        file(GLOB shown CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} ${CMAKE_SOURCE_DIR}/${folder}/*.h)
    endif()
    foreach(one IN LISTS shown)
        get_filename_component(parent ${view}/${one} DIRECTORY)
        file(MAKE_DIRECTORY ${parent})
        file(RELATIVE_PATH way ${parent} ${CMAKE_SOURCE_DIR}/${one})
        file(CREATE_LINK ${way} ${view}/${one} SYMBOLIC)
    endforeach()
    target_include_directories(${target} ${scope} ${view})
endfunction()

# What tests share, for all of them, for measurements and for tools that play: none of it is a floor.
add_library(test_headers INTERFACE)
foreach(folder tests bench)
    file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/include/beside)
    file(RELATIVE_PATH way ${CMAKE_BINARY_DIR}/include/beside ${CMAKE_SOURCE_DIR}/${folder})
    file(CREATE_LINK ${way} ${CMAKE_BINARY_DIR}/include/beside/${folder} SYMBOLIC)
endforeach()
target_include_directories(test_headers INTERFACE ${CMAKE_BINARY_DIR}/include/beside)

function(floor folder)
    cmake_parse_arguments(PARSE_ARGV 1 arg "APART" "" "LINKS;PRIVATE")
    target_of(${folder} target)
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
    if(NOT arg_APART)
        together(${target} "${sources}" sources)
    endif()
    add_library(${target} STATIC ${sources})
    if(QUORVEL_SANITIZE AND folder MATCHES ${fuzzed})
        target_compile_options(${target} PRIVATE ${for_fuzzers})
        target_precompile_headers(${target} REUSE_FROM precompiled_fuzzed)
    else()
        target_precompile_headers(${target} REUSE_FROM precompiled)
    endif()
    set_target_properties(${target} PROPERTIES LINKER_LANGUAGE CXX)

    show_headers(${folder} ${target} PUBLIC)

    link_all(${target} PUBLIC ${arg_LINKS})
    link_all(${target} PRIVATE ${arg_PRIVATE})
    tests_of(${folder})
endfunction()

function(program folder)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "NAME" "LINKS")
    target_of(${folder} target)
    if(arg_NAME)
        set(target ${arg_NAME})
    endif()
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
    add_executable(${target} ${sources})
    target_precompile_headers(${target} REUSE_FROM precompiled)
    show_headers(${folder} ${target} PRIVATE)
    link_all(${target} PRIVATE ${arg_LINKS})
endfunction()

function(add_program_test name)
    add_test(NAME ${name} COMMAND ${ARGN} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
    set_tests_properties(${name} PROPERTIES TIMEOUT 3600) # for what hangs: the slowest machine needs a part of it
endfunction()

# tests_of(folder [EACH] [LINKS more]) is called by floor(); a folder below tests/ that tests several floors calls it
# itself. With EACH every file is a test of its own, so that they run side by side. Files named behind LONG begin first,
# each of their cases by itself, or the rest of the machine waits for them at the end.
function(tests_of folder)
    cmake_parse_arguments(PARSE_ARGV 1 arg "EACH" "" "LINKS;LONG")
    target_of(${folder} target)
    set(links ${arg_LINKS})
    if(TARGET ${target})
        list(APPEND links ${folder})
    endif()
    file(GLOB fuzzers CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${folder}/fuzz_*.cpp)
    file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${folder}/*.cpp)
    list(REMOVE_ITEM sources ${fuzzers} "")
    if(arg_EACH AND NOT QUORVEL_TESTERS) # journeys to rooms that aren't there
        foreach(source IN LISTS sources)
            file(STRINGS ${source} rooms REGEX "^#include \"game/(older|testers)/")
            if(rooms)
                list(REMOVE_ITEM sources ${source})
            endif()
        endforeach()
    endif()
    if(sources)
        set(files ${sources})
        if(arg_EACH) # the others are small files, full of short names
            together(test_${target} "${sources}" files)
        endif()
        add_executable(test_${target} ${files})
        target_precompile_headers(test_${target} REUSE_FROM precompiled)
        link_all(test_${target} PRIVATE ${links} tests/support test_headers)
        if(arg_EACH)
            foreach(source IN LISTS sources)
                if(source MATCHES "([^/]*)_test.cpp$")
                    set(name ${CMAKE_MATCH_1})
                    set(call test_${target} --source-file=*/${CMAKE_MATCH_0})
                    # So that ./test finds what to build for it.
                    add_custom_target(test_${target}_${name} DEPENDS test_${target})
                    if(NOT name IN_LIST arg_LONG)
                        add_program_test(${folder}/${name} ${call})
                        continue()
                    endif()
                    file(STRINGS ${source} cases REGEX "^TEST_CASE")
                    list(LENGTH cases count)
                    foreach(number RANGE 1 ${count})
                        set(last --last=${number})
                        if(number EQUAL count) # also runs those that came since
                            set(last "")
                        endif()
                        add_program_test(${folder}/${name}/${number} ${call} --first=${number} ${last})
                        set_tests_properties(${folder}/${name}/${number} PROPERTIES COST 1000)
                    endforeach()
                endif()
            endforeach()
        else()
            add_program_test(${folder} test_${target})
        endif()
    endif()
    if(QUORVEL_SANITIZE)
        foreach(fuzzer IN LISTS fuzzers)
            get_filename_component(name ${fuzzer} NAME_WE)
            if(NOT folder MATCHES ${fuzzed})
                message(FATAL_ERROR "${fuzzer} would be blind: \"fuzzed\" in cmake/floors.cmake doesn't name its floor")
            endif()
            add_executable(${target}_${name} ${fuzzer})
            target_compile_options(${target}_${name} PRIVATE ${for_fuzzers})
            link_all(${target}_${name} PRIVATE ${links} test_headers)
            target_link_options(${target}_${name} PRIVATE -fsanitize=fuzzer)
            target_link_libraries(${target}_${name} PRIVATE -l:libstdc++.so.6) # which the fuzzing library was built with
            # Found inputs stay in the build folder; a crash's input is named in the test's output. A fresh clone tries
            # the same ones each time, and only what hangs takes too long: chance and a busy machine make nothing red.
            set(corpus ${CMAKE_BINARY_DIR}/corpus/${target}_${name})
            file(MAKE_DIRECTORY ${corpus})
            # What chance hardly ever finds lies beside the fuzzer, in a folder of its name: inputs to begin with.
            set(seeds ${CMAKE_SOURCE_DIR}/tests/${folder}/${name})
            if(NOT IS_DIRECTORY ${seeds})
                set(seeds "")
            endif()
            add_test(NAME ${folder}/${name}
                     COMMAND ${target}_${name} -seed=1 -max_total_time=4 -rss_limit_mb=1024 -timeout=300
                             -verbosity=0 -print_final_stats=0 -artifact_prefix=${corpus}/crash- ${corpus} ${seeds}
                     WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
        endforeach()
    endif()
endfunction()
