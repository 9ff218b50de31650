#pragma once

/// Marks what a host may call; everything else stays hidden in the shared library.
#if defined(_WIN32)
#if defined(FR_BUILDING_LIBRARY)
#define FR_API __declspec(dllexport)
#else
#define FR_API __declspec(dllimport)
#endif
#else
#define FR_API __attribute__((visibility("default")))
#endif
