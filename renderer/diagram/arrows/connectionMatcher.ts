/*
 * Tells whether two connections join the same two ids, no matter which end of each holds which id.
 */
import type { ConnectionEntity } from "../types.ts";

type Ends = Pick<ConnectionEntity, "fromEditorId" | "toEditorId">;

export const connectionMatcher = {
  /** In either direction. */
  isConnectTheSame2Editor: (a: Ends, b: Ends): boolean =>
    (a.fromEditorId === b.fromEditorId && a.toEditorId === b.toEditorId) ||
    (a.fromEditorId === b.toEditorId && a.toEditorId === b.fromEditorId),
};
