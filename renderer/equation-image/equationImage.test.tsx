import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { docCompositeDefinitions } from "../doc-composites/docCompositeDefinitions.ts";
import { mathCompositeDefinitions } from "../math-composites/mathCompositeDefinitions.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { ConvertImageToEquationDialog } from "./ConvertImageToEquationDialog.tsx";
import { defaultRecognitionDependencies } from "./createRecognitionWorker.ts";
import { largestRecognizable } from "./EquationRecognitionClient.ts";
import { equationImageCrop } from "./equationImageCrop.ts";
import { recognitionSettings } from "./recognitionSettings.ts";

symbolRegistry.initAll([...mathCompositeDefinitions, ...docCompositeDefinitions]);
const DialogContainer = modalService.getModalDialogContainer();

// Answers as the real one does, and reads every image as a fraction of its sides.
const script = `onmessage = async ({ data: { blob, id, type } }) => {
  if (type === "prefetch") return postMessage({ id, type: "prefetched" });
  const { height, width } = await createImageBitmap(blob);
  postMessage({ id, type: "result", latex: "\\\\frac{" + width + "}{" + height + "}", complete: true });
};`;
const baseUrl = "http://recognition.example/files/";
const workerName = "recognition-worker-0123456789abcdef.mjs";

/**
 * These three are set anew before each test. The fetch replacement reads isOffline and files at
 * the time of a call, so a test can change the server halfway.
 */
let root: Root;
let isOffline: boolean;
let files: Record<string, string>;
const loadSettings = vi.spyOn(recognitionSettings, "load");

/**
 * Makes the settings name the digest of this text, whether or not the server has such a program.
 * The padding keeps two digits for each byte, so 10 becomes 0a.
 */
async function trust(text: string) {
  const digest = await crypto.subtle.digest("SHA-256", new TextEncoder().encode(text));
  const workerDigest = [...new Uint8Array(digest)]
    .map((byte) => byte.toString(16).padStart(2, "0"))
    .join("");
  loadSettings.mockResolvedValue({ baseUrl, workerDigest });
}

beforeEach(async () => {
  // A worker kept by an earlier test would otherwise be found here and hide a failed download.
  await caches.delete("tolvane-equation-ocr-code-v1");
  isOffline = false;
  files = { "manifest.json": JSON.stringify({ version: 1, worker: workerName }) };
  files[workerName] = script;
  vi.spyOn(globalThis, "fetch").mockImplementation(async (address) => {
    const text = files[String(address).slice(baseUrl.length)];
    // A real fetch also rejects with a TypeError when there is no network, whereas a missing file
    // is a normal response with status 404.
    if (isOffline) throw new TypeError("offline");
    return new Response(text, { status: text ? 200 : 404 });
  });
  await trust(script);
  localStorage.setItem("tolvane.features.equationImageRecognition", "true");
  root = createRoot(document.body.appendChild(document.createElement("div")));
});
afterEach(() => {
  root.unmount();
  localStorage.removeItem("tolvane.features.equationImageRecognition");
});

/**
 * The signal belongs to a controller that nobody aborts, so a rejection comes from the loading
 * itself.
 */
const createWorker = () =>
  defaultRecognitionDependencies.createWorker(new AbortController().signal);

test("only the program that the settings name is started, and it is kept for later", async () => {
  // The added comment leaves the program's behaviour as it was and changes only its digest, so
  // nothing but the digest can be the reason for the refusal.
  files[workerName] = `${script} // changed on its way`;
  await expect(createWorker()).rejects.toThrow(/not the one that this application trusts/);
  files[workerName] = script;
  (await createWorker()).worker.terminate();

  // From here on fetch throws, so the next worker can only come from what the previous call kept.
  isOffline = true;
  (await createWorker()).worker.terminate();
  // What lies in the cache is no more trusted than what comes from the server.
  await trust("another program");
  await expect(createWorker()).rejects.toThrow();
});

test("an invalid manifest doesn't take the place of a good one", async () => {
  // Nothing has been kept yet, so a manifest of another version has nothing to fall back on and
  // the call fails. After a good one has been loaded, the bad worker name further down no longer
  // stops the start.
  files["manifest.json"] = JSON.stringify({ version: 2, worker: workerName });
  await expect(createWorker()).rejects.toThrow(/^Recognition files could not be loaded. Connect/);
  files["manifest.json"] = JSON.stringify({ version: 1, worker: workerName });
  (await createWorker()).worker.terminate();
  files["manifest.json"] = JSON.stringify({ version: 1, worker: "../other.mjs" });
  (await createWorker()).worker.terminate();
});

