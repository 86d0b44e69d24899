// The shape of the rendered editor, known in this one place: which element is an area, a line or a
// block, how to get from one to the next, and what a block says of itself. Root lines and code may stand
// in `line-group` wrappers, also in groups of groups, which no answer here shows.
import type { SyntheticEvent } from "react";
import { blockKinds } from "../model/records/blockKinds.ts";
import { blockUtils } from "../model/records/blockUtils.ts";
import type { Block, TextDirection } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { cacheGetElementRectWithin, getElementRect } from "../ui/dom/elementGeometry.ts";
import { pointerEvents } from "../ui/dom/pointerEvents.ts";
import type { ViewElement, ZoomRect } from "./types.ts";

/** What the view of a composite or single block may answer about itself. */
export interface BlockView {
  readonly willComponentUnmount?: boolean;
  getModel?(): Block;
  /** Of a composite's view: the area that draws an element. */
  getEditorDomByKey?(key: string): HTMLElement | undefined;
  /** Of an area's view: which element of its composite it draws. */
  getKeyName?(): string | undefined;
  /** The view shows something else in place of its elements for now. */
  isTemporaryContentHidden?(): boolean;
  /** The rectangles of a block that wraps, one for each visual line it touches. */
  getWraplineRects?(): ZoomRect[];
  /** Where the caret stands beside a block in a line without text. */
  getDefaultBaseLine?(): { top: number; positionType: string };
  /** The arrow keys neither enter nor leave the block. */
  shouldNotMoveOutsideEditor?(): boolean;
  /** The block is drawn over its left neighbour, so that the caret has no room between them. */
  isLeftOverlapped?(): boolean;
}

const areaNames = ["editarea", "editarea-block", "editarea-line"];
const blockNames = ["block", "compositeblock", "opensymbolblock", "closesymbolblock"];
const besideBlocks = ["baselineblock", "prefix", "ref-tag", "first-line-prefix"];

