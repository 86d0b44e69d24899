import { vi } from "vitest";

// A busy machine takes longer than the second that these wait by themselves.
const { waitFor, waitUntil } = vi;
const patient = (options?: number | object) =>
  typeof options === "number" ? options : { timeout: 15_000, ...options };
vi.waitFor = (callback, options) => waitFor(callback, patient(options));
vi.waitUntil = (callback, options) => waitUntil(callback, patient(options));

// Formulas are as wide as in the application, whatever fonts the machine has.
const sheet = document.createElement("link");
const sheetLoaded = new Promise((resolve) => sheet.addEventListener("load", resolve));
document.head.append(Object.assign(sheet, { rel: "stylesheet", href: "/fonts/fonts.css" }));
await sheetLoaded;
const faces = [...document.fonts].filter(({ family }) => family.includes("Asana"));
await Promise.all(faces.map((face) => face.load()));
