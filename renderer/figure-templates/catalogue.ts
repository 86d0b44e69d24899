// Every file of figure templates joins here with one line.
export { basicFigures } from "./templates/basicFigures.ts";
