/*
 * Builds the list of ready-made gradients from plain colour lists, so that no stop position is
 * written by hand. Entries without a type come first, then the radial ones.
 */
import type { FillGradient } from "../../diagram/types.ts";

/**
 * Spreads the colours evenly from 0 to 1: three colours get 0, 0.5 and 1. At least two are needed,
 * as a single one would divide 0 by 0 and get NaN.
 */
const between = (...colors: readonly string[]): FillGradient["stops"] =>
  colors.map((color, index) => ({ pos: index / (colors.length - 1), color }));

/** Light from the upper left, as on a ball. */
const ball = (...colors: readonly string[]): FillGradient => ({
  type: "radial",
  stops: between(...colors),
  focal: { x: -15, y: -15 },
  scale: 1.2,
});

export const gradientPresets: readonly FillGradient[] = [
  { stops: between("#ffffff", "#000000") },
  { stops: between("#f5f7fa", "#b8c6db") },
  { stops: between("#d4e4f7", "#4a90e2") },
  { stops: between("#c9f0e4", "#2a9d8f") },
  { stops: between("#e4f3c3", "#7ab648") },
  { stops: between("#fff3b0", "#f5a623") },
  { stops: between("#ffd9c7", "#d0021b") },
  { stops: between("#ead6f5", "#9013fe") },
  { stops: between("#0f2b46", "#2c68ad", "#9fd3e6") },
  { stops: between("#fdd835", "#f4511e", "#6a1b4d") },
  { stops: between("#8a8f96", "#f4f5f6", "#8a8f96") },
  { stops: between("#d0021b", "#f5a623", "#f8e71c", "#7ed321", "#4a90e2", "#9013fe") },
  ball("#ffffff", "#8a8f96"),
  ball("#dcebfb", "#2c68ad"),
  ball("#d6f5dd", "#217a3c"),
  ball("#fff3c4", "#e08a00"),
  ball("#ffe0d9", "#b93226"),
  { type: "radial", stops: between("rgba(74,144,226,0.9)", "rgba(74,144,226,0)") },
];
