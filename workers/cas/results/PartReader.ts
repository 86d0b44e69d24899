import type { NodeReader } from "./types.ts";

/** The base of the readers of single kinds: they have the whole one read the arguments. */
export abstract class PartReader {
  protected readonly main: NodeReader;

  constructor(main: NodeReader) {
    this.main = main;
  }
}
