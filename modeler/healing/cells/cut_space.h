#pragma once

#include <BOPAlgo_MakerVolume.hxx>
#include <IntTools_Context.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS_Compound.hxx>
#include <TopoDS_Face.hxx>
#include <gp_Dir.hxx>
#include <optional>
#include <vector>

/// Adds the edges at which the face ends, without its seams.
void AddBorder(const TopoDS_Shape& face, TopoDS_Compound& edges);

/// The cells into which surfaces cut the space between them.
class CutSpace {
 public:
  /// A face between two cells.
  struct Wall {
    TopoDS_Face shape;
    int cell[2] = {-1, -1};  // behind it, against its normal, and before it; -1 for the open space around
  };

  /// Surfaces, or edges along which these are to be cut too.
  void Add(const TopoDS_Shape& shape) { m_maker.AddArgument(shape); }
  /// False when Open CASCADE can't, or not within so many steps.
  bool Cut(int mostSteps);

  const std::vector<Wall>& Walls() const { return m_walls; }
  const std::vector<double>& Volumes() const { return m_volumes; }
  /// What a face of the shapes that were added was cut into.
  TopTools_ListOfShape PiecesOf(const TopoDS_Shape& face);
  /// Which walls these pieces are.
  std::vector<int> WallsOn(const TopoDS_Shape& face);

  struct Spot {
    gp_Pnt point;
    gp_Dir normal;
  };
  std::optional<Spot> SpotInside(const Wall& wall) const;
  /// These cells, without the walls between them.
  TopoDS_Shape SolidsOf(const std::vector<bool>& cells) const;

 private:
  void FindWalls();

  BOPAlgo_MakerVolume m_maker;
  Handle(IntTools_Context) m_context = new IntTools_Context;
  std::vector<Wall> m_walls;
  TopTools_IndexedMapOfShape m_shapes;  // of the walls
  std::vector<double> m_volumes;        // of the cells
};
