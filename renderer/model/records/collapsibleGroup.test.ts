/*
 * Folds a text group, edits its placeholder, unfolds it and folds it again, handing each result to
 * the next call: shown and hidden content only swap places, and neither is built anew.
 */
import { expect, test } from "vitest";
import { type CollapsibleBlock, collapsibleGroupHelper } from "./collapsibleGroup.ts";
import { modelFactory } from "./modelFactory.ts";

test("a group folds to a placeholder, which stays as the user leaves it", () => {
  const { toggleShowHide } = collapsibleGroupHelper;
  const content = modelFactory.createOneTextEditor("content");
  const group: CollapsibleBlock = {
    ...modelFactory.createComposite("\\text-mode-group"),
    elements: { value: content },
  };

  const folded = toggleShowHide(group, "text");
  expect(group.elements.value).toBe(content);
  expect(folded.data).toMatchObject({ collapsed: true, hiddenData: content });
  expect(folded.data.elements.value?.lines).toMatchObject([
    {
      style: { align: "center" },
      blocks: [{ text: " ? ", style: { color: "rgb(128, 128, 128)" } }],
    },
  ]);
  // The new placeholder has three characters, so the caret goes to 3 - 1 = 2, right behind the
  // question mark.
  expect(folded.selected).toMatchObject({ key: "value", selected: { charIndex: 2 } });

  const edited = modelFactory.createOneTextEditor("proof");
  const unfolded = toggleShowHide({ ...folded.data, elements: { value: edited } }, "text");
  expect(unfolded.data).toMatchObject({ collapsed: false, hiddenData: edited });
  expect(unfolded.data.elements.value).toBe(content);

  const again = toggleShowHide(unfolded.data, "text");
  expect(again.data.elements.value).toBe(edited);
  // An edited text no longer equals the default placeholder, so the caret starts at 0.
  expect(again.selected.selected?.charIndex).toBe(0);
});
