import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { Block, CursorRoute, EditResult } from "../../model/records/types.ts";
import { stepOutMover } from "../arrows/stepOutMover.ts";
import { findElement } from "./elementSwitchController.ts";

/** A typed brace that isn't closed yet, and the part of a formula that it stands in. */
interface OpenBrace {
  readonly part: string;
  /** It is a sign of the formula, not the beginning of an argument. */
  readonly isSign: boolean;
}

/**
 * Lets \frac{a}{b} be typed as in LaTeX: braces right behind a command only hold its arguments, so
 * they aren't kept, and the closing one leads on.
 */
export class ArgumentTyping {
  /** Where an argument may begin. It counts by identity: every other move makes a new one. */
  private start: CursorRoute | undefined;
  private open: readonly OpenBrace[] = [];

  /** @param caret where a chosen command has taken it */
  begin(caret: CursorRoute, before: CursorRoute | undefined): void {
    const part = describePart(caret);
    const isEntered = before !== undefined && part !== describePart(before);
    // Limits have rules of their own.
    this.start = isEntered && !/:(?:from|to)\/$/.test(part) ? caret : undefined;
  }

  /** The new place of the caret when the input is a brace around an argument. */
  takeBrace(input: string | Block, cm: ContainerModel): EditResult | undefined {
    const { cursorSelected: caret } = cm;
    const { start } = this;
    this.start = undefined;
    if (!caret || cm.isInSelection()) return undefined;
    const part = describePart(caret);
    this.open = this.open.filter((brace) => part.startsWith(brace.part));
    const sign = typeof input === "string" ? input : input.text;
    if (sign === "{") {
      const isSign = start !== caret;
      if (!isSign || this.open.length > 0) this.open = [...this.open, { part, isSign }];
      return isSign ? undefined : { editorModel: cm.model, editorSelected: caret };
    }
    const last = this.open.at(-1);
    if (sign !== "}" || last?.part !== part) return undefined;
    this.open = this.open.slice(0, -1);
    if (last.isSign) return undefined;
    const next = findElement(caret, cm.findNextElementNameOfComposite());
    this.start = next;
    return { editorModel: cm.model, editorSelected: next ?? stepOutMover.changeSelected(caret) };
  }
}

/** The way to the part that the caret is in. What lies in it begins with the same. */
const describePart = ({ charIndex, key, lineIndex, selected }: CursorRoute): string =>
  selected ? `${lineIndex}:${charIndex}:${key}/${describePart(selected)}` : "";
