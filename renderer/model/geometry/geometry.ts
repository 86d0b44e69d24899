/**
 * Points, boxes and curves of diagrams under one name. Coordinates are unzoomed CSS pixels with y
 * growing downwards; angles are degrees from the right, clockwise on the screen.
 */
export * as geometry from "./allGeometry.ts";
