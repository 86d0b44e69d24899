/*
 * Plays the account dialogs through in a browser, from the button press to the request and back. A
 * fake transport collects the requests, and each test answers or drops them by hand, which fixes
 * the order of events. Reloading is replaced by a spy, so a new page is imitated by rendering the
 * section again with the other isAnonymous.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { installFakeTransport } from "../services/fakeTransport.ts";
import { renderForTest } from "../ui/dom/renderForTest.tsx";
import { AccountSection } from "./AccountSection.tsx";
import { pageReload } from "./pageReload.ts";

let transport: ReturnType<typeof installFakeTransport>;
let reload: ReturnType<typeof vi.spyOn>;

// Vitest runs the returned function after each test, so the spy and its count of calls start
// afresh in the next one.
beforeEach(() => {
  transport = installFakeTransport();
  // A real reload would take the running test away with the page.
  reload = vi.spyOn(pageReload, "now").mockImplementation(() => {});
  return () => {
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
  };
});

/**
 * The key changes with isAnonymous, so React mounts a new section and no open dialog is carried
 * over from the signed-in to the signed-out page or back.
 */
function renderSection(isAnonymous: boolean, saveAllWork = async () => {}) {
  const draw = renderForTest(
    <AccountSection
      key={String(isAnonymous)}
      isAnonymous={isAnonymous}
      userDetail={{ displayName: "Ada", userNetworkType: "github" }}
      requestSaveDocument={() => {}}
      saveAllWork={saveAllWork}
    />,
  );
  onTestFinished(() => draw(null));
}

const button = (name: string) => page.getByRole("button", { name, exact: true });
/**
 * Takes the first element in the document with this name attribute, whichever dialog it belongs
 * to.
 */
const fill = (name: string, text: string) =>
  userEvent.fill(document.querySelector(`[name="${name}"]`) as Element, text);

test("a refused login says so, and an accepted one loads the page anew", async () => {
  renderSection(true);
  await button("Login").click();
  await fill("email", "ada@example.org");
  await fill("password", "wrong");
  await userEvent.keyboard("{Enter}");
  await transport.find("/api/up/login").answer({ message: "No such user" }, 422);
  await expect.element(page.getByRole("alert")).toHaveTextContent("Wrong Email/password");
  // The second Enter below also shows that the refusal ended the progress, since a form in
  // progress ignores a submit.
  expect(reload).not.toHaveBeenCalled();

  await fill("password", "right");
  await userEvent.keyboard("{Enter}");
  const request = transport.find("/api/up/login");
  expect(JSON.parse(request.body ?? "")).toEqual({ email: "ada@example.org", password: "right" });
  await request.answer("");
  await expect.poll(() => reload.mock.calls.length).toBe(1);
});

test("a token is mailed once in 30 seconds, and by each new form", async () => {
  renderSection(true);
  const openForm = async () => {
    await button("Register a new Account?").click();
    await fill("email", "ada@example.org");
    await button("Get").click();
  };
  await button("Login").click();
  await openForm();
  // Falls within the interval of the request that openForm has just made, so it brings the message
  // and no second request.
  await button("Get").click();
  await expect
    .element(page.getByRole("alert"))
    .toHaveTextContent("Please wait 30 seconds, before getting Token again");
  expect(transport.requests.map(({ body }) => body)).toEqual(["ada@example.org"]);
  await button("Back to login").click();
  await expect.element(page.getByRole("alert")).not.toBeInTheDocument();
  // Going back unmounted the form and its waiting time with it, so the same address is sent a
  // second time without delay.
  await openForm();
  expect(transport.requests).toHaveLength(2);

  await transport.find("-token-email").drop();
  await expect
    .element(page.getByRole("alert"))
    .toHaveTextContent("Connection error, the token could not be sent");
  await expect.element(page.getByRole("status")).not.toBeInTheDocument();
  // Less than 30 seconds have passed, but the lost connection has cleared the waiting time. The
  // refusal with 404 that follows must leave the notice standing, as if the address were known.
  await button("Get").click();
  await transport.find("-token-email").answer("No such user", 404);
  await expect.element(page.getByRole("status")).toBeInTheDocument();
});

test("an account goes with a token that the signed-out page shows and no storage tells", async () => {
  // Read by the callback at each call, so saving can start to succeed without rendering again.
  let canSave = false;
  renderSection(false, async () => {
    if (!canSave) throw new Error("A document could not be saved");
  });
  const openDeletion = async () => {
    await button("Ada").click();
    await button("Account Info").click();
    await transport.find("/api/up/account-info").answer({ name: "Ada", network: "github" });
    await button("Initiate Account Deletion").click();
  };
  await openDeletion();
  // The first mode is preselected, so Next leads straight to the confirmation of the token
  // request.
  await button("Next").click();
  // With the session the unsaved work would be gone.
  await button("Confirm").click();
  await expect.element(page.getByRole("alert")).toHaveTextContent("A document could not be saved");
  canSave = true;
  await button("Confirm").click();
  // The account info and the token request. The confirmation that failed on saving must not have
  // sent anything, or there would be three.
  await expect.poll(() => transport.requests.length).toBe(2);
  await transport.find("/request-delete-account").answer({ token: "secret-token" });
  await expect.poll(() => reload.mock.calls.length).toBe(1);
  // Spreading copies the stored entries into a plain object, so that one search covers the keys
  // and values of both storages.
  expect(JSON.stringify({ ...localStorage, ...sessionStorage })).not.toContain("secret-token");

  renderSection(true);
  await expect.element(page.getByLabelText("Account deletion token")).toHaveValue("secret-token");

  renderSection(false);
  await openDeletion();
  // Counted from 0, so this is the second choice, deleting with a token.
  await page.getByRole("radio").nth(1).click();
  await button("Next").click();
  // The blank and the line break imitate careless copying; the request below must hold the token
  // without them.
  await page.getByLabelText("Account deletion token").fill(" secret-token\n");
  await button("Next").click();
  await button("Confirm").click();
  const request = transport.find("/delete-account");
  expect(request.body).toBe('{"token":"secret-token"}');
  await request.answer("");
  // The spy has counted since the start of the test: one reload for the token request, one for the
  // deletion.
  await expect.poll(() => reload.mock.calls.length).toBe(2);

  renderSection(true);
  await expect.element(page.getByText("Account Deletion Completed")).toBeVisible();
  await page.getByText("Close", { exact: true }).click();
  // The notice of the completed deletion has been closed, so a further signed-out page must not
  // show it again.
  renderSection(true);
  await expect.element(button("Login")).toBeVisible();
  await expect.element(page.getByRole("dialog")).not.toBeInTheDocument();
});