export const editAreaDom = {
  // Rectangles

  getElementRect,
  cacheGetElementRectWithin,

  // Kinds of element

  isMathTypeElement: named("math-type"),
  isEditArea: named(...areaNames),
  isEditAreaBlock: named("editarea-block"),
  isEditAreaLine: named("editarea-line"),
  isEditLine: named("line"),
  isLazyLine: named("lazy-line"),
  isPrefix: named("prefix"),
  isBlock: named(...blockNames),
  isComposite: named("compositeblock"),
  /** A run of text; an inline area is one to the line around it. */
  isChar: named("block", "editarea-block"),
  /** A block that takes one caret position whatever it holds. */
  isNonChar: named("compositeblock", "opensymbolblock", "closesymbolblock"),

  isTextEditLine(line: Element): boolean {
    return line.classList.contains("text-mode");
  },
  isSectionLine(line: Element): boolean {
    return editAreaDom.isEditLine(line) && line.classList.contains("section");
  },
  isEmptyLine(line: Element): boolean {
    return editAreaDom.isEditAreaBlock(line)
      ? editAreaDom.isInnerTextEmpty(line)
      : editAreaDom.getEmptyBlock(line) !== undefined;
  },
  isInnerTextEmpty(areaBlock: Element): boolean {
    return !areaBlock.textContent;
  },
  isLineOfSubSuperScript(line: Element): boolean {
    return editAreaDom.isSubSuperScript(editAreaDom.closestSymbolContainerOrRoot(line));
  },

  /** Whether a press is on what is selected, which a menu there is for. */
  isOnHighlight(event: Event | SyntheticEvent): boolean {
    const { left: x, top: y } = pointerEvents.getLeftTopFromEvent(event);
    const boxes = (event.target as Element).closest("math-type")?.querySelectorAll("selection");
    return [...(boxes ?? [])].some((box) => {
      const { bottom, left, right, top } = box.getBoundingClientRect();
      return left <= x && x <= right && top <= y && y <= bottom;
    });
  },

  // Walking up. An element that is itself what is asked for is the answer.

  closestEditor(element: Element): HTMLElement | undefined {
    return closest(element, areaNames);
  },
  /** A theorem's name and number stand before its text: a press on them, and a drag, is one there. So
   * is a drag from code to its frame. */
  findPressedText(element: HTMLElement, otherEnd: Element | null = null): HTMLElement {
    const label = element.closest("theorem-name, theorem-counting");
    const isOwnFrame = element.matches(".code-section") && element.contains(otherEnd);
    const around = isOwnFrame ? element : label?.parentElement;
    return around?.querySelector<HTMLElement>(":scope > editarea") ?? element;
  },
  closetEditLine(element: Element): HTMLElement | undefined {
    return closest(element, ["line", "lazy-line", "editarea-block", "editarea-line"]);
  },
  /** The composite around an area or a line, or the editor's root. */
  closestSymbolContainerOrRoot(element: Element): HTMLElement | undefined {
    const parent = element.parentElement;
    return parent ? closest(parent, ["compositeblock", "math-type"]) : undefined;
  },
  /** How many lines there are around a line or block. */
  getLineDepth(element: Element): number {
    const outer = element.parentElement && editAreaDom.closetEditLine(element.parentElement);
    return outer ? editAreaDom.getLineDepth(outer) + 1 : 0;
  },
  /** From a line inside a text-mode script, the line that the script's text flows in. */
  findOuterLineNotInline(line: HTMLElement): HTMLElement {
    const container = editAreaDom.closestSymbolContainerOrRoot(line);
    const isInline =
      editAreaDom.isSubSuperScript(container) ||
      (editAreaDom.isComposite(container) && container?.classList.contains("inline"));
    const outer = isInline && container && editAreaDom.closetEditLine(container);
    return outer ? editAreaDom.findOuterLineNotInline(outer) : line;
  },

  // Areas and their lines

  /** The areas of a composite's own elements, not those of composites inside them. */
  findEditors(composite: Element): HTMLElement[] {
    return Array.from(composite.children).flatMap((child) => {
      if (editAreaDom.isEditArea(child)) return [child as HTMLElement];
      return editAreaDom.isComposite(child) ? [] : editAreaDom.findEditors(child);
    });
  },

  findEditLines(area: HTMLElement, withPlaceholders = false): HTMLElement[] {
    if (isSingleLineArea(area)) return [area];
    return lineHolders(area).flatMap((holder) =>
      Array.from(holder.children as HTMLCollectionOf<HTMLElement>).filter(
        (child) =>
          editAreaDom.isEditLine(child) || (withPlaceholders && editAreaDom.isLazyLine(child)),
      ),
    );
  },

  findEditLineIndex(area: HTMLElement, line: Element): number {
    if (isSingleLineArea(area)) return area === line ? 0 : -1;
    const holder = line.parentElement;
    const index = holder ? linesIn(holder).indexOf(line) : -1;
    let before = 0;
    let group = holder;
    while (group && isLineGroup(group)) {
      let other = group.previousElementSibling;
      for (; other; other = other.previousElementSibling) before += countLines(other);
      group = group.parentElement;
    }
    return index >= 0 && group === findContainer(area) ? before + index : -1;
  },

  findLineByIndex(area: HTMLElement, index: number): HTMLElement | undefined {
    if (isSingleLineArea(area)) return index === 0 ? area : undefined;
    let rest = index;
    let holder: Element | null = findContainer(area);
    while (holder && isLineGroup(holder.firstElementChild)) {
      holder = holder.firstElementChild;
      for (let count = 0; isLineGroup(holder); holder = (holder as Element).nextElementSibling) {
        count = countLines(holder as Element);
        if (rest < count) break;
        rest -= count;
      }
    }
    return holder ? (linesIn(holder)[rest] as HTMLElement | undefined) : undefined;
  },

  getFirstEditLine(area: HTMLElement): HTMLElement | undefined {
    return editAreaDom.findLineByIndex(area, 0);
  },
  getLastEditLine(area: HTMLElement): HTMLElement | undefined {
    if (isSingleLineArea(area)) return area;
    const holder = lineHolders(area).at(-1);
    return holder && (linesIn(holder).at(-1) as HTMLElement | undefined);
  },
  findPrevLine(line: Element): HTMLElement | undefined {
    return neighbourLine(line, "previousElementSibling", "lastElementChild");
  },
  getNextLine(line: Element): HTMLElement | undefined {
    return neighbourLine(line, "nextElementSibling", "firstElementChild");
  },

  // Parts of a line

  getBlocksContainerElement(line: Element): HTMLElement | undefined {
    const [first, second, third] = line.children;
    if (first?.localName === "blocks") return first as HTMLElement;
    const container = first?.localName === "prefix" ? second : third;
    const isContainer =
      container?.localName === "blocks" &&
      (first?.localName === "prefix" || first?.localName === "first-line-prefix");
    return isContainer ? (container as HTMLElement) : undefined;
  },
  findBlocks(line: HTMLElement): HTMLElement[] {
    if (editAreaDom.isEmptyLine(line)) return [];
    if (editAreaDom.isEditAreaBlock(line)) return [line];
    const container = editAreaDom.getBlocksContainerElement(line) ?? line;
    return Array.from(container.children as HTMLCollectionOf<HTMLElement>).filter(
      (child) => !besideBlocks.includes(child.localName),
    );
  },
  findBaseLineBlock(line: Element): HTMLElement | undefined {
    return findPart(line, "baselineblock");
  },
  getEmptyBlock(line: Element): HTMLElement | undefined {
    return findPart(line, "emptyblock");
  },
  findFirstMathLineBlock(line: HTMLElement): HTMLElement | undefined {
    return editAreaDom.findBlocks(line)[0];
  },
  findLastMathLineBlock(line: HTMLElement): HTMLElement | undefined {
    return editAreaDom.findBlocks(line).at(-1);
  },

  // What a block is and how it behaves

  viewOf,
  getCompositeLatexName(element: Element | null | undefined): string {
    return viewOf(element)?.getModel?.().text ?? "";
  },

  hasChildEditorAndAllowMoveInside(block: Element): boolean {
    return (
      editAreaDom.isComposite(block) &&
      !block.classList.contains("no-editor") &&
      !editAreaDom.shouldNotMoveOutsideEditor(block) &&
      editAreaDom.findEditors(block).length > 0
    );
  },
  shouldNotMoveOutsideEditor(block: Element): boolean {
    return viewOf(block)?.shouldNotMoveOutsideEditor?.() ?? false;
  },
  /** It stands below or above its block, which may keep the caret in its other areas. */
  isCaption: (area: Element | undefined): boolean =>
    area !== undefined && viewOf(area)?.getKeyName?.() === "caption",
  isLeftOverlapped(block: Element): boolean {
    return viewOf(block)?.isLeftOverlapped?.() ?? false;
  },

  isFrac: command("\\frac", "\\dfrac", "\\cfrac", "\\tfrac"),
  isSubSuperScript: command("\\sub-script", "\\super-script"),
  isTable: command("\\table"),
  isAlignBlock: command("\\align"),
  isBibCiteBlock: command("\\cite"),
  isSectionRef: command("\\section-ref"),
  isMathContainer: command("\\math-container"),
  isDiagram: command("\\diagram"),
  isAnchorTag: command("\\anchor-tag"),
  isAnchorTagRef: command("\\anchor-tag-ref"),
  isMiddleVert: command("\\middle|"),
  isPowerIndexSymbol: model(blockUtils.isPowerIndex),
  /** A script that has only a subscript, also before its letter. */
  isIndexSymbol: model(
    (block) =>
      blockUtils.isIndex(block) || (blockKinds.isPrescript(block) && !block.elements.powerValue),
  ),
  isPreScriptSymbol: command("\\prescript"),

  isInlineMathContainer: model(blockKinds.isInlineMath),
  isInlineFormula: model(blockKinds.isInlineMathArea),
  isDisplayMathContainer: model(
    (block) => blockKinds.isMathContainer(block) && !blockKinds.isInlineMath(block),
  ),
  isInlineDiagram: model((block) => blockKinds.isDiagramBlock(block) && !!block.isInline),
  /** A function's name, such as "sin". */
  isConstantTextSymbol(element: Element | null | undefined): boolean {
    const name = editAreaDom.getCompositeLatexName(element);
    return !!symbolRegistry.getCustomSymbolComponent(name)?.isConstantText;
  },
  isTabularComposite(element: Element | null | undefined): boolean {
    return !!element?.classList.contains("role-tabular");
  },
  isIgnoreExpandBracketSymbol(element: Element | null | undefined): boolean {
    return !!element?.classList.contains("ig-ex-br");
  },

  isOpenSymbol: named("opensymbolblock"),
  isCloseSymbol: named("closesymbolblock"),
  isOpenCloseSymbol: named("opensymbolblock", "closesymbolblock"),
  findOpenCloseSymbolInfo(element: HTMLElement): BracketInfo | undefined {
    if (!editAreaDom.isOpenCloseSymbol(element)) return undefined;
    return {
      bracketType: element.getAttribute("type") ?? "",
      element,
    };
  },

  /** The view of the table-like composite that holds the caret. */
  findTabularComponentInstance(caret: { readonly line: Element }): BlockView | undefined {
    return viewOf(caret.line.closest(".role-tabular"));
  },
  findTableComponentInstance(caret: { readonly line: Element }): BlockView | undefined {
    const table = caret.line.closest(".role-tabular");
    if (!table || editAreaDom.isTable(table)) return viewOf(table);
    return table.parentElement
      ? editAreaDom.findTableComponentInstance({ line: table.parentElement })
      : undefined;
  },

  // Text ranges, by UTF-16 index

  rangeFromIndex(block: Element, index: number): Range {
    return editAreaDom.rangeFrom2DifBlocksIndexes(block, index, block, index);
  },
  rangeFrom2Indexes(block: Element, from: number, to: number): Range {
    return editAreaDom.rangeFrom2DifBlocksIndexes(block, from, block, to);
  },
  rangeFrom2DifBlocksIndexes(blockA: Element, indexA: number, blockB: Element, indexB: number) {
    const range = document.createRange();
    range.setStart(blockA.firstChild ?? blockA, indexA);
    range.setEnd(blockB.firstChild ?? blockB, indexB);
    return range;
  },

  // Computed styles, in pixels that know nothing of the zoom

  getComputedStyleAsNumber(element: Element, property: string): number {
    return Number.parseFloat(getComputedStyle(element).getPropertyValue(property));
  },
  getComputedFontSize(element: Element): number {
    return editAreaDom.getComputedStyleAsNumber(element, "font-size");
  },
  /** The height that a line gives one character. */
  getComputedCharHeight(element: Element): number {
    const lineHeight = editAreaDom.getComputedStyleAsNumber(element, "line-height");
    return lineHeight || editAreaDom.getComputedFontSize(element) * 1.2;
  },
  /** The em length nearest to the given one that is whole pixels at the font size. */
  getEmRound(em: number, fontSizePx: number): number {
    return fontSizePx > 0 ? Math.round(em * fontSizePx) / fontSizePx : em;
  },
  getTextDirection(element: Element): TextDirection {
    return getComputedStyle(element).direction === "rtl" ? "rtl" : "ltr";
  },
  getTextDirectionFromLine(line: Element): TextDirection {
    return editAreaDom.getTextDirection(editAreaDom.getBlocksContainerElement(line) ?? line);
  },
};

