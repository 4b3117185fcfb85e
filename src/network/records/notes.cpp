/*
 * Instantiates ShapeOf explicitly for the note records, which puts the generated functions into
 * this one object file for others to link against. Code that sees only the declaration of ShapeOf
 * needs such a line for its type.
 */
#include "network/records/notes.h"

#include "framework/records/make_shape.h"
#include "network/request/envelope.h"

namespace framework {

using namespace network::records;
using namespace network::records::Notes;
using namespace network::records::Responses;

template const Shape& ShapeOf<NoteCreate>();
template const Shape& ShapeOf<NoteEdit>();
// A page also carries totalCount, which Resource has no place for.
template const Shape& ShapeOf<Paging<Note>>();
template const Shape& ShapeOf<Resource<Note>>();
template const Shape& ShapeOf<Resource<NoteLocation>>();
template const Shape& ShapeOf<Resource<NoteCreateResult>>();
template const Shape& ShapeOf<Resource<NoteEditResult>>();
template const Shape& ShapeOf<Resource<NoteImageResult>>();
template const Shape& ShapeOf<Resource<Tile>>();

}  // namespace framework
