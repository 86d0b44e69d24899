/*
 * Makes a new item of a given kind for a 3D plot, filled with an example formula and, where the
 * kind has them, ranges and style. `create` looks the kind up in a table of functions, and the
 * mapped type of that table makes the compiler ask for an entry for each kind.
 */
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Plot3dExpression, Plot3dExpressionKind, Plot3dRange } from "./types.ts";

/** Makes the items that a 3D plot can get. */
export const plot3dItemPresets = {
  create: (kind: Plot3dExpressionKind): Plot3dExpression => presets[kind](),
};

/**
 * Called without `modelFactory` as its `this`, so it must not depend on one.
 */
const formula = modelFactory.createOneTextEditor;
/**
 * The steps given below stay within the limits that the rows set for each kind, for example 15 of
 * at most 50 for an implicit surface.
 */
const range = (from: number, to: number, step: number): Plot3dRange => ({ from, to, step });
/**
 * Just under one full turn in radians, so that u from 0 to here takes the sine and cosine of u
 * around once.
 */
const turn = 6.283;

// Each call makes new editors, whose ids name the items.
const presets: { readonly [Kind in Plot3dExpressionKind]: () => Plot3dExpression } = {
  // The explicit frame colour matters: without it the style inputs would fall back to the colours
  // of the scale.
  surface: () => ({
    type: "surface",
    subType: "solid",
    model: formula("x+y+(cos x)+(sin y)"),
    xRange: range(-10, 10, 30),
    yRange: range(-10, 10, 30),
    solidTypeProps: { frameColor: [74, 74, 74, 1] },
  }),
  implicit: () => ({
    type: "implicit",
    model: formula("cos(x)+cos(y)+cos(z)"),
    xRange: range(-10, 10, 15),
    yRange: range(-10, 10, 15),
    zRange: range(-10, 10, 15),
    solidTypeProps: { frameColor: "gray" },
  }),
  parametric: () => ({
    type: "parametric",
    model: formula("(4 - v*sin(u))*cos(2u)"),
    ymodel: formula("(4 - v*sin(u))*sin(2u)"),
    zmodel: formula("v*cos(u)"),
    uRange: range(0, turn, 45),
    vRange: range(0, turn, 45),
    solidTypeProps: { frameColor: "gray" },
  }),
  "parametric-curve": () => ({
    type: "parametric-curve",
    model: formula("3*cos(u)"),
    ymodel: formula("3*sin(u)"),
    zmodel: formula("u/3.14"),
    uRange: range(0, turn, 50),
  }),
  "point-list": () => ({
    type: "point-list",
    model: formula("3,3,3 4,4,4"),
    markerSymbol: "circle",
  }),
  vector: () => ({
    type: "vector",
    model: formula("(1,1,1) (3,3,3)"),
    color: [245, 166, 35],
    size: 0.1,
  }),
  "vector-field": () => ({
    type: "vector-field",
    model: formula("x-xy"),
    jmodel: formula("x-y"),
    kmodel: formula("0"),
    xRange: range(-2, 2, 9),
    yRange: range(-1, 1, 9),
    zRange: range(-1, 1, 4),
    sizeRatio: 1,
  }),
};
