// What the sanitizers go by in every program that is built with them, however it is started. The variables
// ASAN_OPTIONS, LSAN_OPTIONS and UBSAN_OPTIONS still have the last word.

extern "C" {

// GCC 12's leak check sometimes crashes over a thread's own variables if it watches how they are asked for.
const char* __asan_default_options() { return "detect_leaks=1:intercept_tls_get_addr=0"; }

const char* __ubsan_default_options() { return "print_stacktrace=1"; }

const char* __lsan_default_options() { return "print_suppressions=0"; }

// Drivers and system libraries that keep what they allocated until the process ends.
const char* __lsan_default_suppressions()
{
    return "leak:swrast_dri\n"
           "leak:libgallium\n"
           "leak:libfontconfig\n"
           "leak:libdbus\n";
}
}
