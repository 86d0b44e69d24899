/*
 * Drives the course panels and the course menu in a real browser against a fake transport, whose
 * requests each test finds and answers by hand. What the panels ask of the application arrives at
 * a stub docking manager, which records it in actions. The transport and actions are renewed
 * before each test, while a test that needs a current document assigns current itself.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { DocumentInfo } from "../../model/records/storeTypes.ts";
import { installFakeTransport } from "../../services/fakeTransport.ts";
import { renderForTest } from "../../ui/dom/renderForTest.tsx";
import { instructorCourse } from "./instructorCourse.tsx";
import { studentCourse } from "./studentCourse.tsx";
import type { CourseDockingManager, CoursePanel, DockElementAction } from "./types.ts";

let transport: ReturnType<typeof installFakeTransport>;
const actions: DockElementAction[] = [];
let current: DocumentInfo | undefined;
const dockingManager: CourseDockingManager = {
  raiseAction: (action) => actions.push(action),
  // Reads the variable at the time of the call, so a test can change the current document after
  // rendering.
  requestCurrentDocumentInfo: () => current,
  openContainer: () => {},
};

beforeEach(() => {
  transport = installFakeTransport();
  // Emptied in place, because the docking manager and the tests share this one array.
  actions.length = 0;
  // Vitest runs a function returned from beforeEach as the cleanup after the test.
  return () => vi.unstubAllGlobals();
});

function renderPanel(panels: readonly CoursePanel[], key: string) {
  const View = panels.find((panel) => panel.key === key)?.View;
  // "none" is the id of no document in these tests, so no entry is drawn as open.
  const draw = renderForTest(View && <View dockingManager={dockingManager} selectedDocId="none" />);
  // Registered here so that the panel is taken down even when an expectation fails.
  onTestFinished(() => draw(null));
}

/**
 * Without exact, "Open" would also match a longer name such as "Open Original".
 */
const button = (name: string) => page.getByRole("button", { name, exact: true });

test("a key opens its document, the original too, and is asked for once", async () => {
  renderPanel(studentCourse.coursePanels, "insSDocs");
  // needAccessKey makes the Open button ask for a key first instead of raising the action at once.
  await transport
    .find("/api/lti/ins-sdoc")
    .answer([{ id: "copy", oid: "original", name: "Exam", needAccessKey: true }]);
  await button("Open").click();
  const input = page.getByLabelText("Access Key:");
  await input.fill("wrong");
  await userEvent.keyboard("{Enter}");
  // Success with another status than 200 is none.
  await transport.find("/copy/verify-access-key").answer("", 201);
  await expect.element(page.getByRole("alert")).toHaveTextContent("Wrong key, please try again");
  // The popup has stayed open after the wrong key, so the same field takes the second attempt.
  await input.fill("right");
  await userEvent.keyboard("{Enter}");
  await transport.find("/copy/verify-access-key").answer("");
  await expect.element(page.getByRole("dialog")).not.toBeInTheDocument();

  // No key is typed from here on: the original opens with the key accepted before, which is why
  // both expected actions carry "right".
  await button("More").click();
  await page.getByRole("menuitem", { name: "Open Original Doc" }).click();
  const session = { ownerFullname: "" };
  expect(actions).toEqual([
    {
      type: "open",
      docId: "copy",
      rq: { type: "ins-sdoc-current-std", session, accessKey: "right" },
    },
    {
      type: "open",
      docId: "original",
      rq: { type: "ins-sdoc-original", session, accessKey: "right" },
    },
  ]);
});

test("a student's list that failed is asked for again only on request", async () => {
  renderPanel(instructorCourse.coursePanels, "students");
  await transport.find("/students-overview").answer([
    { id: "s1", fullname: "Grace Hopper" },
    { id: "s2", fullname: "Emmy Noether" },
  ]);
  // Upper case on purpose: the filter ignores case, so Grace Hopper stays and Emmy Noether goes.
  await page.getByLabelText("Filter by name").fill("GRACE");
  await expect.element(button("Emmy Noether")).not.toBeInTheDocument();
  await button("Grace Hopper").click();
  await transport.find("/std-sdoc/s1").drop();
  const failure = page.getByText("Error on fetching Data, please try again");
  await expect.element(failure).toBeVisible();
  // The first click closes the row and the second opens it again. The list was only hidden, so the
  // failure is still there and the count stays at two requests: the overview and the one that was
  // dropped.
  await button("Grace Hopper").click();
  await button("Grace Hopper").click();
  await expect.element(failure).toBeVisible();
  expect(transport.requests).toHaveLength(2);
  await button("Reload").click();
  await transport.find("/std-sdoc/s1").answer([{ id: "d1", name: "Homework" }]);
  await button("Open").click();
  expect(actions).toMatchObject([
    {
      docId: "d1",
      rq: { type: "std-sdoc-current-ins", session: { ownerFullname: "Grace Hopper" } },
    },
  ]);
});

test("an answer whose ids would lead to other addresses counts as a failure", async () => {
  renderPanel(studentCourse.coursePanels, "submitDocs");
  // Put into an address, the "../" and "?" of this id would change its path and query. The
  // expected outcome is the failure text for the whole list, not a list without this entry.
  await transport
    .find("/overview")
    .answer([{ id: "../../up/delete-account?", oid: "o", name: "Trap" }]);
  await expect.element(page.getByText("Error on fetching Data, please try again")).toBeVisible();
});

test("a document is shared with the instructor, even when the dialog closes first", async () => {
  // With neither ltiRequest nor notOwner the document counts as the student's own, so the share
  // item is enabled.
  current = { id: "d1", name: "Notes", saveHandler: { save: async () => ({}) } };
  const { LtiCourseAction } = studentCourse;
  const draw = renderForTest(
    <LtiCourseAction initLtiRole="student" dockingManager={dockingManager} />,
  );
  onTestFinished(() => draw(null));
  const menu = page.getByText("Course Action");
  await menu.click();
  await page.getByRole("menuitem", { name: "Share Current Document to Instructor" }).click();
  // The dialog sends its request 200 ms after mounting. Waiting for it matters, because closing
  // earlier would clear the timer and nothing would be sent.
  await expect.poll(() => transport.requests.length).toBe(1);
  await page.getByText("Close", { exact: true }).click();
  const request = transport.find("/api/lti/std-sdoc/share");
  expect(request.body).toBe('{"docId":"d1","shared":true}');
  await request.answer("");
  // The dialog is closed by now, yet the action still has to be raised so that the rest of the
  // application learns of the sharing.
  expect(actions).toEqual([{ type: "share-to-ins", docId: "d1", shared: true }]);

  // What was opened from a panel of the course belongs to it.
  current = { ...current, ltiRequest: { type: "ins-sdoc-current-std" } };
  // The component is still the one rendered above; the item is disabled because opening the menu
  // asks for the current document again.
  await menu.click();
  await expect
    .element(page.getByRole("menuitem", { name: "Share Current Document to Instructor" }))
    .toBeDisabled();
});
