// Every file of figure templates joins here with one line.
export { basicFigures } from "./templates/basicFigures.ts";
export { bondingFigures } from "./templates/bondingFigures.ts";
export { lensAndMirrorFigures } from "./templates/lensAndMirrorFigures.ts";
export { vectorAndForceFigures } from "./templates/vectorAndForceFigures.ts";
