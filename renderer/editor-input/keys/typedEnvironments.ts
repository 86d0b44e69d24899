import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { endsProof } from "../../model/edit/writtenEnd.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute, EditResult, LineAlign, LineModel } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { depthOf, pathOf, placeOf, stepOut, toEdit } from "./caretSteps.ts";
import { environmentSteps } from "./environmentSteps.ts";
import { proofEnds } from "./proofEnds.ts";

/** Has become a block, or lines of one. */
interface Environment {
  /** The way to that block. */
  readonly block: string;
  /** Of the caret that it began with. */
  readonly depth: number;
}

/** Knows which environments typing has begun and not ended, and where their lines begin. */
export class TypedEnvironments {
  /** The innermost last. */
  private begun: readonly Environment[] = [];
  /** The caret on a line, or in a cell, that LaTeX has led to. A blank means nothing there, nor does
   * the end of the line behind "\\". */
  private start: { readonly caret: CursorRoute; readonly takesEnter: boolean } | undefined;

  /** The signs at the ends of proofs that have begun so, each with the line that stood below. That is
   * another one once the proof has ended, or people have written on behind it. */
  private readonly proofs = new Map<string, LineModel | undefined>();
  /** The lines that "\item" has begun. */
  private readonly items = new Set<string>();
  /** Those that environments have begun with, of a list until its end, and all lines of a quotation or an
   * alignment. */
  private readonly starts = new Set<string>();

  /** That of the text around the environment in which "\centering" was typed. */
  private alignment: { readonly around: LineAlign | undefined } | undefined;

  begin(caret: CursorRoute, around: ContainerModel): void {
    this.begun = [...this.begun, { block: findBlock(caret, around), depth: depthOf(caret) }];
  }

  /** The caret is in the lines that an environment became. */
  beginLines(cm: ContainerModel): void {
    const line = cm.getSelectedLine();
    const sign = line && endsProof(line) ? line.blocks.at(-1) : undefined;
    if (sign) this.proofs.set(sign.id, findLine(cm, 1));
    if (line) this.starts.add(line.id);
  }

  /** From where "\centering" was typed to where the caret went on. */
  keepAlignment(from: ContainerModel, to: ContainerModel): void {
    const [around, inside] = [from, to].map((cm) => cm.getSelectedLine()?.style?.align);
    if (inside !== around) this.alignment ??= { around };
  }

  /** @param hasOwnMark the item has no other one */
  beginItem(cm: ContainerModel, hasOwnMark: boolean): EditResult | undefined {
    const place = this.returnToList(cm);
    const before = place.getSelectedLine();
    const edit = environmentSteps.beginItem(place, hasOwnMark);
    const line = edit && placeOf(cm, edit).getSelectedLine();
    if (line) this.items.add(line.id);
    if (line && before && !blockStyles.isItem(before)) this.starts.add(line.id);
    return edit;
  }

  endList(cm: ContainerModel): EditResult | undefined {
    const place = this.returnToList(cm);
    const first = environmentSteps.findList(place, this.starts);
    if (first) this.starts.delete(first.id);
    return environmentSteps.endLines(place, first);
  }

  /** For a block that fills its line, and for a list. Where "\item" begins the items, an empty one that
   * Enter has made goes on with the one above. */
  findPlaceOfBlock(cm: ContainerModel): ContainerModel {
    const edit = cm.isInSelection()
      ? undefined
      : (environmentSteps.leaveHeading(cm) ?? this.goOnWithItem(cm));
    return edit ? placeOf(cm, edit) : cm;
  }

  /** The list is open until "\end", also for who has left it by Enter. */
  private returnToList(cm: ContainerModel): ContainerModel {
    const first = cm.isInSelection() ? undefined : environmentSteps.findList(cm, this.starts);
    const edit = first && environmentSteps.returnToList(cm, first);
    return edit ? placeOf(cm, edit) : cm;
  }

  private goOnWithItem(cm: ContainerModel): EditResult | undefined {
    const isStart = this.starts.has(cm.getSelectedLine()?.id ?? "");
    return isStart ? undefined : environmentSteps.goOnWithItem(cm, this.items);
  }

  /** Enter in the empty last line of a proof or a theorem. Before "\end" that only parts paragraphs, and
   * boxes and exercises have empty lines to write on. */
  endByEnter(cm: ContainerModel): EditResult | undefined {
    const { cursorSelected: caret } = cm;
    if (cm.getSelectedLine()?.blocks.length)
      return this.isInProof(cm) ? undefined : proofEnds.endEmpty(cm);
    const isTheorem = blockKinds.isTheorem(cm.getStyleCascadeContext().at(-1));
    const rest = caret && isTheorem ? environmentSteps.removeEmptyEnd(cm) : undefined;
    if (!caret || !rest) return undefined;
    const isBegun = this.isIn(caret) && this.begun.at(-1)?.depth === depthOf(caret);
    return isBegun ? undefined : environmentSteps.writeBelow(placeOf(cm, stepOut(rest)));
  }

  /** Whether the proof at the caret waits for its "\end". */
  isInProof(cm: ContainerModel): boolean {
    const sign = cm.getSelectedLine()?.blocks.at(-1);
    return !!sign && this.proofs.has(sign.id) && this.proofs.get(sign.id) === findLine(cm, 1);
  }

