import type { NodeWriter } from "./types.ts";

/** The base of the writers of single kinds: they ask the whole one for their children's blocks. */
export abstract class PartWriter {
  protected readonly main: NodeWriter;

  constructor(main: NodeWriter) {
    this.main = main;
  }
}
