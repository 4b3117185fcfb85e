#pragma once

#include <cstddef>
#include <cstdlib>
#include <new>

// Counts the program's heap allocations. Include this in only one source file of a program. The address
// sanitizer replaces the heap, so nothing is counted there.
inline std::size_t allocations = 0;

#ifndef WALKMAP_SANITIZED
void* operator new(std::size_t size) {
  ++allocations;
  if (void* p = std::malloc(size)) return p;
  throw std::bad_alloc();
}
void operator delete(void* p) noexcept { std::free(p); }
void operator delete(void* p, std::size_t) noexcept { std::free(p); }
#endif
