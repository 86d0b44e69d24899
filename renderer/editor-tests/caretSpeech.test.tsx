/*
 * Moves and types in a mounted editor, and polls the assertive live region for what it says.
 */
import { afterEach, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { line, mountLines, unmountEditor } from "./mountedEditor.tsx";

afterEach(unmountEditor);

const heard = () => document.querySelector("[aria-live=assertive]")?.textContent;

test("a screen reader hears where the caret is, the same sign twice, and no typed letter", async () => {
  await mountLines([line("all")], {}, true);
  await expect.poll(heard).toBe("text, all");
  await userEvent.keyboard("{End}");
  await expect.poll(heard).toBe("end of line");
  await userEvent.keyboard("{ArrowLeft}");
  await expect.poll(heard).toBe("l");
  await userEvent.keyboard("{ArrowLeft}");
  // The second "l" gets a no-break space, so the region's text differs from before.
  await expect.poll(heard).toBe("l\u00a0");
  await userEvent.keyboard("x");
  // Polling would pass at once on the old text; waiting lets a wrong announcement appear.
  await new Promise((resolve) => setTimeout(resolve, 200));
  expect(heard()).toBe("l\u00a0");
  await userEvent.keyboard("{Backspace}");
  await expect.poll(heard).toBe("x deleted");
});
