import { matchesShowWhen } from "../diagram-shapes/matchesShowWhen.ts";
import type { FontSizeValue, PageSettings } from "../model/records/types.ts";
import { fontSizeCommands, fontSizeResolver } from "../model/styles/fontSizeResolver.ts";
import { mergePageSettings } from "../model/styles/mergePageSettings.ts";
import { getDrawingTemplate } from "./templates/drawingTemplates.ts";
import type {
  DrawingTemplate,
  FigureGeometry,
  LabelMode,
  ScientificFigureData,
  TemplateLabel,
} from "./types.ts";

// What the stored data of a figure mean. They may be incomplete, out of range or made for another
// template; the template's own values stand in for what can't be used.

/** A value for every parameter of the figure's template. */
export function resolveFigureParameters(
  data: Pick<ScientificFigureData, "figure" | "parameters">,
): { readonly [key: string]: number } {
  const resolved: Record<string, number> = {};
  for (const parameter of getDrawingTemplate(data.figure).parameters) {
    const { choices, key, max, min, step, value } = parameter;
    const stored: unknown = data.parameters?.[key];
    const given = typeof stored === "number" && Number.isFinite(stored) ? stored : value;
    const clamped = Math.min(max, Math.max(min, given));
    const isOffered = !choices || choices.some((choice) => choice.value === clamped);
    const chosen = isOffered ? clamped : value;
    resolved[key] = step === 1 ? Math.round(chosen) : chosen;
  }
  return resolved;
}

const maxTextLength = 48;

type LabelTextData = Pick<ScientificFigureData, "figure" | "labelModels" | "labels" | "showLabels">;

export function figureLabelText(
  { figure, labelModels, labels, showLabels }: LabelTextData,
  key: string,
): string {
  if (showLabels === false) return "";
  const stored: unknown = labels && Object.hasOwn(labels, key) ? labels[key] : undefined;
  if (typeof stored === "string") {
    // What was edited as rich text is shown as a whole, and needs the room.
    return labelModels?.[key] ? stored : stored.slice(0, maxTextLength);
  }
  return getDrawingTemplate(figure).labels.find((label) => label.key === key)?.value ?? "";
}

type SizedData = Pick<ScientificFigureData, "mathFontSize" | "textFontSize" | "fontSize">;

export function figureLabelSizeSetting(data: SizedData, mode: LabelMode): FontSizeValue {
  const own = mode === "text" ? data.textFontSize : data.mathFontSize;
  if (isFontSizeValue(own)) return own;
  const { fontSize } = data;
  return typeof fontSize === "number" && Number.isFinite(fontSize)
    ? { fType: "absolute", value: Math.min(72, Math.max(4, fontSize)) }
    : "\\normalsize";
}

function isFontSizeValue(size: unknown): size is FontSizeValue {
  if (typeof size === "string") return fontSizeCommands.has(size);
  if (typeof size !== "object" || size === null) return false;
  const { fType, value } = size as { readonly fType?: unknown; readonly value?: unknown };
  const isKnownType = fType === undefined || fType === "absolute";
  return isKnownType && typeof value === "number" && value > 0 && value <= 500;
}

/** In pixels, before the diagram is zoomed. */
export function figureLabelFontSize(
  data: SizedData,
  mode: LabelMode = "math",
  pageSettings?: PageSettings,
): number {
  const { fontSize, mathFontSize } = mergePageSettings(pageSettings);
  const size = fontSizeResolver.getAbsoluteFontSize(
    figureLabelSizeSetting(data, mode),
    mode === "text" ? fontSize : mathFontSize,
  );
  return Math.min(500, Math.max(1, size));
}

/** The labels that a user can edit while the figure has these parameters. */
export function activeTemplateLabels(
  template: DrawingTemplate,
  parameters: { readonly [key: string]: number },
  { activeLabelKeys = [], labels }: Pick<FigureGeometry, "activeLabelKeys" | "labels">,
): readonly TemplateLabel[] {
  const used = new Set<string | undefined>(activeLabelKeys);
  for (const { key, mathParts = [] } of labels) {
    used.add(key);
    for (const part of mathParts) if (part.type === "label") used.add(part.key);
  }
  return template.labels.filter(
    (label) => used.has(label.key) && matchesShowWhen(label, parameters),
  );
}
