import type { CSSProperties, ReactElement, ReactNode } from "react";
import { getComputedFontSize } from "../../ui/dom/elementGeometry.ts";
import { MeasuredDrawing, type MeasuredDrawingProps } from "./MeasuredDrawing.ts";

export interface MeasuredSvgProps extends MeasuredDrawingProps {
  /** Draws for a size and a font size in pixels. */
  readonly renderSvg: (width: number, height: number, fontSize: number) => ReactNode;
  readonly style?: CSSProperties | undefined;
  readonly className?: string | undefined;
  /** A new value, by identity or by the identity of its fields, asks for a new drawing. */
  readonly changedData?: unknown;
  /** A new style may mean a new size, so it shows at once. */
  readonly dimensionChangedInStyle?: boolean | undefined;
  /** Under three pixels the box counts as not laid out yet. */
  readonly heightShouldNotBeSmall?: boolean | undefined;
}

interface DrawnFor {
  readonly width: number;
  readonly height: number;
  readonly fontSize: number;
  readonly className: string | undefined;
  readonly changedData: unknown;
}

const mostRetries = 10;

/** An SVG box that the page lays out by its style and that draws itself for the size it got. */
export class MeasuredSvg extends MeasuredDrawing<MeasuredSvgProps, SVGSVGElement> {
  cache: DrawnFor | undefined;
  smallHeightUpdateRetries = 0;
  #waitsForSize: ResizeObserver | undefined;

  protected override measure(root: SVGSVGElement): boolean {
    const { width, height } = this.sizeOf(root);
    if (width === 0 || height === 0) {
      console.warn("why rect is 0");
      this.#measureOnceVisible(root);
      return false;
    }
    if (this.props.heightShouldNotBeSmall && height < 3) {
      if (this.smallHeightUpdateRetries < mostRetries) {
        const delay = 50 * this.smallHeightUpdateRetries + 10;
        this.smallHeightUpdateRetries++;
        setTimeout(this.updateDrawing, delay);
        return false;
      }
    }
    this.smallHeightUpdateRetries = 0;

    const { className, changedData } = this.props;
    const size = { width, height, fontSize: getComputedFontSize(root), className, changedData };
    if (this.cache && isSame(this.cache, size)) return false;
    this.cache = size;
    return true;
  }

  protected override changesAtOnce(previous: Readonly<MeasuredSvgProps>): boolean {
    const { className, style, dimensionChangedInStyle } = this.props;
    return (
      className !== previous.className ||
      (dimensionChangedInStyle === true && style !== previous.style)
    );
  }

  protected override draw(): ReactElement {
    const { className, style, renderSvg } = this.props;
    const { width = 0, height = 0, fontSize = 0 } = this.cache ?? {};
    return (
      <svg ref={this.setRoot} className={className} style={style} aria-hidden="true">
        {this.cache && renderSvg(width, height, fontSize)}
      </svg>
    );
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    this.#waitsForSize?.disconnect();
  }

  /** A box in a hidden part of the page has no size, and nobody tells when it gets one. */
  #measureOnceVisible(root: SVGSVGElement): void {
    if (this.#waitsForSize) return;
    this.#waitsForSize = new ResizeObserver(() => {
      const { width, height } = this.sizeOf(root);
      if (width === 0 || height === 0) return;
      this.#waitsForSize?.disconnect();
      this.#waitsForSize = undefined;
      this.updateDrawing();
    });
    this.#waitsForSize.observe(root);
  }
}

function isSame(a: DrawnFor, b: DrawnFor): boolean {
  return (
    a.width === b.width &&
    a.height === b.height &&
    a.fontSize === b.fontSize &&
    a.className === b.className &&
    isSameKey(a.changedData, b.changedData)
  );
}

/** Callers write their change key as a fresh record of identities. */
function isSameKey(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (!isPlainRecord(a) || !isPlainRecord(b)) return false;
  const keys = Object.keys(a);
  return keys.length === Object.keys(b).length && keys.every((key) => a[key] === b[key]);
}

function isPlainRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value?.constructor === Object;
}
