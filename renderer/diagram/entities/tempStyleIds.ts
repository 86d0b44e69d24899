import type { StyleIdContext } from "../types.ts";
import { entityStyles } from "./entityStyles.tsx";

/** The id of an entity's gradient or pattern in the page. It stays while the record does. */
export const tempStyleIds = {
  retrieve(entity: object, context: StyleIdContext): string {
    const cached = entity as { ___tempStyleId?: string };
    cached.___tempStyleId ??= entityStyles.generateStyleId();
    return context === "dg-full-view"
      ? `${cached.___tempStyleId}dg-full-view`
      : cached.___tempStyleId;
  },
};
