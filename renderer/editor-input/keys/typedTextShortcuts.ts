import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type { Block } from "../../model/records/types.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";

/** The block that a typed character stands for, by its command. */
const mathCommands: Readonly<Record<string, string>> = {
  "(": "(",
  ")": ")",
  "[": "[",
  "]": "]",
  "{": "{",
  "}": "}",
  "^": "\\power",
  _: "\\index",
};

/** Characters that open mathematics in text, and brackets and scripts in mathematics. */
export const typedTextShortcuts = {
  handleText(text: string, cm: ContainerModel, displayStyle: boolean): Block | undefined {
    const kind = placeRules.placeKind(cm);
    if (kind !== "math") {
      const opensMath = text === "$" && placeRules.mayStand("\\inline-math", kind);
      const area = opensMath ? symbolRegistry.getModelByName("\\inline-math") : undefined;
      return area && displayStyle ? withDisplayStyle(area) : area;
    }
    const command = mathCommands[text];
    const block = command ? symbolRegistry.getModelByName(command) : undefined;
    // A sign without a block of its own is typed as it is.
    return block?.type ? block : undefined;
  },
};

export function withDisplayStyle(block: Block): Block {
  return { ...block, style: { ...block.style, mathModeType: "\\displaystyle" } };
}
