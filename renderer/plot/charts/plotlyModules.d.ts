// The charting engine's parts bring no types of their own: what we use of them.
declare module "plotly.js/lib/core" {
  export interface Figure {
    readonly data: readonly object[];
    readonly layout: object;
    readonly config?: object;
  }

  export interface PlotElement extends HTMLElement {
    on(event: string, handler: (data: Record<string, unknown>) => void): void;
  }

  interface Engine {
    register(modules: readonly unknown[]): void;
    /** Draws into the element, or changes what it shows. */
    react(element: HTMLElement, figure: Figure): Promise<PlotElement>;
    purge(element: HTMLElement): void;
    toImage(
      figure: Figure,
      options: { readonly format: "svg"; readonly width: number; readonly height: number },
    ): Promise<string>;
    readonly Plots: { resize(element: HTMLElement): Promise<void> };
  }

  const engine: Engine;
  export default engine;
}

declare module "plotly.js/lib/*" {
  const traceModule: unknown;
  export default traceModule;
}