export interface BracketInfo {
  readonly bracketType: string;
  readonly element: HTMLElement;
}

type ElementTest = (element: Element | null | undefined) => boolean;

// A drawing inside a document has `line` elements too, so the name alone doesn't tell.
function isNamed(element: Element, names: readonly string[]): boolean {
  return names.includes(element.localName) && element instanceof HTMLElement;
}

function named(...names: string[]): ElementTest {
  return (element) => !!element && isNamed(element, names);
}

function command(...commands: string[]): ElementTest {
  return (element) => commands.includes(editAreaDom.getCompositeLatexName(element));
}

function model(test: (block: Block) => boolean): ElementTest {
  return (element) => {
    const block = viewOf(element)?.getModel?.();
    return !!block && test(block);
  };
}

function viewOf(element: Element | null | undefined): BlockView | undefined {
  return (element as ViewElement<BlockView> | null | undefined)?.componentInstance;
}

function closest(element: Element, names: readonly string[]): HTMLElement | undefined {
  let current: Element | null = element;
  while (current && !isNamed(current, names)) current = current.parentElement;
  return (current as HTMLElement | null) ?? undefined;
}

function isSingleLineArea(area: Element): boolean {
  return editAreaDom.isEditAreaBlock(area) || editAreaDom.isEditAreaLine(area);
}

