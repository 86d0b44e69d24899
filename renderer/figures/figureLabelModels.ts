/*
 * Builds the editor model of a label that is a row of mathematics, and reads a model back as plain
 * text. Each part becomes blocks of one line; labels with a stored model are copied from it at
 * every depth under new ids, so the stored one isn't changed. Ids follow from the base, the part
 * and the position, without a counter, so part ids must differ within a label.
 */
import type { Block, CompositeBlock, EditorModel, LineModel, TextBlock } from "../model/types.ts";
import type { FigureLabel, FigureMathPart, ScientificFigureData } from "./types.ts";

type LabelModels = NonNullable<ScientificFigureData["labelModels"]>;

/**
 * A row of mathematics with its numbers, fractions and labels, as one line. All ids come from `base`
 * and the parts, so that the same row gives the same model. Nothing for a label without parts.
 */
export function buildFigureLabelModel(
  { mathParts }: Pick<FigureLabel, "mathParts">,
  base: string,
  labelModels: LabelModels = {},
): EditorModel | undefined {
  // The label manager relies on undefined to fall back to a model of the plain text.
  if (!mathParts) return undefined;
  const blocks = mathParts.flatMap((part) =>
    getPartBlocks(part, `n-${base}-part-${part.id}`, labelModels),
  );
  return { id: `n-${base}-content`, lines: [{ id: `n-${base}-line`, blocks }] };
}

/** The lines of a label joined by blanks. */
export const editorModelPlainText = ({ lines }: Pick<EditorModel, "lines">): string =>
  (lines ?? []).map((line) => (line?.blocks ?? []).map(({ text }) => text).join("")).join(" ");

/** Units, which stand behind a number and a blank, are upright. */
function getPartBlocks(
  part: FigureMathPart,
  id: string,
  labelModels: LabelModels,
): readonly Block[] {
  switch (part.type) {
    case "fraction": {
      const value = createLineEditor(`${id}-numerator`, part.numerator);
      const sub1 = createLineEditor(`${id}-denominator`, part.denominator);
      return [createComposite(id, "\\frac", { value, sub1 })];
    }
    case "label": {
      // The stored model wins over the part's own text, which serves when there is none.
      const source = labelModels[part.key] ?? createLineEditor(`${id}-source`, part.text);
      if (part.mode === "text") {
        const textValue = copyEditor(source, `${id}-text`);
        return [createComposite(id, "\\text", { textValue })];
      }
      const { lines } = copyEditor(source, id);
      // The row is a single line: the blocks of a one-line label go straight into it, while
      // several lines must first become one block that stacks them.
      return lines.length === 1 ? (lines[0] as LineModel).blocks : [gatherLines(lines, id)];
    }
    default: {
      // Splits at the first blank followed by a letter: "5 m/s" gives "5" and " m/s", " cm" a unit
      // alone, "100" a number alone. Text with a letter before any such blank doesn't match and
      // stays whole, because `number` then defaults to it.
      const [, number = part.text, unit] = /^(\P{L}*?)( \p{L}.*)?$/u.exec(part.text) ?? [];
      return [
        ...(number ? [createTextBlock(id, number)] : []),
        ...(unit ? [{ id: `${id}-unit`, text: unit, style: { mathType: "\\mathrm" } }] : []),
      ];
    }
  }
}

/**
 * Cells are keyed by row and column, so two lines become "0_0" and "1_0" with `row` 2 and `column`
 * 1.
 */
const gatherLines = (lines: readonly LineModel[], id: string): Block => ({
  ...createComposite(
    `${id}-gathered`,
    "\\gathered",
    Object.fromEntries(
      lines.map((line, row) => [`${row}_0`, { id: `${id}-row-${row}`, lines: [line] }]),
    ),
  ),
  row: lines.length,
  column: 1,
});

const createComposite = (
  id: string,
  text: string,
  elements: CompositeBlock["elements"],
): CompositeBlock => ({ id, type: "composite", text, elements });

const createTextBlock = (id: string, text: string): TextBlock => ({ id, text });

const createLineEditor = (id: string, text: string): EditorModel => ({
  id,
  lines: [{ id: `${id}-line`, blocks: [createTextBlock(`${id}-text`, text)] }],
});

/**
 * New ids all the way down keep the copies apart when two parts show the same stored label.
 */
function copyEditor(editor: EditorModel, id: string): EditorModel {
  const lines = editor.lines.map((line, index) => {
    const lineId = `${id}-line-${index}`;
    const blocks = line.blocks.map((block, place) => copyBlock(block, `${lineId}-block-${place}`));
    return { ...line, id: lineId, blocks };
  });
  return { ...editor, id, lines };
}

function copyBlock(block: Block, id: string): Block {
  if (block.type !== "composite") return { ...block, id };
  // An absent element is passed on as it is; the others go through copyEditor again, which reaches
  // blocks nested within blocks.
  const elements = Object.entries(block.elements).map(([key, element]) => [
    key,
    element && copyEditor(element, `${id}-${key}`),
  ]);
  return { ...block, id, elements: Object.fromEntries(elements) };
}
