// Every file of figure templates joins here with one line.
export { basicFigures } from "./templates/basicFigures.ts";
export { bondingFigures } from "./templates/bondingFigures.ts";
export { circuitFigures } from "./templates/circuitFigures.ts";
export { electricField } from "./templates/electricField.ts";
export { functionFigures } from "./templates/functionFigures.ts";
export { lensAndMirrorFigures } from "./templates/lensAndMirrorFigures.ts";
export { phylogeneticTree } from "./templates/phylogeneticTree.ts";
export { vectorAndForceFigures } from "./templates/vectorAndForceFigures.ts";
