// The charting engine's parts bring no types of their own: what we use of them.
declare module "plotly.js/lib/core" {
  export interface Figure {
    readonly data: readonly object[];
    readonly layout: object;
    readonly config?: object;
  }

  export interface PlotElement extends HTMLElement {
    on(event: string, handler: (data: never) => void): void;
    /** The figure with every default filled in. */
    readonly _fullData: readonly Record<string, unknown>[];
    readonly _fullLayout: Record<string, unknown>;
  }

  export interface ChartEngine {
    register(modules: readonly unknown[]): void;
    /** Draws into the element, or changes what it shows. */
    react(element: HTMLElement, figure: Figure): Promise<PlotElement>;
    purge(element: HTMLElement): void;
    toImage(
      figure: Figure,
      options: { readonly format: "svg"; readonly width: number; readonly height: number },
    ): Promise<string>;
  }

  const engine: ChartEngine;
  export default engine;
}

declare module "plotly.js/lib/*" {
  const traceModule: unknown;
  export default traceModule;
}

declare module "plotly.js/src/components/colorscale/scales" {
  export const scales: {
    readonly [name: string]: readonly (readonly [position: number, color: string])[];
  };
}
