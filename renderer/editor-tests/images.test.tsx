/*
 * Follows pictures through the editor: pasted, inserted or chosen as a file, then resized,
 * captioned and undone. Where a file would be uploaded, a spy on uploadService answers with a data
 * URL or a rejection, so no server is needed. Storing and loading finish later than the action
 * that starts them, so results are polled, mostly from the model through imagesOf.
 */
import { afterEach, expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import type { ImageBlock } from "../doc-composites/images/imageRecords.ts";
import { getController } from "../editor-input/editorContainerController.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { uploadService } from "../services/uploadService.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { composite, enter, line, mountLines, readText, unmountEditor } from "./mountedEditor.tsx";

// The spies sit on objects shared by the tests, so they would leak into the next one if they
// weren't restored.
afterEach(() => {
  unmountEditor();
  vi.restoreAllMocks();
});

/**
 * The picture is twice as wide as high, so expected sizes such as 300 by 150 and 400 by 200 show
 * that its proportions were read. The markup is encoded because quotes and angle brackets don't
 * belong in a URL as they are.
 */
const picture = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="400" height="200"/>',
)}`;

/**
 * Matching on "image" finds both the block form and the inline form. Only blocks directly in the
 * document's lines are searched, so a picture inside a table cell isn't found.
 */
const imagesOf = (editor: MathEditor) =>
  editor
    .getModel()
    .lines.flatMap(({ blocks }) => blocks)
    .filter(({ text }) => text.includes("image")) as ImageBlock[];
const find = (selector: string) => document.querySelector(selector) as HTMLElement;

/**
 * A synthetic event carries the file, so the system clipboard isn't touched. The file's content is
 * no real PNG, which doesn't matter because the stubbed upload supplies the picture that is shown.
 */
function pasteImage(editor: MathEditor): void {
  const clipboardData = new DataTransfer();
  clipboardData.items.add(new File(["x"], "a.png", { type: "image/png" }));
  const event = new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true });
  editor.getHiddenInput()?.dispatchEvent(event);
}

/**
 * The press goes to the handle, but the move and the release go to the document, since the pointer
 * leaves the small handle during a drag. Offsets are relative to the handle's upper left corner.
 */
async function drag(handle: string, x: number, y: number): Promise<void> {
  const send = (type: string, target: EventTarget, clientX: number, clientY: number) =>
    target.dispatchEvent(
      new MouseEvent(type, { clientX, clientY, buttons: 1, bubbles: true, cancelable: true }),
    );
  const rect = find(handle).getBoundingClientRect();
  send("mousedown", find(handle), rect.x, rect.y);
  send("mousemove", document, rect.x + x, rect.y + y);
  send("mouseup", document, rect.x + x, rect.y + y);
}

test("a pasted picture is stored, takes its proportions, and is sized by its corner", async () => {
  const store = vi.spyOn(uploadService, "requestFileUploadFromService").mockResolvedValue(picture);
  const editor = await mountLines([line("x")], { style: { width: 600 } });
  pasteImage(editor);
  await expect
    .poll(() => imagesOf(editor))
    .toMatchObject([{ url: picture, imageSize: { width: 300, height: 150 } }]);
  expect(store).toHaveBeenCalledExactlyOnceWith(
    undefined,
    expect.objectContaining({ name: "a.png" }),
  );

  await userEvent.click(find(".image-content img"));
  // Only the horizontal distance is given: 300 + 100 makes 400, and the height has to follow to
  // 200 by proportion.
  await drag("bottomright", 100, 0);
  await expect
    .poll(() => imagesOf(editor))
    .toMatchObject([{ imageSize: { width: 400, height: 200 } }]);
});

test("undo takes a pasted picture away in one step, and redo brings it back", async () => {
  vi.spyOn(uploadService, "requestFileUploadFromService").mockResolvedValue(picture);
  const editor = await mountLines([line("x")], { style: { width: 600 } });
  pasteImage(editor);
  // The size arrives after the picture itself. Waiting for it before undoing shows that insertion
  // and sizing share one undo step; otherwise the undo could come before there is a size to take
  // back.
  await expect.poll(() => imagesOf(editor)).toMatchObject([{ imageSize: { height: 150 } }]);
  await userEvent.keyboard("{Control>}z{/Control}");
  expect(imagesOf(editor)).toEqual([]);
  await userEvent.keyboard("{Control>}y{/Control}");
  expect(imagesOf(editor)).toMatchObject([{ url: picture }]);
});

test("a chosen picture fits into its cell", async () => {
  const editor = await mountLines([line(composite("\\table"))], {
    selected: enter(["0_0"], 0),
    style: { width: 400 },
  });
  batchedUpdates.in(() =>
    editor.handleResult(
      getController(editor).insertImageContainer(editor.getContainerModel(), { imageUrl: picture }),
    ),
  );
  // Measured on the page because imagesOf doesn't look into cells. The first td is the cell 0_0,
  // where the caret was put, and the picture's own width of 400 equals that of the whole editor.
  const widthOf = (selector: string) => find(selector).getBoundingClientRect().width;
  await expect.poll(() => widthOf(".image-content")).toBeLessThan(widthOf("td"));
});

// Without a url, the block shows its LaTeX as a placeholder, and a click there offers the file
// input. The unchanged id shows that the chosen file fills the existing block and doesn't insert a
// second one.
test("the place of a picture that came in with LaTeX, without its file, takes one", async () => {
  vi.spyOn(uploadService, "requestFileUploadFromService").mockResolvedValue(picture);
  const image = {
    ...composite("\\image-container", { caption: "A" }),
    latex: "\\includegraphics{a}",
  };
  const editor = await mountLines([line(image)], { style: { width: 600, padding: 100 } });
  expect(find(".image-missing").textContent).toBe(image.latex);
  await userEvent.click(find(".image-missing"));
  expect(document.querySelector("[title='Choose Image']")).not.toBeNull();
  await userEvent.upload(find("input[type=file]"), new File(["a"], "a.png"));
  await expect.poll(() => imagesOf(editor)).toMatchObject([{ id: image.id, url: picture }]);
});

// The value must not be applied digit by digit, or the picture would shrink to 1 and then 15
// before reaching 150. So the model is expected to keep 300 by 150 until the field is left.
test.each([
  ["Enter", () => userEvent.keyboard("{Enter}")],
  ["Tab", () => userEvent.keyboard("{Tab}")],
  ["a press in the text", () => userEvent.click(find("line block"))],
])("a typed width counts once %s ends it", async (_name, end) => {
  const image = { ...composite("\\image-container"), url: picture };
  const imageSize = { width: 300, height: 150 };
  // The line with "x" gives the third case some text to press on, outside the picture and its
  // settings.
  const blocks = [line("x"), line({ ...image, imageSize } as ImageBlock)];
  const editor = await mountLines(blocks, { style: { width: 600, margin: 100 } });
  await userEvent.click(find(".image-content img"));
  await userEvent.click(find("bulb"));
  const field = find("[aria-label=Width]");
  // Selects the present number, so that the typed one replaces it.
  await userEvent.tripleClick(field);
  await userEvent.keyboard("150");
  expect(imagesOf(editor)).toMatchObject([{ imageSize }]);
  await end();
  await expect.poll(() => imagesOf(editor)).toMatchObject([{ imageSize: { width: 150 } }]);
});

test("a picture that can't be stored is reported", async () => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  // A managed error carries a message meant for the user, which is appended to the general
  // heading. The warning on the console is silenced because this failure is expected.
  vi.spyOn(uploadService, "requestFileUploadFromService").mockRejectedValue({
    isManaged: true,
    status: 422,
    message: "The disk is full.",
  });
  const onRequestMsgBox = vi.fn();
  const editor = await mountLines([line("x")], { onRequestMsgBox });
  pasteImage(editor);
  await expect
    .poll(() => onRequestMsgBox.mock.calls[0]?.[1])
    .toBe("Upload Image Failed! The disk is full.");
});

// The new caption takes the focus at once, so "ab" can be typed without another click. Turning the
// block into an inline picture changes its name but keeps the caption; deleting the caption
// removes the braces as well.
test("a caption is written under a picture, stays when it moves into the text, and goes", async () => {
  const image = { ...composite("\\image-container"), url: picture };
  const editor = await mountLines([line(image)], { style: { width: 600, padding: 100 } });
  await userEvent.click(find(".image-content img"));
  await userEvent.click(find(".add-caption"));
  await userEvent.keyboard("ab");
  await expect.poll(() => readText(editor.getModel())).toBe("\\image-container{ab}");
  await userEvent.click(find(".image-content img"));
  await userEvent.click(find(".image-content bulb"));
  // Reaches the switch to the inline form by position, as the last control of the last group, so
  // it depends on the order of the settings.
  await userEvent.click(find("detail.image-settings > :last-child > :last-child"));
  await expect.poll(() => readText(editor.getModel())).toBe("\\inline-image{ab}");
  await userEvent.click(find(".image-caption line"));
  await userEvent.click(find('[title="Delete caption"]'));
  await expect.poll(() => readText(editor.getModel())).toBe("\\inline-image");
});
