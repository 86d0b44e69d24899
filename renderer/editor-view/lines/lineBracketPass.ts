import type { BracketSettings } from "../../model/records/types.ts";
import { editAreaDom } from "../editAreaDom.ts";
import type { DocZoomContainer, RedrawSteps, ViewElement } from "../types.ts";
import { zoomRectGeometry } from "../zoomRectGeometry.ts";
import { scriptPositioner } from "./scriptPositioner.ts";

/** Pixels above and below the baseline. */
export interface VerticalInfo {
  readonly heightTop: number;
  readonly heightBottom: number;
}

/** A view answers a size request with a promise when it has to redraw itself. A delimiter that is
 * stretched for the first time wants to be asked twice: it can measure itself only then. */
interface DelimiterView {
  getVerticalInfo?(baselineY: number): VerticalInfo | null | undefined;
  setHeightInfo(
    top: number,
    bottom: number,
    fontSize: number,
    symmetric: boolean,
  ): Promise<void> | undefined;
  clearCustomHeight?(): Promise<void> | undefined;
}

interface OpenDelimiter {
  readonly index: number;
  /** Pairs closed directly inside this one, when enclosing pairs grow by their nesting. */
  level: number;
}

/**
 * Fits what a rendered math line can only know from its elements: the height of stretchy
 * delimiters, and the place of the scripts beside each block. Blocks are taken from left to right;
 * a pair is sized at its closing delimiter, so that inner pairs come before outer ones. The pass
 * stops wherever the page has to be drawn before it can measure on.
 */
export const lineBracketPass = {
  run: (line: HTMLElement, settings: BracketSettings, zc: DocZoomContainer): RedrawSteps =>
    new LinePass(line, settings, zc).run(),
};

class LinePass {
  private readonly blocks: readonly HTMLElement[];
  private readonly baseline: HTMLElement | undefined;
  private readonly settings: BracketSettings;
  private readonly zc: DocZoomContainer;
  private readonly open: OpenDelimiter[] = [];
  /** Middle delimiters that no pair has sized yet. */
  private readonly unsizedMiddles: number[] = [];
  private readonly middles: number[] = [];

  constructor(line: HTMLElement, settings: BracketSettings, zc: DocZoomContainer) {
    this.blocks = editAreaDom.findBlocks(line);
    this.baseline = editAreaDom.findBaseLineBlock(line);
    this.settings = settings;
    this.zc = zc;
  }

  *run(): RedrawSteps {
    if (!this.baseline) return;
    for (const [index, block] of this.blocks.entries()) {
      if (editAreaDom.isMiddleVert(block)) {
        this.unsizedMiddles.push(index);
        this.middles.push(index);
      } else if (editAreaDom.isPowerIndexSymbol(block)) {
        yield* this.placeScriptNow(index, index - 1, true);
      } else if (editAreaDom.isPreScriptSymbol(block)) {
        yield* this.placeScriptNow(index, index + 1, false);
      } else if (!this.settings.disabledBracketsExtending && editAreaDom.isOpenCloseSymbol(block)) {
        if (editAreaDom.isOpenSymbol(block)) this.open.push({ index, level: 0 });
        else yield* this.closePair(index);
      }
    }
    for (const { index } of this.open) {
      yield* this.clear([index]);
      yield* this.placeScriptsAround(index);
    }
    yield* this.clear(this.unsizedMiddles);
    for (const index of this.middles) yield* this.placeScriptsAround(index);
  }

  // Pairs

  private *closePair(closing: number): RedrawSteps {
    const opening = this.open.pop();
    const outer = this.open.at(-1);
    if (this.settings.extendOnLevels && outer) outer.level += 1;
    if (opening) yield* this.sizePair(opening, closing);
    else yield* this.clear([closing]);
    if (opening) yield* this.placeScriptsAround(opening.index);
    yield* this.placeScriptsAround(closing);
  }

  private *sizePair(opening: OpenDelimiter, closing: number): RedrawSteps {
    const isTrivial =
      opening.level === 0 &&
      this.between(opening.index, closing).every((index) => this.neverStretches(index));
    const extent = isTrivial ? undefined : this.measureBetween(opening.index, closing);
    const members = [opening.index, closing, ...this.takeMiddles(opening.index, closing)];
    if (!extent) {
      yield* this.clear(members);
      return;
    }
    const baseline = this.baseline as HTMLElement;
    const fontSize = editAreaDom.getComputedFontSize(baseline);
    const isSymmetric = [opening.index, closing].some(
      (index) =>
        editAreaDom.findOpenCloseSymbolInfo(this.blocks[index] as HTMLElement)?.bracketType ===
        "brace",
    );
    const top = extent.heightTop + fontSize / 10;
    const bottom = extent.heightBottom + fontSize / 10;
    yield* this.resize(members, (view) => view.setHeightInfo?.(top, bottom, fontSize, isSymmetric));
  }

  private clear(delimiters: readonly number[]): RedrawSteps {
    return this.resize(delimiters, (view) => view.clearCustomHeight?.());
  }

