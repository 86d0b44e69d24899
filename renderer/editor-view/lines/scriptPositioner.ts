import { type ScriptMargins, scriptLayoutHelpers } from "../../model/fonts/scriptLayoutHelpers.ts";
import { editAreaDom } from "../editAreaDom.ts";
import type { DocZoomContainer, ViewElement, ZoomRect } from "../types.ts";
import { zoomRectGeometry } from "../zoomRectGeometry.ts";
import type { VerticalInfo } from "./lineBracketPass.ts";

interface ScriptView {
  isBothPowerIndex(): boolean;
  setManagedState(margins: ScriptMargins): Promise<void> | undefined;
}

interface AttachedView {
  getVerticalInfo?(baselineY?: number): VerticalInfo | null | undefined;
  getPowerIndexInfo?(): {
    readonly rect: Pick<ZoomRect, "top" | "bottom">;
    readonly shouldConsiderAsChar?: boolean;
  };
}

interface Surroundings {
  readonly baseline: HTMLElement;
  readonly isExtendingDisabled: boolean;
  /** The script stands behind the block it belongs to. */
  readonly isAfter: boolean;
  readonly zc: DocZoomContainer;
}

/** What a script is placed by: the extent of its neighbour around the baseline. */
interface Extent {
  readonly above: number;
  readonly below: number;
  readonly isChar: boolean;
  readonly marginLeftEm?: number | undefined;
}

const { bothScriptsMargins, singleScriptMargins } = scriptLayoutHelpers;

// How far a script overlaps its neighbour, in em: [above, below] with both scripts, then with one.
const charOverlaps = { both: [1.6, 0.58], one: [1.75, 0.63] } as const;
const blockOverlaps = { both: [1.4, 0.57], one: [1.51, 0.53] } as const;

/** Sets the margins of superscripts and subscripts from the block that they stand beside. */
export const scriptPositioner = {
  update(
    script: HTMLElement,
    attached: HTMLElement | undefined,
    surroundings: Surroundings,
  ): Promise<void> | undefined {
    const view = (script as ViewElement<ScriptView>).componentInstance;
    if (!view) return undefined;
    const isBoth = view.isBothPowerIndex();
    const extent = findExtent(script, attached, surroundings);
    if (!extent) return view.setManagedState(isBoth ? bothScriptsMargins : singleScriptMargins);

    const [powerSize, indexSize] = getScriptSizes(script, isBoth);
    const fontSize = editAreaDom.getComputedFontSize(script);
    const overlaps = extent.isChar ? charOverlaps : blockOverlaps;
    const [above, below] = isBoth ? overlaps.both : overlaps.one;
    const marginBottomEm = (extent.above / fontSize - above) * (fontSize / powerSize);
    const marginTopEm = (extent.below / fontSize - below) * (fontSize / indexSize);
    // Beside a low block, such as an accented letter, scripts stand as they do beside a letter.
    const least = isBoth ? bothScriptsMargins : singleScriptMargins;
    return view.setManagedState({
      marginBottomEm: Math.max(marginBottomEm, least.marginBottomEm),
      marginTopEm: Math.max(marginTopEm, least.marginTopEm),
      marginLeftEm: extent.marginLeftEm,
    });
  },
};

/** Nothing when the fixed margins of simple scripts beside characters will do. */
function findExtent(
  script: HTMLElement,
  attached: HTMLElement | undefined,
  { baseline, isAfter, isExtendingDisabled, zc }: Surroundings,
): Extent | undefined {
  if (!attached) {
    const height = editAreaDom.getComputedCharHeight(script);
    return { above: height - height / 6, below: height / 6, isChar: true };
  }
  const baselineTop = zoomRectGeometry.getBCRect(baseline, zc).top;
  const around = ({ bottom, top }: Pick<ZoomRect, "top" | "bottom">, isChar: boolean): Extent => ({
    above: baselineTop - top,
    below: bottom - baselineTop,
    isChar,
  });
  const view = (attached as ViewElement<AttachedView>).componentInstance;

  if (editAreaDom.isOpenCloseSymbol(attached) || editAreaDom.isMiddleVert(attached)) {
    const info = isExtendingDisabled ? undefined : view?.getVerticalInfo?.();
    if (info) {
      const marginLeftEm = isAfter && editAreaDom.isCloseSymbol(attached) ? -0.1 : undefined;
      return { above: info.heightTop, below: info.heightBottom, isChar: false, marginLeftEm };
    }
    if (hasSimpleAreas(script)) return undefined;
    return around(zoomRectGeometry.getBCRect(attached, zc), true);
  }

  const info = editAreaDom.isComposite(attached) ? view?.getPowerIndexInfo?.() : undefined;
  const isPlain =
    editAreaDom.isChar(attached) ||
    editAreaDom.isConstantTextSymbol(attached) ||
    Boolean(info?.shouldConsiderAsChar);
  if (isPlain && hasSimpleAreas(script)) return undefined;
  if (info) return around(info.rect, isPlain);
  const isScript =
    editAreaDom.isPowerIndexSymbol(attached) || editAreaDom.isPreScriptSymbol(attached);
  if (isScript && !attached.querySelector(".power-value")?.textContent) return undefined;
  return around(zoomRectGeometry.getBCRect(attached, zc), isPlain);
}

/** Scripts of one run of text or one line, which need no measuring beside a character. */
function hasSimpleAreas(script: HTMLElement): boolean {
  const areas = editAreaDom.findEditors(script);
  return areas.every((area) => area.localName !== "editarea");
}

function getScriptSizes(script: HTMLElement, isBoth: boolean): [power: number, index: number] {
  const sizeOf = (selector: string) => {
    const area = script.querySelector(selector);
    return area ? editAreaDom.getComputedFontSize(area) : undefined;
  };
  const power = sizeOf(".power-value");
  const index = sizeOf(".index-value");
  if (isBoth) return [power ?? 15, index ?? 15];
  const only = power ?? index ?? 15;
  return [only, only];
}
