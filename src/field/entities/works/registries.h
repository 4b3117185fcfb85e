#pragma once

#include <map>
#include <memory>

#include "field/entities/works/note_work.h"
#include "field/entities/works/place_work.h"
#include "field/entities/works/spot_work.h"
#include "framework/objects/singleton.h"

namespace App::Field::Maps {

// The things that the loaded map tiles carry, by their unique ids. An activation says that a thing may be
// shown on the field from now on, a deactivation that it must go.
template <class Self, class Work>
class WorkRegistry : public Fwk::Core::SingletonBehaviour<Self> {
 public:
  engine::Event<const std::string&> m_OnDeactivation;  // its unique id

 protected:
  Work* Find(std::string_view uniqId) const {
    const auto found = m_WorkDictionary.find(uniqId);
    return found == m_WorkDictionary.end() ? nullptr : found->second.get();
  }

  std::map<std::string, std::unique_ptr<Work>, std::less<>> m_WorkDictionary;
};

class CityBlockSpotManager : public WorkRegistry<CityBlockSpotManager, SpotWork> {
 public:
  engine::Event<SpotWork&, bool /*withEffect*/> m_OnActivation;
  SpotWork* GetSpotWork(std::string_view uniqId) const { return Find(uniqId); }
};

// Notes that are known only from a tile have no work yet: the event says all that the field needs.
class CityBlockNoteManager : public WorkRegistry<CityBlockNoteManager, NoteWork> {
 public:
  struct Activation {
    std::string uniqId;
    engine::GeoPoint location;
    std::string mapDisplayName;
    bool withEffect = false;
  };
  engine::Event<const Activation&> m_OnActivation;
  NoteWork* GetNoteWork(std::string_view uniqId) const { return Find(uniqId); }
};

class CityBlockPlaceManager : public WorkRegistry<CityBlockPlaceManager, PlaceWork> {
 public:
  engine::Event<const std::string& /*cityBlockUniqId*/, const PlaceWork&, bool /*withEffect*/> m_OnActivation;
  PlaceWork* GetPlaceWork(std::string_view uniqId) const { return Find(uniqId); }
};

}  // namespace App::Field::Maps
