// What is computed beside the page arrives in the document: the workers, their files and what the
// host serves them only meet in the built application.
import { afterAll, beforeAll, test } from "vitest";
import type { Application } from "../main/application.ts";
import { createUserFolder, startBuilt, waitUntil } from "./builtApplication.ts";
import { pressControl, pressKey, typeText } from "./keyboard.ts";
import { sendMouse } from "./mouse.ts";

const user = createUserFolder();
let application: Application;
beforeAll(async () => {
  application = await startBuilt();
  await waitFor("!!document.querySelector('math-type textarea')");
});
afterAll(async () => {
  await application.stop();
  user.remove();
});

const waitFor = (script: string) => waitUntil(application, script);

test("computer algebra solves an equation of the document", async () => {
  await pressControl(application, "a");
  await pressKey(application, "Delete", 0);
  await typeText(application, "$x^2-5x+6=0\\cas-dialog");
  await waitFor("!!document.querySelector('.auto-complete-content')");
  await pressKey(application, "Enter", 0);
  await sendMouse(
    application,
    "click",
    `[...document.querySelectorAll(".cas-suggestions button")]
      .find((button) => button.innerText.startsWith("Solve"))`,
  );
  await waitFor(`document.querySelector("math-type").textContent.includes("x=2,3")`);
});
