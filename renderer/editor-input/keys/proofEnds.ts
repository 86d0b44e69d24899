import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { canJoin } from "../../model/edit/blockJoining.ts";
import { editorVisitor } from "../../model/edit/editorVisitor.ts";
import { endsProof, writtenEnd } from "../../model/edit/writtenEnd.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { EditResult, LineModel, VisitContext } from "../../model/records/types.ts";
import { placeOf } from "./caretSteps.ts";

/** While people write a proof, the sign at its end goes along behind the caret. */
export const proofEnds = {
  /** Behind the sign, which moves up from a line that has nothing else. */
  end: (cm: ContainerModel): EditResult | undefined => editorVisitor.handleEditor(cm, end),

  /** Enter in such a line, as behind a list. */
  endEmpty: (cm: ContainerModel): EditResult | undefined =>
    editorVisitor.handleEditor(cm, (context) =>
      findLineForSign(context) ? end(context) : undefined,
    ),

  /**
   * The place for new lines. Whatever begins a part of the document ends the proof above it, and a
   * heading does so wherever the caret is in its line.
   *
   * @param isOpen the proof waits for its "\end", so that a theorem belongs to it
   */
  findPlace(cm: ContainerModel, begun: readonly LineModel[], isOpen = false): ContainerModel {
    const line = cm.getSelectedLine();
    const isInProof = line && endsProof(line) && cm.isTextModeSelected() && !cm.isInSelection();
    const isProof = begun.some(endsProof) && begun.some(hasProofName);
    const endsIt = (each: LineModel) =>
      isHeading(each) || (!isOpen && each.blocks.some(blockKinds.beginsPart));
    if (!isInProof || !(isProof || begun.some(endsIt))) return cm;
    const isAtEnd = cm.leafCursorSelected?.charIndex === writtenEnd(line);
    const edit = isAtEnd || isHeading(begun[0]) ? proofEnds.end(cm) : undefined;
    return edit ? placeOf(cm, edit) : cm;
  },

  /** For a line that becomes a heading: its words are no part of the proof. */
  leaveAbove(context: VisitContext): EditResult | undefined {
    const { editorModel, editorSelected } = context;
    const { lineIndex } = editorSelected;
    const [above, line] = [editorModel.lines[lineIndex - 1], editorModel.lines[lineIndex]];
    if (!line || !endsProof(line)) return undefined;
    if (line.blocks.length === 1) return end(context);
    const sign = line.blocks.slice(-1);
    // Otherwise the proof begins here.
    if (!above?.blocks.length || !canJoin(above.blocks, sign)) return undefined;
    const lines = [
      { ...above, blocks: [...above.blocks, ...sign] },
      { ...line, blocks: line.blocks.slice(0, -1) },
    ];
    return {
      editorModel: {
        ...editorModel,
        lines: editorModel.lines.toSpliced(lineIndex - 1, 2, ...lines),
      },
      editorSelected: {
        ...editorSelected,
        charIndex: Math.min(editorSelected.charIndex, writtenEnd(line)),
      },
    };
  },
};

/** "Proof." in italics, or what else a proof is called. Without it, pasted lines are the rest of one. */
const hasProofName = ({ blocks: [name] }: LineModel): boolean =>
  blockKinds.isTextBlockModel(name) && !!name.style?.isItalic && /\.\s*$/.test(name.text);

const isHeading = (line: LineModel | undefined): boolean => line?.style?.listType === "section";

function end(context: VisitContext): EditResult | undefined {
  const { editorModel, editorSelected } = context;
  const { lineIndex } = editorSelected;
  const line = editorModel.lines[lineIndex];
  if (!line || !endsProof(line)) return undefined;
  const above = findLineForSign(context);
  const last = above ? { ...above, blocks: [...above.blocks, ...line.blocks] } : line;
  const start = above ? lineIndex - 1 : lineIndex;
  const rest = [last, modelFactory.createEmptyLine()];
  return {
    editorModel: {
      ...editorModel,
      lines: editorModel.lines.toSpliced(start, lineIndex - start + 1, ...rest),
    },
    editorSelected: { lineIndex: start + 1, charIndex: 0 },
  };
}

/** The one above the sign that ends a proof, when that stands alone. */
function findLineForSign({ editorModel, editorSelected }: VisitContext): LineModel | undefined {
  const { lineIndex } = editorSelected;
  const [above, line] = [editorModel.lines[lineIndex - 1], editorModel.lines[lineIndex]];
  const isAlone = line?.blocks.length === 1 && endsProof(line);
  return above && isAlone && canJoin(above.blocks, line.blocks) ? above : undefined;
}
