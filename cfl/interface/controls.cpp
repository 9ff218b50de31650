/*
 * Holds the module-wide tolerances and output streams, and maps the chaining type onto three
 * flags.
 */
#include "fr/cfl/controls.h"

double CflGlobals::CflZeroTol = 0.0001;
double CflGlobals::CflTangentTol = 0.1;
std::ofstream* CflGlobals::CflDebugFile = nullptr;
std::ofstream* CflGlobals::CflLogFile = nullptr;
int CflGlobals::s_recognizeFilletAtNonManifoldEdge = 0;

// Vertex blend wins when both flags are set.
CflChainingType CflChainControls::GetChainType() const {
  if (m_ChainVertexBlend) return CflChainingType::VertexBlend;
  return m_ChainCross ? CflChainingType::Cross : CflChainingType::None;
}

// Values outside None to VertexBlend change nothing. Cross sets one flag, VertexBlend all three.
void CflChainControls::SetChainType(CflChainingType type) {
  if (type < CflChainingType::None || type > CflChainingType::VertexBlend) return;
  m_ChainCross = type != CflChainingType::None;
  m_ChainVertexBlend = m_ChainMitter = type == CflChainingType::VertexBlend;
}