  private *resize(
    delimiters: readonly number[],
    ask: (view: Partial<DelimiterView>) => Promise<void> | undefined,
  ): RedrawSteps {
    const views = delimiters.flatMap((index) => this.view(index) ?? []);
    for (let time = 0; time < 2; time++) {
      const redrawn = views.flatMap((view) => ask(view) ?? []);
      if (redrawn.length === 0) return;
      yield Promise.all(redrawn);
    }
  }

  private between(from: number, to: number): number[] {
    return Array.from({ length: to - from - 1 }, (_, offset) => from + 1 + offset);
  }

  /** Plain characters, delimiters, tags and the like leave a pair at its natural size. */
  private neverStretches(index: number): boolean {
    const block = this.blocks[index] as HTMLElement;
    return (
      this.isScriptOfDelimiter(index) ||
      editAreaDom.isAnchorTag(block) ||
      editAreaDom.isAnchorTagRef(block) ||
      editAreaDom.isIndexSymbol(block) ||
      editAreaDom.isChar(block) ||
      editAreaDom.isOpenCloseSymbol(block) ||
      editAreaDom.isMiddleVert(block) ||
      editAreaDom.isIgnoreExpandBracketSymbol(block) ||
      editAreaDom.isConstantTextSymbol(block)
    );
  }

  private isScriptOfDelimiter(index: number): boolean {
    const block = this.blocks[index] as HTMLElement;
    const isDelimiter = (
      other: HTMLElement | undefined,
      isRightKind: (element: Element) => boolean,
    ) => other !== undefined && (isRightKind(other) || editAreaDom.isMiddleVert(other));
    return (
      (editAreaDom.isPowerIndexSymbol(block) &&
        isDelimiter(this.blocks[index - 1], editAreaDom.isOpenSymbol)) ||
      (editAreaDom.isPreScriptSymbol(block) &&
        isDelimiter(this.blocks[index + 1], editAreaDom.isCloseSymbol))
    );
  }

  private measureBetween(from: number, to: number): VerticalInfo | undefined {
    const baselineY = zoomRectGeometry.getBCRect(this.baseline as HTMLElement, this.zc).bottom;
    let heightTop = 0;
    let heightBottom = 0;
    for (const index of this.between(from, to)) {
      const extent = this.measureBlock(index, baselineY);
      heightTop = Math.max(heightTop, extent?.heightTop ?? 0);
      heightBottom = Math.max(heightBottom, extent?.heightBottom ?? 0);
    }
    return heightTop || heightBottom ? { heightTop, heightBottom } : undefined;
  }

  private measureBlock(index: number, baselineY: number): VerticalInfo | null | undefined {
    const block = this.blocks[index] as HTMLElement;
    // A middle bar is as high as the pair was before, which must not keep the pair from shrinking.
    if (this.isScriptOfDelimiter(index) || editAreaDom.isMiddleVert(block)) return undefined;
    const view = this.view(index);
    if (view?.getVerticalInfo) return view.getVerticalInfo(baselineY);
    const rect = zoomRectGeometry.getBCRect(block, this.zc);
    const isScript = editAreaDom.isPowerIndexSymbol(block);
    const unused = isScript ? editAreaDom.getComputedFontSize(block) / 7 : 0;
    return { heightTop: baselineY - rect.top - unused, heightBottom: rect.bottom - baselineY };
  }

  /** The middles of the pair being closed are the last ones still waiting. */
  private takeMiddles(from: number, to: number): number[] {
    const taken: number[] = [];
    for (let last = this.unsizedMiddles.at(-1); last !== undefined && last > from && last < to; ) {
      taken.push(last);
      this.unsizedMiddles.pop();
      last = this.unsizedMiddles.at(-1);
    }
    return taken;
  }

  // Scripts

  /** A script beside a delimiter waits until the delimiter has its size. */
  private *placeScriptNow(script: number, neighbour: number, isAfter: boolean): RedrawSteps {
    const attached = this.blocks[neighbour];
    const { disabledBracketsExtending: disabled } = this.settings;
    if (attached && editAreaDom.isMiddleVert(attached)) return;
    if (attached && editAreaDom.isOpenCloseSymbol(attached) && !disabled) return;
    yield this.placeScript(script, attached, isAfter);
  }

  private *placeScriptsAround(index: number): RedrawSteps {
    const attached = this.blocks[index] as HTMLElement;
    const after = this.blocks[index + 1];
    const before = this.blocks[index - 1];
    if (after && editAreaDom.isPowerIndexSymbol(after))
      yield this.placeScript(index + 1, attached, true);
    if (before && editAreaDom.isPreScriptSymbol(before))
      yield this.placeScript(index - 1, attached, false);
  }

  private placeScript(script: number, attached: HTMLElement | undefined, isAfter: boolean) {
    return scriptPositioner.update(this.blocks[script] as HTMLElement, attached, {
      baseline: this.baseline as HTMLElement,
      isExtendingDisabled: Boolean(this.settings.disabledBracketsExtending),
      isAfter,
      zc: this.zc,
    });
  }

  private view(index: number): Partial<DelimiterView> | undefined {
    return (this.blocks[index] as ViewElement<Partial<DelimiterView>>).componentInstance;
  }
}
