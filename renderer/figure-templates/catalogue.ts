// Every file of figure templates joins here with one line.
export { basicFigures } from "./templates/basicFigures.ts";
export { beamLoads } from "./templates/beamLoads.ts";
export { bondingFigures } from "./templates/bondingFigures.ts";
export { chemistryFigures } from "./templates/chemistryFigures.ts";
export { circuitFigures } from "./templates/circuitFigures.ts";
export { coordinates3d } from "./templates/coordinates3d.ts";
export { digitalConstellations } from "./templates/digitalConstellations.ts";
export { electricField } from "./templates/electricField.ts";
export { enzymeReaction } from "./templates/enzymeReaction.ts";
export { functionFigures } from "./templates/functionFigures.ts";
export { lensAndMirrorFigures } from "./templates/lensAndMirrorFigures.ts";
export { phylogeneticTree } from "./templates/phylogeneticTree.ts";
export { quantumStates } from "./templates/quantumStates.ts";
export { vectorAndForceFigures } from "./templates/vectorAndForceFigures.ts";
export { vectorCalculus } from "./templates/vectorCalculus.ts";
export { vennDiagram } from "./templates/vennDiagram.ts";
