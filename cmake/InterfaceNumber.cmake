# Writes the number that tells whether a main module fits this platform: a digest of the platform's headers, the
# compiler and its settings. Run by the build: cmake -D HEADERS=folder -D SETTINGS=text -D OUTPUT=file -P this

file(GLOB_RECURSE headers RELATIVE ${HEADERS} ${HEADERS}/*.h)
list(SORT headers)
set(described "${SETTINGS}")
foreach(header ${headers})
    file(SHA256 ${HEADERS}/${header} digest)
    string(APPEND described "\n${header} ${digest}")
endforeach()
string(SHA256 digest "${described}")
string(SUBSTRING ${digest} 0 16 number)

file(CONFIGURE OUTPUT ${OUTPUT} @ONLY CONTENT [[#pragma once

#define LANTERNWARD_INTERFACE_MARK "lanternward-interface:"
#define LANTERNWARD_INTERFACE_NUMBER "@number@"
#define LANTERNWARD_INTERFACE_NUMBER_VALUE 0x@number@u
]])
