import { createContext } from "react";
import type { EditorContextValue } from "../editor-view/types.ts";

/** What every block view reads of its editor; each editor provides its own value. */
export const EditorContext = createContext<EditorContextValue>(
  null as unknown as EditorContextValue,
);
