export * from "./bezierGeometry.ts";
export * from "./boxGeometry.ts";
export * from "./controlPoints.ts";
export * from "./genericLines.ts";
export * from "./lineJoints.ts";
export * from "./pathIntersections.ts";
export * from "./pointGeometry.ts";
