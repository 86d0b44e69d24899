import { readNumber } from "../../model/environment/numericText.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import { plainLabels } from "../../model/records/plainLabels.ts";
import type { EditorModel } from "../../model/records/types.ts";
import { resolveFigureParameters } from "../figureSettings.ts";
import { getDrawingTemplate } from "../templates/drawingTemplates.ts";
import type {
  FigureShape,
  LabelPlacement,
  ScientificFigureData,
  TemplateParameter,
} from "../types.ts";

// What the dialog does with the figure it works on. The document's figure stays as it is meanwhile.

const newFigure: ScientificFigureData = {
  figure: "right-triangle",
  autoLabelLayout: true,
  p1: { x: 0, y: 0 },
  p2: { x: 320, y: 220 },
};

export function startFigureData(shape: FigureShape | undefined): ScientificFigureData {
  const data = shape?.data ?? newFigure;
  return { ...data, parameters: resolveFigureParameters(data) };
}

/**
 * Parameters and labels are those of the template, so they begin anew. The figure is as large as it was
 * drawn, unless there is less room: its labels would keep their size and hide a smaller one.
 */
export function changeTemplate(
  data: ScientificFigureData,
  figure: string,
  room: number,
): ScientificFigureData {
  const { labelModels, labelPlacements, labels, parameters, ...kept } = data;
  const { height, width } = getDrawingTemplate(figure).viewport;
  const scale = Math.max(0.1, Math.min(1, room / width));
  const p2 = { x: data.p1.x + width * scale, y: data.p1.y + height * scale };
  return { ...kept, p2, figure, parameters: resolveFigureParameters({ figure }) };
}

export const setParameter = (
  data: ScientificFigureData,
  key: string,
  value: number,
): ScientificFigureData => ({
  ...data,
  parameters: { ...resolveFigureParameters(data), [key]: value },
});

export function setLabel(
  data: ScientificFigureData,
  key: string,
  model: EditorModel,
): ScientificFigureData {
  const { [key]: _, ...otherModels } = data.labelModels ?? {};
  const { labels } = getDrawingTemplate(data.figure);
  const isText = labels.find((label) => label.key === key)?.mode === "text";
  const isPlain = plainLabels.isPlain(model, isText);
  const labelModels = isPlain ? otherModels : { ...otherModels, [key]: model };
  const text = blockContents.readLetters(model);
  return { ...data, labels: { ...data.labels, [key]: text }, labelModels };
}

/** Without a placement the label goes back to where the figure puts it. */
export function setPlacement(
  data: ScientificFigureData,
  identity: string,
  placement: LabelPlacement | undefined,
): ScientificFigureData {
  const { [identity]: _, ...others } = data.labelPlacements ?? {};
  const labelPlacements = placement ? { ...others, [identity]: placement } : others;
  return { ...data, labelPlacements };
}

/** What is wrong with the text of a parameter's field; nothing when it is a value to draw with. */
export function getParameterError(
  { max, min, step }: TemplateParameter,
  text: string,
): string | undefined {
  const value = readNumber(text);
  const isValid = value >= min && value <= max && (step !== 1 || Number.isInteger(value));
  const kind = step === 1 ? "a whole number" : "a number";
  return isValid ? undefined : `Enter ${kind} from ${min} to ${max}.`;
}
