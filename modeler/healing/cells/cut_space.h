#pragma once

#include <BOPAlgo_MakerVolume.hxx>
#include <IntTools_Context.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS_Face.hxx>
#include <functional>
#include <optional>
#include <unordered_set>
#include <vector>

#include "modeler/healing/cells/shared_axes.h"
#include "modeler/healing/requests/face_groups.h"

/// The cells into which surfaces cut the space between them. They are made in a frame that turns with the part, so that
/// it gets the same ones wherever it lies; spots and solids are told as they lie in the part.
class CutSpace {
 public:
  /// A face between two cells.
  struct Wall {
    TopoDS_Face shape;
    int cell[2] = {-1, -1};  // behind it, against its normal, and before it; -1 for the open space around
  };

  explicit CutSpace(const gp_Trsf& toFrame) : m_toFrame(toFrame) {}

  /// Faces that cut the space, without the loops named. Of those that grow only the edges: their surfaces take their
  /// place, and Open CASCADE doesn't reliably see that both coincide. False when they can't be drawn.
  bool AddFaces(const FaceGroup& faces, const std::function<bool(const MDLFace*)>& grows,
                const std::unordered_set<const MDLLoop*>& without = {});
  /// The face's surface over a region of the frame. False when it can't be made.
  bool AddSurface(MDLFace* face, const FRBox& region);
  /// Anything else that lies in the frame.
  void Add(const TopoDS_Shape& shape) { m_maker.AddArgument(shape); }
  /// False when Open CASCADE can't, or not within so many steps.
  bool Cut(int mostSteps);
  int StepsTaken() const { return m_steps; }

  const std::vector<Wall>& Walls() const { return m_walls; }
  const std::vector<double>& Volumes() const { return m_volumes; }

  /// What was added of a face: itself, or its surface.
  struct Surface {
    TopoDS_Shape shape;
    MDLFace* face;
  };
  const std::vector<Surface>& Surfaces() const { return m_surfaces; }
  TopTools_ListOfShape PiecesOf(const Surface& surface);
  /// Which walls these pieces are.
  std::vector<int> WallsOn(const Surface& surface);

  struct Spot {
    FRPosition point;
    FRUnitVector normal;
  };
  std::optional<Spot> SpotInside(const Wall& wall) const;
  static double AreaOf(const Wall& wall);
  /// These cells, without the walls between them. Null when there are none.
  MOD_BODY SolidsOf(const std::vector<bool>& cells) const;

 private:
  void FindWalls();

  const gp_Trsf m_toFrame;
  SharedAxes m_axes;
  BOPAlgo_MakerVolume m_maker;
  Handle(IntTools_Context) m_context = new IntTools_Context;
  std::vector<Surface> m_surfaces;
  std::vector<Wall> m_walls;
  TopTools_IndexedMapOfShape m_shapes;  // of the walls
  std::vector<double> m_volumes;        // of the cells
  int m_steps = 0;
};
