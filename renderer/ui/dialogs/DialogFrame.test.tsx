/*
 * Checks DialogFrame in a real browser, together with the modal layers, the focus trap and the key
 * handling around it. Owner stacks a question over a settings dialog and removes each when it
 * reports closing, which the tests of Escape, Tab and redrawing build on. The others draw a frame
 * directly and look at its callbacks, its width, a content that throws, and the register of
 * waiting changes.
 */
import { Component } from "react";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { GroupedItemGrid } from "../controls/GroupedItemGrid.tsx";
import { InfoIconTooltip } from "../controls/InfoIconTooltip.tsx";
import { SelectBox } from "../controls/SelectBox.tsx";
import { keydownStack } from "../dom/keydownStack.ts";
import { renderForTest } from "../dom/renderForTest.tsx";
import { DialogFrame } from "./DialogFrame.tsx";
import { modalService } from "./modalService.tsx";
import { waitingChanges } from "./waitingChanges.ts";

const paper = [
  { key: "a4", value: "A4" },
  { key: "a5", value: "A5" },
];

type Open = "settings" | "question";

/** A dialog over a dialog, each removed by its owner when it reports that it closes. */
class Owner extends Component<{ label?: string }, { open: Open[] }> {
  override state: { open: Open[] } = { open: [] };
  /**
   * Both layers are taken once per owner. A different component type at a redraw would make React
   * build the dialog anew and empty its input.
   */
  private readonly Settings = modalService.getModalDialog();
  private readonly Question = modalService.getModalDialog();

  private close(name: Open) {
    // Takes out one name only, so closing the question leaves the settings open.
    this.setState(({ open }) => ({ open: open.filter((other) => other !== name) }));
  }

  override render() {
    const { open } = this.state;
    return (
      <>
        <button type="button" onClick={() => this.setState({ open: ["settings"] })}>
          Open
        </button>
        <this.Settings show={open.includes("settings")}>
          <DialogFrame show title="Settings" onClose={() => this.close("settings")}>
            <label>
              {this.props.label ?? "Name"} <input />
            </label>
            <SelectBox ariaLabel="Paper" data={paper} />
            <InfoIconTooltip msg="A hint" />
            <button type="button" onClick={() => this.setState({ open: ["settings", "question"] })}>
              Ask
            </button>
          </DialogFrame>
        </this.Settings>
        <this.Question show={open.includes("question")}>
          <DialogFrame
            show
            title="Question"
            initialFocus="cancel"
            onClose={() => this.close("question")}
          />
        </this.Question>
      </>
    );
  }
}

const dialogs = () => [...document.querySelectorAll("[role=dialog]")];
const button = (name: string) => page.getByRole("button", { name, exact: true });

test("one Escape closes exactly one thing, and the focus goes back where it was", async () => {
  const below = vi.fn();
  // Stands for a handler of the page that was there before the dialogs; none of the four Escapes
  // below may get through to it.
  keydownStack.stack(below);
  renderForTest(<Owner />);
  await button("Open").click();
  await button("Ask").click();
  expect(dialogs()).toHaveLength(2);

  await userEvent.keyboard("{Escape}");
  expect(dialogs()).toHaveLength(1);
  // The question was opened from this button, so the focus returns into the lower dialog and not
  // to the page.
  expect(document.activeElement?.textContent).toBe("Ask");

  await page.getByRole("combobox").click();
  await expect.element(page.getByRole("listbox")).toBeVisible();
  // The open list uses up this Escape, and the dialog around it has to stay.
  await userEvent.keyboard("{Escape}");
  await expect.element(page.getByRole("listbox")).not.toBeInTheDocument();
  expect(dialogs()).toHaveLength(1);

  // Focus alone opens the tooltip, which then is the next thing for Escape to close.
  button("More information").element().focus();
  await expect.element(page.getByRole("tooltip")).toBeVisible();
  await userEvent.keyboard("{Escape}");
  await expect.element(page.getByRole("tooltip")).not.toBeInTheDocument();
  expect(dialogs()).toHaveLength(1);

  await userEvent.keyboard("{Escape}");
  expect(dialogs()).toHaveLength(0);
  expect(document.activeElement?.textContent).toBe("Open");

  expect(below).not.toHaveBeenCalled();
  // The stack is shared by the whole page, so a handler left in it would hear the keys of later
  // tests.
  keydownStack.remove(below);
});

test("Tab stays inside the upper dialog", async () => {
  renderForTest(<Owner />);
  await button("Open").click();
  await button("Ask").click();
  const visited = [document.activeElement?.textContent];
  for (let i = 0; i < 3; i++) {
    await userEvent.keyboard("{Tab}");
    const { activeElement } = document;
    // The close mark holds just an icon, so its aria-label is what tells it apart; the footer
    // buttons go by their text.
    visited.push(activeElement?.getAttribute("aria-label") ?? activeElement?.textContent);
  }
  // Starts on Cancel because of initialFocus. After OK, the last control, Tab wraps to the close
  // mark at the top and comes round to Cancel.
  expect(visited).toEqual(["Cancel", "OK", "Close", "Cancel"]);

  // Focus set by script on the page behind is brought back into the upper dialog as well.
  button("Open").element().focus();
  expect(document.activeElement?.textContent).toBe("Cancel");
});

