import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { mathCharacters } from "../../model/edit/mathCharacters.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type { Block } from "../../model/records/types.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";

const scripts: Readonly<Record<string, string>> = { "^": "\\power", _: "\\index" };

/** Characters that open mathematics in text, and those that are blocks of their own in mathematics. */
export const typedTextShortcuts = {
  handleText(text: string, cm: ContainerModel, displayStyle: boolean): Block | undefined {
    const kind = placeRules.placeKind(cm);
    if (kind !== "math") {
      const opensMath = text === "$" && placeRules.mayStand("\\inline-math", kind);
      const area = opensMath ? symbolRegistry.getModelByName("\\inline-math") : undefined;
      return area && displayStyle ? withDisplayStyle(area) : area;
    }
    const script = scripts[text];
    const block = script
      ? symbolRegistry.getModelByName(script)
      : mathCharacters.handleComposite(text);
    // A sign without a block of its own is typed as it is.
    return block?.type ? block : undefined;
  },
};

export function withDisplayStyle(block: Block): Block {
  return { ...block, style: { ...block.style, mathModeType: "\\displaystyle" } };
}
