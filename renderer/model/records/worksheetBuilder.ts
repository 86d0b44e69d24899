/*
 * Rewrites an editor model into a worksheet by replacing exercise blocks with ordinary lines.
 * projectEditor, projectLine and projectExercise call one another, so exercises inside tables or
 * inside other exercises are replaced too. The numbers and labels are fetched once at the start
 * and shared by all three. The source document is not changed; altered lines and blocks are
 * copies.
 */
import { annotationStyles } from "../styles/annotationStyles.ts";
import { blockStyles } from "../styles/blockStyles.ts";
import { fontSizeResolver } from "../styles/fontSizeResolver.ts";
import { blockContents, type HeldEditor } from "./blockContents.ts";
import { blockKinds } from "./blockKinds.ts";
import { type ExerciseBlock, exerciseModel } from "./exerciseModel.ts";
import { idGenerator } from "./idGenerator.ts";
import { modelFactory } from "./modelFactory.ts";
import type { Block, BlockStyle, EditorModel, LineModel } from "./types.ts";
import { worksheetLabelsModule } from "./worksheetLabelsModule.ts";

/** "student" gets questions and room to write, "hints" also the hints, "teacher" the solutions. */
export type WorksheetAudience = "student" | "hints" | "teacher";

/** With a no-break space, or the line would be as low as an empty one. */
const writingSpace = "\u00a0";

/**
 * The document as a worksheet: each exercise becomes plain lines, everything else stays. With an id
 * it holds that exercise alone, under the number it has in the document.
 */
export function buildWorksheet(
  document: EditorModel,
  audience: WorksheetAudience,
  exerciseId?: string,
): EditorModel {
  // Counted on the whole document, before keepOnly drops anything, so that the second exercise is
  // still "Exercise 2" when it stands alone.
  const numbers = exerciseModel.getExerciseNumbers(document);
  const settings = document.pageSettings;
  const labels = worksheetLabelsModule.getWorksheetLabels(settings);

  // Also passed to blockContents.map for the editors inside a block. When no line is left, the
  // line of an empty editor stands in, so the result has at least one.
  const projectEditor = <E extends HeldEditor>(editor: E): E => {
    const lines = editor.lines.flatMap(projectLine);
    return { ...editor, lines: lines.length > 0 ? lines : modelFactory.createEmptyEditor().lines };
  };

  // Cuts a line at its exercises: "before", exercise, "behind" becomes a line "before", the lines
  // of the exercise and a line "behind".
  const projectLine = (line: LineModel): readonly LineModel[] => {
    // Exercises are composites, so a line without any composite can be returned as the same
    // object.
    if (!line.blocks.some((block) => block.type === "composite")) return [line];
    const lines: LineModel[] = [];
    let pending: Block[] = [];
    let isIdTaken = false;
    // Closes the piece collected so far. Nothing pending means no line, so an exercise alone in
    // its line leaves no blank ones around it. The first piece keeps the line's id and later ones
    // get new ids, since ids must stay unique in the worksheet.
    const flush = () => {
      if (pending.length === 0) return;
      lines.push({ ...line, id: isIdTaken ? idGenerator.nextId() : line.id, blocks: pending });
      isIdTaken = true;
      pending = [];
    };
    for (const block of line.blocks) {
      if (blockKinds.isExercise(block)) {
        // Text before the exercise has to be written out first, or it would land behind it.
        flush();
        lines.push(...projectExercise(block as ExerciseBlock));
      } else pending.push(blockContents.map(block, projectEditor));
    }
    flush();
    return lines;
  };

  // The order is heading, question, hint, solution, answer lines and an empty line that closes the
  // exercise.
  const projectExercise = (exercise: ExerciseBlock): readonly LineModel[] => {
    // NaN stands for missing marks and fails the check for finite numbers below.
    const { answerLines, elements, id, marks = Number.NaN, style } = exercise;
    const { hint, question, solution } = elements;
    const heading = worksheetLabelsModule.formatExerciseHeading(settings, numbers[id]);
    // Zero counts as a mark and is shown; negative or infinite values are left out of the heading.
    const hasMarks = Number.isFinite(marks) && marks >= 0;
    const marksText = hasMarks ? ` (${worksheetLabelsModule.formatMarks(settings, marks)})` : "";
    // An absent or blank part yields no lines at all, not even its label. The question is passed
    // without a label.
    const part = (editor: EditorModel | undefined, label?: string): readonly LineModel[] =>
      editor && hasContent(editor)
        ? [...(label === undefined ? [] : [createHeading(label)]), ...projectEditor(editor).lines]
        : [];
    const words = [
      createHeading(`${heading}${marksText}`),
      ...part(question),
      ...(audience === "student" ? [] : part(hint, labels.hintHeading)),
      ...(audience === "teacher" ? part(solution, labels.solutionHeading) : []),
    ];
    const answers = audience === "teacher" ? 0 : exerciseModel.clampAnswerLines(answerLines);
    // Only the words take over the exercise's style; the answer lines and the closing line stay as
    // they were created.
    return [
      ...(style ? words.map((line) => inheritStyle(line, style)) : words),
      ...Array.from({ length: answers }, createAnswerLine),
      modelFactory.createPureTextLine(""),
    ];
  };

  const chosen = exerciseId === undefined ? document : keepOnly(document, exerciseId);
  // projectEditor copies the fields of its editor, so the cache would come along although it
  // belongs to the lines of the source.
  const { delayRenderCache: _sizes, ...worksheet } = projectEditor(chosen);
  return worksheet;
}