const isLineGroup = named("line-group");
const isAnyLine = named("line", "lazy-line");

/** The element around all lines of an area, or around their groups. */
const findContainer = (area: Element): Element =>
  Array.from(area.children).find((child) => child.localName === "area-container") ?? area;

/** The elements whose children are the area's lines: its groups, or the one element around all. */
function lineHolders(area: Element): HTMLElement[] {
  const findIn = (holder: Element): Element[] => {
    const groups = Array.from(holder.children).filter(isLineGroup);
    return groups.length > 0 ? groups.flatMap(findIn) : [holder];
  };
  return findIn(findContainer(area)) as HTMLElement[];
}

/** A group of groups says how many they hold: nobody has to look into all of a long document. */
const countLines = (group: Element): number =>
  Number(group.getAttribute("data-lines") ?? group.children.length);

function linesIn(holder: Element): Element[] {
  return Array.from(holder.children).filter(isAnyLine);
}

function neighbourLine(
  line: Element,
  sibling: "previousElementSibling" | "nextElementSibling",
  entry: "lastElementChild" | "firstElementChild",
): HTMLElement | undefined {
  let element: Element = line;
  while (!element[sibling] && element.parentElement && isLineGroup(element.parentElement)) {
    element = element.parentElement;
  }
  let found = element[sibling];
  while (found && isLineGroup(found)) found = found[entry];
  return found && isAnyLine(found) ? (found as HTMLElement) : undefined;
}

function findPart(line: Element, name: string): HTMLElement | undefined {
  const container = editAreaDom.getBlocksContainerElement(line) ?? line;
  const part = Array.from(container.children).find((child) => child.localName === name);
  return part as HTMLElement | undefined;
}
