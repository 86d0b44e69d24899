import type { FigureLabel, LabelPlacement, LeaderMode } from "../types.ts";

const leaderModes: readonly unknown[] = [
  "auto",
  "none",
  "straight",
  "elbow",
] satisfies readonly LeaderMode[];

/** What a label's placement is stored under. Repeated labels are told apart by their number. */
export function figureLabelIdentity({
  generatedId,
  instance,
  key,
  suffix,
}: Pick<FigureLabel, "generatedId" | "instance" | "key" | "suffix">): string {
  if (key === undefined) return `value-${generatedId}`;
  if (instance !== undefined) return `${key}-instance-${instance}`;
  return suffix ? `${key}-${suffix}` : key;
}

/** Reads a stored placement. */
export function normalizeLabelPlacement(stored: unknown): LabelPlacement | undefined {
  if (typeof stored !== "object" || stored === null) return undefined;
  const { leader, x, y } = stored as { readonly [field: string]: unknown };
  if (!isFiniteNumber(x) || !isFiniteNumber(y)) return undefined;
  const mode = leaderModes.includes(leader) ? (leader as LeaderMode) : "auto";
  return { x: clampLabelShift(x), y: clampLabelShift(y), leader: mode };
}

/** A label that got further away would be lost. */
export const clampLabelShift = (pixels: number): number => Math.min(2000, Math.max(-2000, pixels));

const isFiniteNumber = (value: unknown): value is number =>
  typeof value === "number" && Number.isFinite(value);