  /** Drops those that the caret has left. */
  isIn(caret: CursorRoute): boolean {
    const last = this.begun.findLastIndex((environment) => isAround(environment, caret));
    this.begun = this.begun.slice(0, last + 1);
    return last >= 0;
  }

  /** Whether the caret's grid has rows, and typing has begun it. */
  isInGrid = (cm: ContainerModel): boolean =>
    cm.isAtTabularCell() &&
    this.begun.some((each) => cm.cursorSelected && isAround(each, cm.cursorSelected));

  startLine(caret: CursorRoute, takesEnter = false): void {
    this.start = { caret, takesEnter };
  }

  /** Where an environment is open lines may be indented. In code blanks count. */
  startLineWithin(cm: ContainerModel, takesEnter = false): void {
    const { cursorSelected: caret } = cm;
    const [line, above] = [cm.getSelectedLine(), findLine(cm, -1)];
    const goesOn = line?.style && !blockStyles.isItem(line) && this.starts.has(above?.id ?? "");
    if (goesOn) this.starts.add(line.id);
    if (caret && this.isOpen(cm)) this.startLine(caret, takesEnter);
  }

  private isOpen(cm: ContainerModel): boolean {
    const { cursorSelected: caret } = cm;
    const line = cm.getSelectedLine();
    if (!caret || !line || cm.insideCodeSection()) return false;
    const isInProof = this.proofs.has(line.blocks.at(-1)?.id ?? "");
    const isInItem = this.items.has(line.id) || this.goOnWithItem(cm) !== undefined;
    return isInProof || this.starts.has(line.id) || isInItem || this.isIn(caret);
  }

  startsAt = (caret: CursorRoute): boolean => this.start?.caret === caret;

  /** Whether Tab only indents the line. Between cells and parts it leads on. */
  isIndenting(cm: ContainerModel): boolean {
    const { cursorSelected: caret } = cm;
    const isDisplay = blockKinds.isSingleBlock(cm.getStyleCascadeContext().at(-1));
    const isLine = (cm.isTextModeSelected() || isDisplay) && !cm.isAtTabularCell();
    return caret !== undefined && isLine && this.startsAt(caret) && this.isOpen(cm);
  }

  /** Once. */
  takesEnter(caret: CursorRoute): boolean {
    const { start } = this;
    if (!start?.takesEnter || start.caret !== caret) return false;
    this.startLine(caret);
    return true;
  }

  /** Leads to where the innermost one began, behind it. One that typing didn't begin is a grid, or the
   * innermost block of text. */
  end(cm: ContainerModel, takesEnter: boolean): EditResult | undefined {
    const { cursorSelected: caret } = cm;
    if (!caret) return undefined;
    const last = this.isIn(caret) ? this.begun.at(-1) : undefined;
    const inner = findDepth(cm);
    const isInner = inner !== undefined && inner >= (last?.depth ?? 0);
    const depth = isInner ? inner : (last?.block.split("/").length ?? depthOf(caret));
    if (!isInner) this.begun = this.begun.slice(0, -1);
    let edit = environmentSteps.removeEmptyEnd(cm) ?? toEdit(cm);
    while (depthOf(edit.editorSelected) > depth) edit = stepOut(edit);
    edit = environmentSteps.writeBelow(placeOf(cm, edit)) ?? edit;
    if (!last && !isInner) edit = this.endLines(placeOf(cm, edit));
    if (takesEnter) this.startLine(edit.editorSelected, true);
    return edit;
  }

  /** One that became no block, such as a float, ends with its line, and so does its alignment. */
  private endLines(cm: ContainerModel): EditResult {
    const isBehindText = (cm.leafCursorSelected?.charIndex ?? 0) > 0;
    const below = isBehindText ? insertRemoveOps.insertNewLine(cm, true) : undefined;
    const edit = below ?? toEdit(cm);
    const { alignment } = this;
    this.alignment = undefined;
    return (alignment && environmentSteps.alignLine(alignment.around, placeOf(cm, edit))) ?? edit;
  }
}

/** Below the caret's line, or above it. */
function findLine(
  { cursorSelected: caret, model }: ContainerModel,
  offset: 1 | -1,
): LineModel | undefined {
  if (!caret) return undefined;
  const { lineIndex } = modelQueries.findLeafSelected(caret);
  const beside = modelQueries.changeLeafSelected(caret, { lineIndex: lineIndex + offset });
  return modelQueries.getSelectedLineFromRoot(model, beside);
}

const isAround = ({ block }: Environment, caret: CursorRoute): boolean =>
  pathOf(caret).startsWith(block);

/** The path to what stands around the caret, but not around the place. */
function findBlock(caret: CursorRoute, place: ContainerModel): string {
  const parts = pathOf(caret).split("/").slice(0, depthOf(place.cursorSelected));
  return parts.join("/").replace(/[^:]*$/, "");
}

/** Around the innermost grid, display or theorem. */
function findDepth(cm: ContainerModel): number | undefined {
  const around = cm.getStyleCascadeContext();
  const index = around.findLastIndex(
    (block) =>
      blockKinds.isTabularCompositeBlock(block) ||
      blockKinds.isMathContainer(block) ||
      blockKinds.isTheorem(block),
  );
  return index < 0 ? undefined : index + 1;
}
