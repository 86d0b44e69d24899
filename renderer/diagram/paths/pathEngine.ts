import type { PathJson } from "../types.ts";

type Paper = typeof import("paper/dist/paper-core");
export type PathItem = InstanceType<Paper["PathItem"]>;

/** The library that unites, intersects and measures vector paths. */
export interface PathEngine {
  readonly paper: Paper;
  /** Stands outside the engine's own drawing, so nothing has to be cleared up after it. */
  toPaperPathInstance(path: PathJson): PathItem;
  /** With handles as offsets from their points. */
  paperInstanceToData(item: PathItem): PathJson;
}

let engine: Promise<PathEngine> | undefined;

/** It is large, so it is loaded on first use. */
export function loadPathEngine(): Promise<PathEngine> {
  engine ??= import("paper/dist/paper-core").then((module: unknown) => {
    const { default: paper } = module as { default: Paper };
    paper.setup(new paper.Size(50, 50));
    return {
      paper,
      toPaperPathInstance(path) {
        const group = new paper.Group({ insert: false });
        group.importJSON(JSON.stringify(path));
        return group.firstChild as PathItem;
      },
      paperInstanceToData: (item) => JSON.parse(item.exportJSON()) as PathJson,
    };
  });
  return engine;
}
