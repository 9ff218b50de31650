#include "blends.h"

#include <algorithm>
#include <set>

#include "../faces.h"
#include "fr/cfl.h"
#include "fr/topology.h"

void Blends::Add(const CflFeature& feature) {
  const CflFeatureData& place = *feature.GetFeatureData();
  AFREntList<FRFACE> supports = place.GetSpringFaces1();
  supports.AddUniqueList(place.GetSpringFaces2());
  if (supports.Count() == 0) supports = place.GetCrossFaces();  // in a corner
  Add(Blend{place.GetFaceList(), supports, feature.GetType() == CflFeatureType::Chamfer,
            feature.GetGeom()->GetAngleType() == CflAngleType::Convex});
}

void Blends::Add(const Blend& blend) {
  for (const FRFACE& support : blend.supports) m_bySupport[MOD_ENT(support).data()].push_back(m_blends.size());
  for (const FRFACE& face : blend.faces) m_byFace[MOD_ENT(face).data()] = m_blends.size();
  m_blends.push_back(blend);
}

Blends Blends::Of(const Twins& twins) const {
  std::unordered_map<const MDLEntity*, FRFACE> copies;
  std::set<std::size_t> near;
  for (const auto& [copy, face] : twins) {
    copies.emplace(MOD_ENT(face).data(), copy);
    const auto leaning = m_bySupport.find(MOD_ENT(face).data());
    if (leaning != m_bySupport.end()) near.insert(leaning->second.begin(), leaning->second.end());
  }
  Blends blends;
  for (const std::size_t i : near) {
    Blend blend = m_blends[i];
    blend.supports.Clear();
    for (const FRFACE& support : m_blends[i].supports)
      if (const auto copy = copies.find(MOD_ENT(support).data()); copy != copies.end())
        blend.supports.Append(copy->second);
    if (blend.supports.Count() == m_blends[i].supports.Count()) blends.Add(blend);
  }
  return blends;
}

void Blends::FollowMerges(const Numbering& number) {
  for (std::size_t i = 0; i < m_blends.size(); ++i) {
    AFREntList<FRFACE> supports;
    for (const FRFACE& support : m_blends[i].supports) {
      const MOD_FACE heir = number.HeirOf(support);
      supports.AddUnique(heir.isNULL() ? support : FRFACE(heir));
      if (!heir.isNULL()) m_bySupport[MOD_ENT(heir).data()].push_back(i);
    }
    m_blends[i].supports = supports;
  }
}

void Blends::AddPiece(const FRFACE& piece, const CflFeature& chamfer) {
  m_byFace[MOD_ENT(piece).data()] = m_byFace.at(MOD_ENT(chamfer.GetFeatureData()->GetFace()).data());
}

bool Blends::Contain(const FRFACE& face) const {
  return m_byFace.count(MOD_ENT(face).data()) > 0;
}

MOD_COEDGE Blends::Beyond(const MOD_COEDGE& edge) const {
  return FRCoedgeUtil::GetPartnerIgnoringFillets(edge, Contain(edge.owner_face_partner()), 1);
}

AFREntList<FRFACE> Blends::RoundsOn(const FRFACE& face) const {
  AFREntList<FRFACE> rounds;
  const auto leaning = m_bySupport.find(MOD_ENT(face).data());
  if (leaning == m_bySupport.end()) return rounds;
  for (const std::size_t i : leaning->second)
    if (!m_blends[i].isChamfer) rounds.AddUniqueList(m_blends[i].faces);
  return rounds;
}

void Blends::AddThoseBetween(AFREntList<FRFACE>& faces, bool withChamfers) const {
  const auto isIn = [&](const FRFACE& face) { return faces.Contains(face); };
  const auto isElsewhere = [&](const FRFACE& face) { return !isIn(face) && MOD_FACE(face).is_live(); };
  const auto lieBetween = [&](const AFREntList<FRFACE>& supports) {  // pieces of one wall have grown together
    return NoneOf(supports, isElsewhere) &&
           std::count_if(supports.begin(), supports.end(), isIn) >= std::min(2, supports.Count());
  };
  for (int i = 0; i < faces.Count(); ++i) {
    const auto leaning = m_bySupport.find(MOD_ENT(faces[i]).data());
    if (leaning == m_bySupport.end()) continue;
    for (const std::size_t j : leaning->second) {
      const Blend& blend = m_blends[j];
      if (blend.isChamfer && !withChamfers) continue;
      if (lieBetween(blend.supports)) faces.AddUniqueList(blend.faces);
    }
  }
}

AFREntList<FRFACE> Blends::WithCorners(AFREntList<FRFACE> boss, AFREntList<FRFACE> walls) const {
  AddThoseBetween(walls, true);
  return boss.AddUniqueList(walls);
}

bool Blends::IsConvex(const FRFACE& face) const {
  const auto blend = m_byFace.find(MOD_ENT(face).data());
  return blend != m_byFace.end() && m_blends[blend->second].isConvex;
}

AFREntList<FRFACE> Blends::WithEdges(AFREntList<FRFACE> boss) const {
  const auto isIn = [&](const FRFACE& face) { return boss.Contains(face); };
  const auto isElsewhere = [&](const FRFACE& face) { return !isIn(face) && MOD_FACE(face).is_live(); };
  const auto isOwn = [&](const AFREntList<FRFACE>& supports) {  // the other one is the ground, or a side of the part
    const auto elsewhere = std::count_if(supports.begin(), supports.end(), isElsewhere);
    return elsewhere < 2 && elsewhere <= std::count_if(supports.begin(), supports.end(), isIn);
  };
  for (int i = 0; i < boss.Count(); ++i) {
    const auto leaning = m_bySupport.find(MOD_ENT(boss[i]).data());
    if (leaning == m_bySupport.end()) continue;
    for (const std::size_t j : leaning->second)
      if (isOwn(m_blends[j].supports)) boss.AddUniqueList(m_blends[j].faces);
  }
  return boss;
}

AFREntList<FRFACE> Blends::WithoutRim(AFREntList<FRFACE> hollow) const {
  const auto isOutside = [&](const FRFACE& face) { return !hollow.Contains(face); };
  const auto isOnRim = [&](const FRFACE& face) {
    const auto blend = m_byFace.find(MOD_ENT(face).data());
    if (blend == m_byFace.end() || !m_blends[blend->second].isConvex) return false;
    const AFREntList<FRFACE>& supports = m_blends[blend->second].supports;
    return AnyOf(supports, isOutside);
  };
  for (bool isNew = true; isNew;) {
    AFREntList<FRFACE> inside;
    for (const FRFACE& face : hollow)
      if (!isOnRim(face)) inside.Append(face);
    isNew = inside.Count() < hollow.Count();  // others may lean on what has gone
    hollow = inside;
  }
  AddThoseBetween(hollow, true);
  return hollow;
}
