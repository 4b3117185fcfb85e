/*
 * Reads action data from its binary form and registers the readers for both kinds of action file.
 * The Read overloads call each other down through the data: what the reader knows goes straight to
 * it, other structs are visited field by field, and lists begin with their count. Changing a
 * struct's described fields therefore changes the file format.
 */
#include "field/actions/action_content.h"

#include "engine/files/files.h"
#include "engine/scene/catalogue.h"
#include "field/actions/action_text.h"
#include "masterdata/forms/local_binary.h"

namespace field {

namespace {

using masterdata::BinaryReader;

void Read(BinaryReader& reader, glm::vec3& value) {
  for (int i = 0; i < 3; ++i) reader.Read(value[i]);
}
void Read(BinaryReader& reader, glm::quat& value) {
  // The file has w last, whereas glm's constructor takes it first.
  for (float* part : {&value.x, &value.y, &value.z, &value.w}) reader.Read(*part);
}

// Declared ahead, because the generic Read below needs it for members that are lists.
template <class Item>
void Read(BinaryReader& reader, std::vector<Item>& items);

template <class Value>
void Read(BinaryReader& reader, Value& value) {
  if constexpr (requires { reader.Read(value); }) {
    reader.Read(value);
  } else {
    masterdata::ForEachField(value, [&](const char*, auto& member) { Read(reader, member); });
  }
}

template <class Item>
void Read(BinaryReader& reader, std::vector<Item>& items) {
  std::int32_t count = 0;
  reader.Read(count);
  // Every item has at least one byte. The list grows only while items are read, so that a damaged count can't
  // allocate much memory.
  if (count < 0 || static_cast<std::size_t>(count) > reader.remaining()) {
    throw masterdata::TableError("impossible count " + std::to_string(count) + " in action data");
  }
  while (count-- > 0) Read(reader, items.emplace_back());
}

}  // namespace

ContentEntity ReadActions(std::string_view bytes) {
  BinaryReader reader(bytes);
  ContentEntity content;
  Read(reader, content.actions);
  return content;
}

void AddActionFiles() {
  for (const auto& [extension, read] : {std::pair(".bytes", &ReadActions), {".tsv", &ReadActionText}}) {
    engine::Catalogue::Current().AddFileType<ContentEntity>(
        extension, [read = read](const std::filesystem::path& file) {
          // The bytes live only until this call ends, so the result must own its strings.
          return std::make_shared<ContentEntity>(read(engine::ReadFile(file).value_or("")));
        });
  }
}

}  // namespace field
