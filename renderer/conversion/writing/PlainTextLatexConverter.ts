/*
 * Overrides hooks of the base converter so that text styles add nothing, text passes through
 * unescaped and alignment is ignored. Text lines, list items and sections all append to
 * `state.currentStr`, each putting its line break in front of itself and not behind, so the first
 * piece starts without a blank line.
 */
import type { LineModel, ListType } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { LatexConverter, type LatexWriteState } from "./LatexConverter.ts";

/** Mathematics as LaTeX, in text that stays as it is. */
export class PlainTextLatexConverter extends LatexConverter {
  protected override openTextStyles(..._: Parameters<LatexConverter["openTextStyles"]>): string {
    return "";
  }
  protected override closeTextStyles(..._: Parameters<LatexConverter["closeTextStyles"]>): string {
    return "";
  }
  protected override processTextForTextMode(_pieces: readonly string[], text: string): string {
    return text;
  }
  protected override handleLineAlign(..._: Parameters<LatexConverter["handleLineAlign"]>): void {}

  protected override toLatexTextLine(
    _line: LineModel,
    text: string,
    state: LatexWriteState,
    ..._context: unknown[]
  ): void {
    state.currentStr += (state.currentStr && "\n") + text;
  }

  protected override processListItem(
    line: LineModel,
    text: string,
    _listType: ListType,
    state: LatexWriteState,
  ): void {
    state.currentStr += writeIndented(line, text, state);
  }

  protected override processSection(line: LineModel, text: string, state: LatexWriteState): void {
    state.currentStr += writeIndented(line, text, state);
  }
}

export const plainTextLatexConverter = new PlainTextLatexConverter();

/**
 * Only reads the state, to learn whether anything stands before; the caller has to append the
 * result.
 */
export function writeIndented(line: LineModel, text: string, state: LatexWriteState): string {
  // Two blanks for each level: an `indentIndex` of 2 puts four before the text.
  const indent = "  ".repeat(blockStyles.getLineStyle(line, "indentIndex", 0));
  return (state.currentStr && "\n") + indent + text;
}