async function createImage(width: number, height: number): Promise<File> {
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext("2d")?.fillRect(0, 0, width, height);
  return new File([await canvas.convertToBlob()], "equation.png", { type: "image/png" });
}

// The crop is 40 by 20 pixels along its own edges and covers 20 by 40 of the image. A result of 40
// by 20 shows that it was turned upright, not just cut out by its box.
test("a crop becomes an upright image", async () => {
  const image = await createImage(80, 40);
  const crop = { x: 0.25, y: 0.25, width: 0.5, height: 0.5 };
  const turned = await equationImageCrop(image, { rotation: 90, crop });
  const { height, width } = await createImageBitmap(turned);
  expect([width, height]).toEqual([40, 20]);
});

test("a crop stays small enough to be read, however noisy the photo is", async () => {
  // About 3.9 million pixels, which stays below the limit for cropping, while random values hardly
  // compress as a PNG.
  const canvas = new OffscreenCanvas(2300, 1700);
  const noise = new ImageData(canvas.width, canvas.height);
  for (let i = 0; i < noise.data.length; i++)
    noise.data[i] = i % 4 === 3 ? 255 : Math.random() * 256;
  canvas.getContext("2d")?.putImageData(noise, 0, 0);
  const photo = await canvas.convertToBlob({ type: "image/jpeg", quality: 0.5 });
  // A full width would count as unedited and return the photo itself, without drawing anything.
  const crop = { x: 0, y: 0, width: 0.99, height: 1 };
  const result = await equationImageCrop(photo, { rotation: 0, crop });
  expect(result.size).toBeLessThan(largestRecognizable);
});

/**
 * Gives undefined while there is no such button, so a check of its disabled state fails and
 * waitFor tries again.
 */
const getButton = (text: string) =>
  [...document.querySelectorAll("button")].find(({ textContent }) => textContent === text);
const getControl = (label: string) => document.querySelector(`[aria-label="${label}"]`);

async function open(image: File) {
  const onInsert = vi.fn();
  root.render(
    <>
      <DialogContainer />
      <ConvertImageToEquationDialog
        image={image}
        forMathMode
        onInsert={onInsert}
        onImage={() => undefined}
        onClose={() => {}}
      />
    </>,
  );
  // React draws after render has returned, so the buttons have to be awaited before a test can use
  // them.
  await vi.waitFor(() => expect(getButton("Insert as image")).toBeDefined());
  return onInsert;
}

test("an image is cropped, read anew and inserted as an equation", async () => {
  const onInsert = await open(await createImage(80, 40));
  await vi.waitFor(() => expect(getButton("Convert to equation")?.disabled).toBe(false));
  getButton("Convert to equation")?.click();
  const preview = () => getControl("Recognized equation preview")?.textContent;
  await vi.waitFor(() => expect(preview()).toMatch(/80.*40/s));
  const handle = getControl("Resize crop right");
  // React listens at its root, so the event has to bubble to be noticed. This key takes 10 pixels
  // off the right side: the width goes from 80 to 70 and the height stays 40.
  handle?.dispatchEvent(
    new KeyboardEvent("keydown", { key: "ArrowLeft", shiftKey: true, bubbles: true }),
  );
  // The old equation must not be insertable while the new crop is being read. Without this wait,
  // the later check for an enabled button could pass on the old result.
  await vi.waitFor(() => expect(getButton("Insert equation")?.disabled).toBe(true));
  await vi.waitFor(() => expect(preview()).toMatch(/70.*40/s));
  await vi.waitFor(() => expect(getButton("Insert equation")?.disabled).toBe(false));
  getButton("Insert equation")?.click();
  // JSON doubles the backslash, so the text to look for has two of them.
  expect(JSON.stringify(onInsert.mock.lastCall)).toContain("\\\\frac");
});

test("without settings the user learns why no equation can be made", async () => {
  // Has to come before the dialog opens, as it replaces the settings that beforeEach put in place.
  loadSettings.mockResolvedValue(undefined);
  await open(await createImage(8, 4));
  await vi.waitFor(() => expect(document.body.textContent).toContain("isn't set up"));
  expect(getButton("Convert to equation")?.disabled).toBe(true);
});