test("a list goes on to hear its keys after a press on the title", async () => {
  const onSelect = vi.fn();
  const group = { name: "all", items: ["first", "second"] };
  renderForTest(
    <DialogFrame show title="Choose">
      <GroupedItemGrid
        groups={[group]}
        selected={{ group, item: "first" }}
        onSelect={({ item }) => onSelect(item)}
        onCommit={() => {}}
        renderItem={(item) => item}
        numberOfItemsPerLine={1}
      />
    </DialogFrame>,
  );
  // A press on plain text in the header would leave the focus on the box, the nearest element with
  // a tabindex, and the list would then miss ArrowDown.
  await userEvent.click(page.getByText("Choose"));
  await expect.element(page.getByRole("listbox")).toHaveFocus();
  await userEvent.keyboard("{ArrowDown}");
  expect(onSelect).toHaveBeenCalledExactlyOnceWith("second");
});

test("a dialog keeps what was typed while its owner redraws", async () => {
  const draw = renderForTest(<Owner />);
  await button("Open").click();
  await page.getByLabelText("Name").fill("Notes");
  // Only the label text changes. The input holds its own value, so "Notes" survives only if React
  // keeps the same element.
  draw(<Owner label="Title" />);
  await expect.element(page.getByLabelText("Title")).toHaveValue("Notes");
});

test.each([
  ["the close mark", { onCancel: true }, "Close"],
  ["the Cancel button", { onClose: true }, "Cancel"],
])("%s falls back to the other callback", async (_name, given, label) => {
  const report = vi.fn();
  // The table gives just the names of the callbacks; each becomes the same mock, so { onCancel:
  // true } turns into { onCancel: report }.
  const callbacks = Object.fromEntries(Object.keys(given).map((name) => [name, report]));
  renderForTest(<DialogFrame show title="Export" {...callbacks} />);
  await button(label).click();
  expect(report).toHaveBeenCalledOnce();
});

test("the box keeps its distance to a narrow window", async () => {
  await page.viewport(400, 500);
  renderForTest(<DialogFrame show title="Export" size="small" style={{ width: 450 }} />);
  // The 450 asked for doesn't fit into a window of 400, so the box ends 24 short of the window's
  // width.
  expect(dialogs()[0]?.getBoundingClientRect().width).toBe(376);
});

function Broken(): never {
  throw new Error("Broken");
}

test("a dialog that can't be drawn says so once, and the page stays", async () => {
  // React logs an error thrown while drawing; silenced here, since this one is intended.
  const quiet = vi.spyOn(console, "error").mockImplementation(() => {});
  const Layer = modalService.getModalDialog();
  const view = () => (
    <>
      <p>Document</p>
      <Layer show>
        <Broken />
      </Layer>
    </>
  );
  const draw = renderForTest(view());
  await expect.element(page.getByText(/could not be shown/)).toBeVisible();
  await userEvent.keyboard("{Escape}");
  // Its owner knows nothing of that.
  draw(view());
  // The owner still passes show, yet the message that was dismissed must not come back with the
  // redraw.
  expect(dialogs()).toHaveLength(0);
  await expect.element(page.getByText("Document")).toBeVisible();
  quiet.mockRestore();
});

test("what is written in dialogs outlives Escape, is named at the end, and can be confirmed", async () => {
  const confirmed: string[] = [];
  let text = "";
  // Both callbacks write into confirmed, so a dialog closed by Escape would show up there as
  // "Source closed".
  const frame = (title: string, hasChanges: () => boolean) => (
    <DialogFrame
      show
      title={title}
      hasChanges={hasChanges}
      onOk={() => {
        confirmed.push(title);
        // Each OK fails, which shows that one refusal doesn't keep confirmAll from the next
        // dialog.
        throw new Error("refused");
      }}
      onCancel={() => confirmed.push(`${title} closed`)}
    />
  );
  // The lower one changes by what the upper one hands down.
  renderForTest(
    <>
      {frame("Sources", () => confirmed.includes("Source"))}
      {frame("Source", () => text !== "" && confirmed.length === 0)}
    </>,
  );
  // Nothing is written and nothing confirmed yet, so neither dialog reports changes.
  expect(waitingChanges.getTitles()).toEqual([]);
  text = "written";
  // The upper dialog has changes now, so Escape must leave it open.
  await userEvent.keyboard("{Escape}");
  expect(waitingChanges.getTitles()).toEqual(["Source"]);
  await waitingChanges.confirmAll();
  // The upper one goes first. Its OK makes the lower one report changes, which were not there when
  // the titles were read, and that one is confirmed too.
  expect(confirmed).toEqual(["Source", "Sources"]);
});
