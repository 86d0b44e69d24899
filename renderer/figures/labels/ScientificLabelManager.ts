import type {
  DiagramBlock,
  GroupEntity,
  GroupMember,
  LabelEditorModel,
} from "../../diagram/types.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { EditorModel, LineModel, PageSettings, Point } from "../../model/records/types.ts";
import { mergePageSettings } from "../../model/styles/mergePageSettings.ts";
import { getFigureCorner } from "../computeFigureGeometry.ts";
import { figureLabelFontSize, figureLabelText } from "../figureSettings.ts";
import { showFigureGeometry } from "../showFigureGeometry.ts";
import { formatNumber } from "../templates/interpretTemplate.ts";
import type { FigureLabel, FigureShape } from "../types.ts";
import {
  computeFigureLabelLayout,
  figureLayoutKey,
  getFigureLabelLayout,
} from "./figureLabelLayout.ts";
import { buildFigureLabelModel } from "./figureLabelModels.ts";
import type { LabelBox } from "./labelBoxes.ts";
import { figureLabelIdentity, normalizeLabelPlacement } from "./labelPlacement.ts";
import { placeBaseLine, placeTextBox } from "./placeTextBox.ts";

/** A label of a figure as a text box of the diagram. */
export interface ScientificLabel {
  readonly editor: LabelEditorModel;
  readonly shape: FigureShape;
  /** What a click on the label selects: the figure, or the outermost group around it. */
  readonly owner: FigureShape | GroupEntity;
  readonly identity: string;
  /** Where the label belongs on the drawing. */
  readonly attachment: Point;
  readonly autoShift: Point;
  readonly manualShift: Point;
  /** Not to be moved: written inside a body, or computed. */
  readonly fixed: boolean;
  /** How far down it reaches in the diagram. */
  readonly foot: number;
  /** What normal text and mathematics measure inside, in pixels. */
  readonly textSize: number;
  readonly mathSize: number;
}

/** Labels of figures are text boxes whose ids begin so; the diagram measures those. */
export const scientificLabelPrefix = "de-scientific-";

export function getFigureLabelEditorId(label: FigureLabel, { data, id }: FigureShape): string {
  const { generatedId, key } = label;
  const place =
    key === undefined ? `value-${data.figure}-${generatedId}` : figureLabelIdentity(label);
  return `${scientificLabelPrefix}${id}-${place}`;
}

/** What the content of a label was made from. */
interface LabelContent {
  readonly inputs: readonly unknown[];
  readonly model: EditorModel;
}

/** Below the base line of a text, in font sizes. */
const descent = 0.25;
const noLabels: readonly ScientificLabel[] = [];

/**
 * Gives the labels of all figures of a diagram as text boxes, and lays them out once they are
 * measured. The diagram asks at every drawing, so labels that didn't change stay the same objects.
 */
export class ScientificLabelManager {
  /** By the figure's record; stale when the fonts or the stored layout differ. */
  private readonly labels = new WeakMap<
    FigureShape,
    { readonly key: string; readonly labels: readonly ScientificLabel[] }
  >();
  /** By the id of the text box, for those that were there last time. */
  private readonly contents = new Map<string, LabelContent>();
  private shown = noLabels;

  getEditors(diagram: DiagramBlock, pageSettings?: PageSettings): readonly ScientificLabel[] {
    const figures = findFigures(diagram.shapes ?? []);
    if (figures.length === 0 && this.shown === noLabels) return noLabels;
    const settings = mergePageSettings(pageSettings);
    const labels = figures.flatMap(({ owner, shape }) =>
      this.getLabels(shape, settings).map((label) =>
        label.owner === owner ? label : { ...label, owner },
      ),
    );
    const ids = new Set(labels.map(({ editor }) => editor.id));
    for (const id of this.contents.keys()) if (!ids.has(id)) this.contents.delete(id);
    if (!hasSameValues(this.shown, labels)) this.shown = labels.length > 0 ? labels : noLabels;
    return this.shown;
  }

  /** Of a text box that was given last. */
  getOwner = (editorId: string): ScientificLabel["owner"] | undefined =>
    this.shown.find(({ editor }) => editor.id === editorId)?.owner;

  /** Takes the boxes of the text boxes by their ids; true when a figure got a new layout. */
  measure(
    diagram: DiagramBlock,
    pageSettings: PageSettings | undefined,
    boxes: ReadonlyMap<string, LabelBox>,
  ): boolean {
    const all = this.getEditors(diagram, pageSettings);
    let isChanged = false;
    for (const shape of new Set(all.map((label) => label.shape))) {
      const labels = all.filter((label) => label.shape === shape);
      if (!hasLabelLayout(shape) || !labels.every(({ editor }) => boxes.has(editor.id))) continue;
      const inputs = labels.map((label) =>
        getLayoutInput(label, boxes.get(label.editor.id) as LabelBox),
      );
      const isStored = computeFigureLabelLayout(
        figureLayoutKey(shape, pageSettings),
        inputs,
        showFigureGeometry(shape, pageSettings, true),
        shape.data.autoLabelLayout === true,
        getFigureCorner(shape),
      );
      isChanged ||= isStored;
    }
    return isChanged;
  }

