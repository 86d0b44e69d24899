// The element names of the rendered editor. Geometry, caret, print and export code find their way
// by these names, so a view renders exactly them; a view with elements of its own adds them here.
import type { ComponentType, DetailedHTMLProps, HTMLAttributes } from "react";

type EditorElementName =
  // The editor and what stands in it beside the document
  | "math-type"
  | "math-edit-container"
  | "hidden-input-wrapper"
  | "math-type-error"
  // Areas
  | "editarea"
  | "area-baseline"
  | "area-container"
  | "editarea-block"
  | "editarea-line"
  // About 20 root lines, laid out on their own. No query over lines sees it.
  | "line-group"
  // In place of the lines that a long document lacks for a moment after it was opened.
  | "waiting-lines"
  // Lines and their parts
  | "lazy-line"
  | "min-width"
  | "first-line-prefix"
  | "hyper-link-popup"
  | "prefix"
  | "blocks"
  | "baselineblock"
  | "formula-rule"
  | "emptyblock"
  | "ref-tag"
  // Over the page
  | "composition-indicator"
  | "processing-overlay"
  | "processing-message"
  // Blocks
  | "block"
  | "compositeblock"
  | "opensymbolblock"
  | "closesymbolblock"
  // Parts of blocks
  | "hidden-span"
  | "bracket-span"
  | "vcomposed-symbol"
  | "hcomposed-symbol"
  | "base-line-indicator"
  // The button that opens a composite's settings, and what holds them
  | "bulb"
  | "bulb-panel"
  | "setting";

type EditorElementProps = DetailedHTMLProps<
  HTMLAttributes<HTMLElement> & { type?: string | undefined },
  HTMLElement
>;

/** The `line` element: React's types keep the lower-case name for the SVG line. */
export const LineElement = "line" as unknown as ComponentType<EditorElementProps>;

type EditorElements = { [Name in EditorElementName]: EditorElementProps };

declare module "react" {
  namespace JSX {
    interface IntrinsicElements extends EditorElements {}
  }
}
