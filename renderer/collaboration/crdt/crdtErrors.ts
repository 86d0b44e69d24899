import type { StructureType } from "./types.ts";

type CrdtFault = "field-merging" | "missing-crdt-field" | "char-info";

/** The document and what is kept beside it don't fit together. */
export class CrdtError extends Error {
  constructor(kind: CrdtFault, detail: string) {
    super(`Crdt[${kind}]: ${detail}`);
  }
}

/** An operation has met a value of another kind. */
export class CrdtOperationTypeError extends Error {
  constructor(operationType: string, structureType: string) {
    super(`expect operation is "${operationType}", but data/crdt type is "${structureType}"`);
  }
}

/** A step on the way to the place of an error. */
type DiagnosticScope =
  | {
      readonly kind: "strategy";
      readonly name: StructureType;
      readonly existingCrdt: boolean;
      readonly bufferedOperations?: number | undefined;
    }
  | { readonly kind: "field"; readonly name: string }
  | { readonly kind: "item"; readonly index: number };

const maxScopes = 32;

/** A list and the positions of its items differ in length. Tells where, but nothing of the text. */
export class CrdtStructureError extends Error {
  override readonly name = "CrdtStructureError";
  readonly diagnostic: {
    readonly code: "CRDT_LIST_LENGTH_MISMATCH";
    readonly pairing: "entities" | "positions";
    readonly dataLength: number;
    readonly crdtLength: number;
    /** The outermost first. */
    readonly scopes: DiagnosticScope[];
    pathTruncated: boolean;
  };

  constructor(pairing: "entities" | "positions", dataLength: number, crdtLength: number) {
    super();
    this.diagnostic = {
      code: "CRDT_LIST_LENGTH_MISMATCH",
      pairing,
      dataLength,
      crdtLength,
      scopes: [],
      pathTruncated: false,
    };
    this.#describe();
  }

  addScope(scope: DiagnosticScope): void {
    if (this.diagnostic.scopes.length < maxScopes) this.diagnostic.scopes.unshift(scope);
    else this.diagnostic.pathTruncated = true;
    this.#describe();
  }

  #describe(): void {
    const details = JSON.stringify(this.diagnostic);
    this.message = `error on making crdt pair, length is different ${details}`;
  }
}

/** Runs a step; an error of structure that leaves it tells that it came from there. */
export function inScope<T>(scope: DiagnosticScope, run: () => T): T {
  try {
    return run();
  } catch (error) {
    if (error instanceof CrdtStructureError) error.addScope(scope);
    throw error;
  }
}

// Keys of other fields may hold what users wrote, and errors are sent to the server.
const namedFields = new Set([
  "lines",
  "blocks",
  "elements",
  "entities",
  "connections",
  "shapes",
  "editors",
  "style",
  "styles",
  "text",
  "data",
  "rows",
  "columns",
  "cells",
  "settings",
]);

export const fieldScope = (key: string): DiagnosticScope => ({
  kind: "field",
  name: namedFields.has(key) ? key : "[other-field]",
});
