// Reads a drawn math area element by element: boxes, texts and drawings at the places that the page
// gave them. No construct is known by name, so a new one is exported as soon as it has a view.
import { editAreaDom } from "../editor-view/editAreaDom.ts";
import { whilePainted } from "../editor-view/lazy/paintNearWindow.ts";
import { tempRenderRunner } from "../editor-view/lazy/tempRenderRunner.ts";
import type { BatchUpdater, DocZoomContainer, ZoomRect } from "../editor-view/types.ts";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import { picturesUnderWay } from "../ui/dom/picturesUnderWay.ts";
import { drawBox } from "./drawBox.ts";
import { findMathAreaBounds } from "./mathAreaBounds.ts";
import { type SvgElement, svgElement } from "./svgElement.ts";
import { svgGlyphTextBuilder, type TextOptions } from "./svgGlyphTextBuilder.ts";
import { copyImage } from "./svgImages.ts";
import { copyDrawing } from "./svgShapes.ts";

export interface RenderInfo {
  /** In document pixels; the elements are placed from its top left corner. */
  readonly baseRect: ZoomRect;
  readonly elements: readonly SvgElement[];
}

interface GeneratorOptions {
  readonly dzc: DocZoomContainer;
  readonly rootUpdater: BatchUpdater;
  readonly vectorTextNoExtraBorder: boolean;
  readonly throwIfLinesMoreThan?: number;
  readonly noGrid: boolean;
}

export class TooManyLinesError extends Error {
  constructor(count: number) {
    super(`${count} lines are too many for a preview`);
  }
}

export class RenderInfoGenerator {
  private readonly options: GeneratorOptions;
  private readonly baseRect: ZoomRect;
  private readonly textOptions: TextOptions;

  private constructor(options: GeneratorOptions, baseRect: ZoomRect) {
    this.options = options;
    this.baseRect = baseRect;
    this.textOptions = { base: baseRect, noExtraBorder: options.vectorTextNoExtraBorder };
  }

  static async generate(
    element: HTMLElement,
    padding: number,
    options: GeneratorOptions,
  ): Promise<RenderInfo> {
    const isDiagram = element.localName === "math-diagram";
    const baseRect = isDiagram
      ? zoomRectGeometry.getBCRect(element, options.dzc)
      : findMathAreaBounds(element, padding, options.dzc);
    const generator = new RenderInfoGenerator(options, baseRect);
    const elements = await whilePainted(element, () => generator.readChildren(element));
    return { baseRect, elements };
  }

  private async readAll(nodes: Iterable<Node>): Promise<SvgElement[]> {
    const parts = await Promise.all(Array.from(nodes, (node) => this.read(node)));
    return parts.flat();
  }

  private async read(node: Node): Promise<readonly SvgElement[]> {
    if (node instanceof Text) {
      const isShown = node.parentElement && isVisible(getComputedStyle(node.parentElement));
      return isShown ? svgGlyphTextBuilder.buildText(node, this.textOptions) : [];
    }
    if (!(node instanceof Element) || node.matches(besideDocument)) return [];
    if (this.options.noGrid && node.matches(".grid-layer")) return [];
    const style = getComputedStyle(node);
    const opacity = Number(style.opacity);
    if (style.display === "none" || opacity === 0) return [];
    if (node instanceof SVGSVGElement) {
      return isVisible(style) ? [await copyDrawing(node, this.baseRect)] : [];
    }
    if (!(node instanceof HTMLElement)) return [];
    if (node.matches(".diagram-plotly-layer")) await picturesUnderWay.waitUntilDrawn();
    const parts = await (isTurned(style) ? this.readTurned(node, style) : this.readElement(node));
    return opacity < 1 && parts.length > 0 ? [svgElement("g", { opacity }, parts)] : parts;
  }

  /** Rectangles say nothing about an element that is turned or mirrored, so a copy is read that
   * stands straight, and turned in the picture. */
  private async readTurned(element: HTMLElement, style: CSSStyleDeclaration) {
    const { a, b, c, d, e, f } = new DOMMatrix(style.transform);
    const [originX = 0, originY = 0] = style.transformOrigin.split(" ").map(Number.parseFloat);
    const copy = element.cloneNode(true) as HTMLElement;
    Object.assign(copy.style, { transform: "none", opacity: "0" });
    element.parentElement?.append(copy);
    try {
      const { left, top } = zoomRectGeometry.getBCRectToRect(copy, this.baseRect);
      const [x, y] = [left + originX, top + originY];
      const transform = `translate(${x} ${y}) matrix(${[a, b, c, d, e, f].join(" ")}) translate(${-x} ${-y})`;
      return [svgElement("g", { transform }, await this.readElement(copy))];
    } finally {
      copy.remove();
    }
  }

