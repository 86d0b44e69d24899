/*
 * Tests the image dialog in a real browser, with the calls to the server replaced by mocks. The
 * library, the upload zone and the image scaling run for real, so the tests go through clicks and
 * drops and then look at the reference that the dialog hands out. The listing is answered by the
 * same two images before each test, and the module-wide cache has to be emptied first.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { uploadService } from "../../services/uploadService.ts";
import { renderForTest } from "../../ui/dom/renderForTest.tsx";
import { InsertImageDialog } from "./InsertImageDialog.tsx";
import { imageLibraryCache } from "./imageLibraryCache.ts";

const folder = "folder-7";
/**
 * The older image stands first, so the expected order comes about only by sorting. The sizes are
 * shown as 1.5 KB and 1 MB.
 */
const stored = [
  { key: "0123456789-old.png", lastModified: 1, size: 1536 },
  { key: "0123456789-new.png", lastModified: 2, size: 1_048_576 },
];

beforeEach(() => {
  // The cache outlives a dialog. Left filled, it would make the next one start with the images of
  // the test before and fetch nothing.
  imageLibraryCache.lastImagesInfo = undefined;
  // A data URL keeps the thumbnails from asking a server.
  vi.spyOn(appEnvironment, "getUserImageUrl").mockReturnValue("data:,");
  vi.spyOn(uploadService, "getImageList").mockResolvedValue({ images: stored, folder });
});
afterEach(() => vi.restoreAllMocks());

const find = <E extends HTMLElement>(selector: string) => document.querySelector(selector) as E;
const isInsertDisabled = () => find<HTMLButtonElement>("modal-footer .ok").disabled;
const button = (name: string) => page.getByRole("button", { name, exact: true });

/**
 * Returns the mock that receives the reference on Insert.
 */
function open(url?: string) {
  const onUrlChanged = vi.fn();
  renderForTest(<InsertImageDialog url={url} onUrlChanged={onUrlChanged} onCancel={() => {}} />);
  return onUrlChanged;
}

function drop(file: File): void {
  const dataTransfer = new DataTransfer();
  dataTransfer.items.add(file);
  // It has to bubble, since React listens at its root and not at the element.
  const event = new DragEvent("drop", { dataTransfer, bubbles: true, cancelable: true });
  find(".image-upload-zone").dispatchEvent(event);
}

/**
 * Nothing is drawn: the tests need a decodable image and its size of 300 by 600.
 */
async function createImage(): Promise<File> {
  const canvas = new OffscreenCanvas(300, 600);
  canvas.getContext("2d");
  return new File([await canvas.convertToBlob()], "a.png", { type: "image/png" });
}

test("the library shows the newest image first; another tab keeps its address", async () => {
  const onUrlChanged = open("https://example.com/a.png");
  // An address from outside opens the address tab and can be inserted straight away.
  expect(isInsertDisabled()).toBe(false);
  await page.getByText("Upload and use From Library").click();
  // The library tab has no image selected yet.
  expect(isInsertDisabled()).toBe(true);
  await expect
    .poll(() => find(".image-library-items")?.textContent)
    .toBe("new.png1 MBold.png1.5 KB");
  await page.getByText("From Url").click();
  expect(find<HTMLInputElement>(".insert-image .ui-input").value).toBe("https://example.com/a.png");
  await page.getByText("Upload and use From Library").click();
  // Takes the first item, which is the newest image after sorting.
  await userEvent.click(find(".image-library-item"));
  await button("Insert").click();
  expect(onUrlChanged).toHaveBeenCalledExactlyOnceWith(
    `tv://${folder}/contents/0123456789-new.png`,
  );
});

test("an uploaded image is selected, and only then inserted", async () => {
  const info = { imagePolicy: {}, thumbnailPolicy: {}, newFileName: "9-a.png", folderName: folder };
  vi.spyOn(uploadService, "requestUploadInfo").mockResolvedValue(info);
  const upload = vi.spyOn(uploadService, "uploadFile").mockResolvedValue();
  const onUrlChanged = open();
  drop(await createImage());
  // The dropped file is shown as a local preview, which has no reference to insert.
  expect(isInsertDisabled()).toBe(true);
  await button("Upload").click();
  await expect.poll(isInsertDisabled).toBe(false);
  // The first upload call carries the thumbnail: 300 by 600 has become 150 by 300, with the
  // proportions kept.
  const [thumbnail] = upload.mock.calls[0] ?? [];
  const { height, width } = await createImageBitmap(thumbnail as Blob);
  expect([width, height]).toEqual([150, 300]);
  await button("Insert").click();
  expect(onUrlChanged).toHaveBeenCalledExactlyOnceWith(`tv://${folder}/contents/9-a.png`);
});

test("files that are too large or no images are refused", async () => {
  open();
  // Exactly at the limit, which already counts as too big.
  drop(new File([new Uint8Array(5_000_000)], "a.png"));
  await expect.element(page.getByText("File too big! (Max 5MB)")).toBeVisible();
  expect(find<HTMLButtonElement>(".image-upload-zone button").disabled).toBe(true);
  // One byte passes the size check, so this file is refused only when the upload tries to read it
  // as an image.
  drop(new File(["x"], "a.png"));
  await button("Upload").click();
  await expect.element(page.getByText("Not an image!")).toBeVisible();
});
