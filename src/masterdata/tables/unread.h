#pragma once

namespace masterdata {

// A column that no code reads. It is part of its table, but people who edit the table needn't fill it. To
// read it, make it a plain member; the packer then requires it.
template <class Value>
struct Unread {
  Value unread{};
};

}  // namespace masterdata