/**
 * Looks at blocks directly in the document's lines, and drops text beside the chosen one. An
 * unknown id leaves no lines, which projectEditor then fills with an empty one.
 */
function keepOnly(document: EditorModel, exerciseId: string): EditorModel {
  const lines = document.lines.flatMap((line) => {
    const blocks = line.blocks.filter(({ id }) => id === exerciseId);
    return blocks.length > 0 ? [{ ...line, blocks }] : [];
  });
  return { ...document, lines };
}

/** The exercise, which has styled its text, is gone. */
function inheritStyle(line: LineModel, around: BlockStyle): LineModel {
  // The text's own settings win over those of the exercise. The size is set after the merge
  // because a size inside another is combined with it, not simply replaced.
  const inherit = (style: BlockStyle | undefined) => ({
    ...blockStyles.mergeStyle(style, annotationStyles.stripAnnotationStyles(around)),
    fontSize: fontSizeResolver.getNestedSize(style?.fontSize, around.fontSize),
  });
  const blocks = line.blocks.map((block) => ({ ...block, style: inherit(block.style) }));
  // A list item also styles its bullet, which has to inherit in the same way as the text beside
  // it.
  if (!blockStyles.isItem(line)) return { ...line, blocks };
  const listBulletStyle = inherit(line.style?.listBulletStyle);
  return { ...line, blocks, style: { ...line.style, listBulletStyle } };
}

/**
 * A block with a type counts even without text, as a picture or formula would; plain text counts
 * only if it is more than white space.
 */
const hasContent = ({ lines }: EditorModel): boolean =>
  lines.some(({ blocks }) => blocks.some(({ text, type }) => type !== undefined || text.trim()));

/** Stays on the page of what follows it. */
function createHeading(label: string): LineModel {
  const text = modelFactory.createTextBlock(label, { style: { isBold: true } });
  return { ...modelFactory.createLineFromBlocks([text]), customCn: "worksheet-keep-next" };
}

function createAnswerLine(): LineModel {
  // Built anew at each call, so the answer lines of an exercise do not share a block.
  const block = {
    ...modelFactory.createComposite("\\underline-section"),
    elements: { ulvalue: modelFactory.createEditorWith(writingSpace) },
    lineStyle: { line: "solid", color: "#b8b8b8" },
  };
  return modelFactory.createLineFromBlock(block);
}
