import type { CrdtOperation, RootOperations } from "./types.ts";

/** Writes to the console what a change of somebody else did, without the way to it. */
export function logRootEditorChanges(operations: RootOperations): void {
  for (const operation of Object.values(operations)) {
    const innermost = operation && findInnermost(operation);
    if (innermost) console.debug("merged change", innermost);
  }
}

/** The first step at which the operation branches, or the last one. */
function findInnermost(operation: CrdtOperation): object | undefined {
  if (operation.type !== "mu" && operation.type !== "elu" && operation.type !== "selu") {
    return operation;
  }
  const [only, ...others] = operation.ops;
  if (!only || others.length > 0) return operation;
  if (only.type === "csfu" || only.type === "awf" || only.type === "itu") {
    return findInnermost(only.vl);
  }
  return only;
}
