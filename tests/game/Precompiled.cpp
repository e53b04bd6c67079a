// Carries the precompiled headers that all tests here share.