  private getLabels(shape: FigureShape, settings: PageSettings): readonly ScientificLabel[] {
    const { fontName, fontSize, mathFontName, mathFontSize, subMathFontName } = settings;
    const version = getFigureLabelLayout(figureLayoutKey(shape, settings))?.version;
    const fonts = [fontName, mathFontName, subMathFontName, fontSize, mathFontSize];
    const key = JSON.stringify([version, ...fonts]);
    const known = this.labels.get(shape);
    if (known?.key === key) return known.labels;
    const labels = showFigureGeometry(shape, settings).labels.map((label) =>
      this.createLabel(label, shape, settings),
    );
    this.labels.set(shape, { key, labels });
    return labels;
  }

  private createLabel(
    label: FigureLabel,
    shape: FigureShape,
    settings: PageSettings,
  ): ScientificLabel {
    const { attachment, autoShift, fontSize, inside, key, layoutShift = autoShift, mode } = label;
    const { data } = shape;
    const identity = figureLabelIdentity(label);
    const id = getFigureLabelEditorId(label, shape);
    const size = (of: "math" | "text") => figureLabelFontSize(data, of, settings);
    const grown = fontSize / size(mode);
    const editor: LabelEditorModel = {
      ...this.getContent(label, id, shape),
      id,
      isTextMode: mode === "text",
      shape: {
        ...placeTextBox(label),
        style: { textColor: shape.style?.strokeColor },
        settings: { fontSize: "\\normalsize" },
      },
    };
    return {
      editor,
      shape,
      owner: shape,
      identity,
      attachment,
      autoShift,
      manualShift: geometry.substractPoint(layoutShift, autoShift),
      fixed: inside || key === undefined,
      foot: placeBaseLine(label).p.y + descent * fontSize,
      textSize: size("text") * grown,
      mathSize: size("math") * grown,
    };
  }

  private getContent(label: FigureLabel, id: string, { data, id: shapeId }: FigureShape) {
    const { key, mathParts, prefix, suffix } = label;
    const { labelModels } = data;
    const source = key === undefined ? undefined : labelModels?.[key];
    const text = key === undefined ? label.text : figureLabelText(data, key);
    const references = (mathParts ?? []).map((part) =>
      part.type === "label" ? labelModels?.[part.key] : undefined,
    );
    const row = mathParts && JSON.stringify(mathParts);
    const inputs = [source, source ? undefined : text, prefix, suffix, row, ...references];
    const known = this.contents.get(id);
    if (known && hasSameValues(known.inputs, inputs)) return known.model;
    const content =
      source ??
      buildFigureLabelModel(label, id, labelModels) ??
      modelFactory.createEditorWith(text);
    const model = wrapContent(content, `n-scientific-${shapeId}-${key}`, prefix, suffix);
    this.contents.set(id, { inputs, model });
    return model;
  }
}

/** Whether the labels of a figure may stand elsewhere than its template puts them. */
export const hasLabelLayout = ({ data }: FigureShape): boolean =>
  data.autoLabelLayout === true || Object.keys(data.labelPlacements ?? {}).length > 0;

const hasSameValues = (a: readonly unknown[], b: readonly unknown[]): boolean =>
  a.length === b.length && a.every((value, index) => value === b[index]);

interface FoundFigure {
  readonly shape: FigureShape;
  readonly owner: FigureShape | GroupEntity;
}

const findFigures = (shapes: readonly GroupMember[], group?: GroupEntity): readonly FoundFigure[] =>
  shapes.flatMap((entity) => {
    if (idGenerator.isDiagramGroupId(entity.id)) {
      const inner = entity as GroupEntity;
      return findFigures(inner.entities, group ?? inner);
    }
    if (!("type" in entity) || entity.type !== "scientific-figure") return [];
    const shape = entity as unknown as FigureShape;
    return shape.data.showLabels === false ? [] : [{ shape, owner: group ?? shape }];
  });

function getLayoutInput(label: ScientificLabel, { height, width, x, y }: LabelBox) {
  const { attachment, autoShift, editor, fixed, identity, manualShift, shape } = label;
  const placement = normalizeLabelPlacement(shape.data.labelPlacements?.[identity]);
  return {
    id: identity,
    bounds: { x: x - autoShift.x, y: y - autoShift.y, width, height },
    attachment,
    manualShift,
    fontSize: editor.isTextMode ? label.textSize : label.mathSize,
    fixed,
    manual: placement !== undefined,
    leader: placement?.leader,
  };
}

/**
 * With the prefix at the start of the first line and the number at the end of the last one. The
 * lines are tight, since a label is placed by its base line.
 */
function wrapContent(
  content: EditorModel,
  id: string,
  prefix: string | undefined,
  suffix: number | undefined,
): EditorModel {
  const lines = content.lines.map((line) => ({
    ...line,
    style: { ...line.style, lineHeightEm: 1.2 },
  })) as [LineModel, ...LineModel[]];
  if (prefix) {
    const [first] = lines;
    lines[0] = { ...first, blocks: [{ id: `${id}-prefix`, text: prefix }, ...first.blocks] };
  }
  if (suffix !== undefined) {
    const text = formatNumber(suffix);
    const last = lines[lines.length - 1] as LineModel;
    lines[lines.length - 1] = {
      ...last,
      blocks: [...last.blocks, { id: `${id}-${text}`, text }],
    };
  }
  return { ...content, lines };
}