  private async readElement(node: HTMLElement): Promise<readonly SvgElement[]> {
    const style = getComputedStyle(node);

    // Areas and lines have no look of their own, only one that shows where the caret is
    const hasBox =
      isVisible(style) && !editAreaDom.isEditArea(node) && !editAreaDom.isEditLine(node);
    const box = hasBox ? drawBox(node, style, this.baseRect) : [];
    const content = this.clip(node, style, await this.readChildren(node));
    return [...box, ...content];
  }

  private readChildren(element: HTMLElement): Promise<SvgElement[]> {
    if (element instanceof HTMLImageElement) return copyImage(element, this.baseRect);
    if (editAreaDom.isEditArea(element)) return this.readArea(element);
    if (editAreaDom.isEditLine(element)) return this.readAll(findParts(element));
    return this.readAll(element.childNodes);
  }

  private async readArea(area: HTMLElement): Promise<SvgElement[]> {
    if (editAreaDom.isEditAreaBlock(area)) return this.readAll(area.childNodes);
    const lines = editAreaDom.findEditLines(area, true);
    const { throwIfLinesMoreThan: limit } = this.options;
    const isLazy = lines.some(editAreaDom.isLazyLine);
    if (limit !== undefined && (isLazy || lines.length > limit)) {
      throw new TooManyLinesError(lines.length);
    }
    if (isLazy) return this.readLazyLines(area);
    const parts = await Promise.all(lines.map((line) => this.readAll(findParts(line))));
    return parts.flat();
  }

  /** Lines out of sight are drawn some at a time, and each is read before it goes again. */
  private async readLazyLines(area: HTMLElement): Promise<SvgElement[]> {
    const parts: SvgElement[] = [];
    await this.options.rootUpdater.requestBusyOfDelayRender((process) =>
      tempRenderRunner.run(
        area,
        "full-visible",
        process,
        async (line) => {
          if (editAreaDom.isEditLine(line)) {
            parts.push(...(await this.readAll(findParts(line))));
          }
        },
        undefined,
        { onLineVisibleAsPromise: true },
      ),
    );
    return parts;
  }

  /** The pieces of long delimiters and arrows are cut to their boxes. Neighbours overlap by half a
   * pixel, or a light seam would show between them. */
  private clip(
    element: HTMLElement,
    { overflowX, overflowY }: CSSStyleDeclaration,
    content: readonly SvgElement[],
  ): readonly SvgElement[] {
    if (content.length === 0 || (overflowX === "visible" && overflowY === "visible")) {
      return content;
    }
    const { rHeight: fullHeight, rWidth: fullWidth } = zoomRectGeometry.getRectWidthHeight(
      this.baseRect,
    );
    const rect = zoomRectGeometry.getBCRectToRect(element, this.baseRect);
    const [left, right] =
      overflowX === "visible" ? [0, fullWidth] : [rect.left - seam, rect.right + seam];
    const [top, bottom] =
      overflowY === "visible" ? [0, fullHeight] : [rect.top - seam, rect.bottom + seam];
    const [width, height] = [right - left, bottom - top];
    const viewBox = [left, top, width, height].map((value) => value.toFixed(3)).join(" ");
    return [
      svgElement("svg", { x: left, y: top, width, height, viewBox, overflow: "hidden" }, content),
    ];
  }
}

const seam = 0.5;

/** Controls of the editor, and what stands in a line beside its blocks. */
const besideDocument =
  ".no-print, bulb, bulb-panel, prefix, first-line-prefix, ref-tag, baselineblock, emptyblock";

/** The blocks of a line, and the lines along parts of a formula. */
const findParts = (line: HTMLElement): readonly Element[] => [
  ...editAreaDom.findBlocks(line),
  ...(editAreaDom.findBaseLineBlock(line)?.children ?? []),
];

/** Moved, an element still looks the same. */
function isTurned({ transform }: CSSStyleDeclaration): boolean {
  if (transform === "none") return false;
  const { a, b, c, d } = new DOMMatrix(transform);
  return a !== 1 || b !== 0 || c !== 0 || d !== 1;
}

const isVisible = (style: CSSStyleDeclaration): boolean => style.visibility === "visible";
