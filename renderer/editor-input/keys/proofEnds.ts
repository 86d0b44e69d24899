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
  end: (cm: ContainerModel): EditResult | undefined => editorVisitor.handleEditor(cm, endHere),
  /** The same in an edit that has begun. */
  endHere,

  /** Enter in such a line, as behind a list. */
  endEmpty: (cm: ContainerModel): EditResult | undefined =>
    editorVisitor.handleEditor(cm, (context) =>
      findLineForSign(context) ? endHere(context) : undefined,
    ),

  /**
   * The place for new lines: at the end of a proof, whatever begins a part of the document comes below
   * its sign. A new heading does so from the whole line, or it would take in the rest of that.
   *
   * @param isOpen the proof waits for its "\end", so that a theorem belongs to it
   */
  findPlace(cm: ContainerModel, begun: readonly LineModel[], isOpen = false): ContainerModel {
    const line = cm.getSelectedLine();
    const isInProof = line && endsProof(line) && cm.isTextModeSelected() && !cm.isInSelection();
    if (!isInProof) return cm;
    const isProof = begun.some(endsProof) && begun.some(hasProofName);
    const beginsPart = (each: LineModel) =>
      isHeading(each) || (!isOpen && each.blocks.some(blockKinds.beginsPart));
    const isAtEnd = cm.leafCursorSelected?.charIndex === writtenEnd(line);
    const endsIt = isAtEnd ? isProof || begun.some(beginsPart) : isNewHeading(begun);
    const edit = endsIt ? proofEnds.end(cm) : undefined;
    return edit ? placeOf(cm, edit) : cm;
  },
};

/** "Proof." in italics, or what else a proof is called. Without it, pasted lines are the rest of one. */
const hasProofName = ({ blocks: [name] }: LineModel): boolean =>
  blockKinds.isTextBlockModel(name) && !!name.style?.isItalic && /\.\s*$/.test(name.text);

const isHeading = ({ style }: LineModel): boolean => style?.listType === "section";
const isNewHeading = ([line, ...others]: readonly LineModel[]): boolean =>
  !!line &&
  others.length === 0 &&
  isHeading(line) &&
  line.blocks.every(blockKinds.isCursorPlacement);

function endHere(context: VisitContext): EditResult | undefined {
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
