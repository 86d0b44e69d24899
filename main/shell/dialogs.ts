// The dialogs of the operating system. A browser page has none that tells a path, so the desktop's
// own small tools show them; where none is installed, the page helps out.

import { existsSync } from "node:fs";
import { homedir } from "node:os";
import { isAbsolute, resolve } from "node:path";
import type { BrowserWindow } from "./browserWindow.ts";
import { runProgram } from "./runProgram.ts";
import type { FileFilter, ShellDialogs } from "./types.ts";

/**
 * Every desktop tool looks up its arguments or script by kind, so a new kind needs an entry in all
 * four tables and its own handling in askInPage.
 */
interface Question {
  readonly kind: "openFile" | "openFolder" | "saveFile";
  readonly title: string;
  readonly defaultName: string;
  readonly filters: readonly FileFilter[];
}

/** The chosen path, null for a cancelled dialog, nothing when the tool isn't there. */
type Answer = string | null | undefined;

export function createDialogs(window: BrowserWindow): ShellDialogs {
  async function ask(question: Question): Promise<string | undefined> {
    for (const tool of [...desktopTools(), askInPage]) {
      const answer = await tool(question, window);
      // Only undefined moves on to the next tool. A null ends the search, or a user who cancels in
      // zenity would get kdialog next; the caller receives it as undefined.
      if (answer !== undefined) return answer ?? undefined;
    }
    return undefined;
  }
  return {
    openFile: (title, filters = []) => ask({ kind: "openFile", title, defaultName: "", filters }),
    openFolder: (title) => ask({ kind: "openFolder", title, defaultName: "", filters: [] }),
    saveFile: (title, defaultName, filters = []) =>
      ask({ kind: "saveFile", title, defaultName, filters }),
  };
}

/** For failures before there is a window, and without one. */
export async function showErrorBox(title: string, text: string) {
  console.error(`${title}\n${text}`);
  if (process.platform === "darwin") {
    await runProgram("osascript", ["-e", macErrorScript, title, text]);
  } else if (process.platform === "win32") {
    await runPowerShell(windowsErrorScript, { TITLE: title, TEXT: text });
  } else if (process.env.DISPLAY || process.env.WAYLAND_DISPLAY) {
    // Without "--no-markup" zenity would read an ampersand or angle bracket in the text as markup.
    const shown =
      (await runProgram("zenity", [
        "--error",
        "--no-markup",
        `--title=${title}`,
        `--text=${text}`,
      ])) ?? (await runProgram("kdialog", ["--title", title, "--error", text]));
    if (!shown) await runProgram("xmessage", [`${title}\n\n${text}`]);
  }
}

function desktopTools(): ((question: Question) => Promise<Answer>)[] {
  if (process.platform === "darwin") return [askOsascript];
  if (process.platform === "win32") return [askPowerShell];
  // The variable may hold several names with colons between them, so KDE is searched for, not
  // compared.
  const isKde = (process.env.XDG_CURRENT_DESKTOP ?? "").includes("KDE");
  return isKde ? [askKdialog, askZenity] : [askZenity, askKdialog];
}

async function askZenity({ kind, title, defaultName, filters }: Question): Promise<Answer> {
  const kinds = {
    openFile: [],
    openFolder: ["--directory"],
    saveFile: ["--save", "--confirm-overwrite", `--filename=${defaultName}`],
  };
  // A filter named Images with png and jpg becomes "--file-filter=Images | *.png *.jpg".
  const result = await runProgram("zenity", [
    "--file-selection",
    `--title=${title}`,
    ...kinds[kind],
    ...filters.map(({ name, extensions }) => `--file-filter=${name} | ${patterns(extensions)}`),
  ]);
  // A missing result passes through as undefined, which sends ask to the next tool; a result
  // without a path becomes null and ends the search.
  return result && pathOf(result.output);
}

async function askKdialog({ kind, title, defaultName, filters }: Question): Promise<Answer> {
  const filterText = filters
    .map(({ name, extensions }) => `${name} (${patterns(extensions)})`)
    .join("\n");
  // A plain name lands in the home folder, so "a.txt" gives "/home/me/a.txt"; an absolute one
  // stays as it is.
  const start = resolve(homedir(), defaultName);
  const kinds = {
    openFile: ["--getopenfilename", start, filterText],
    openFolder: ["--getexistingdirectory", start],
    saveFile: ["--getsavefilename", start, filterText],
  };
  const result = await runProgram("kdialog", ["--title", title, ...kinds[kind]]);
  return result && pathOf(result.output);
}

// Titles and names travel as arguments or in the environment, so they are never part of a script.

async function askOsascript({ kind, title, defaultName, filters }: Question): Promise<Answer> {
  const extensions = filters.flatMap((filter) => filter.extensions);
  // One "*" among the filters drops the whole list, so that files of every type can be chosen.
  const types = extensions.includes("*") ? [] : extensions;
  // The scripts read these by position: title, name, then types from item 3 on. So the name is
  // passed even to scripts that ignore it. With png and jpg the count is 4 and openFile limits the
  // types; without types it is 2 and the other branch runs.
  const args = ["-e", macScripts[kind], title, defaultName, ...types];
  const result = await runProgram("osascript", args);
  return result && pathOf(result.output);
}

/**
 * The value of the last expression is what osascript prints, and so the path gets back to
 * askOsascript. A cancelled dialog ends the script with an error and prints no path.
 */
const macScripts = {
  openFile: `on run argv
    if (count of argv) > 2 then
      POSIX path of (choose file with prompt (item 1 of argv) of type (items 3 thru -1 of argv))
    else
      POSIX path of (choose file with prompt (item 1 of argv))
    end if
  end run`,
  openFolder: `on run argv
    POSIX path of (choose folder with prompt (item 1 of argv))
  end run`,
  saveFile: `on run argv
    POSIX path of (choose file name with prompt (item 1 of argv) default name (item 2 of argv))
  end run`,
};

const macErrorScript = `on run argv
  display alert (item 1 of argv) message (item 2 of argv) as critical
end run`;

async function askPowerShell(question: Question): Promise<Answer> {
  const { kind, title, defaultName, filters } = question;
  // Windows wants names and patterns in turn between bars, with semicolons inside a pattern list:
  // "Images|*.png;*.jpg|All|*".
  const result = await runPowerShell(windowsScripts[kind], {
    TITLE: title,
    NAME: defaultName,
    FILTER: filters
      .map(({ name, extensions }) => `${name}|${patterns(extensions).replaceAll(" ", ";")}`)
      .join("|"),
  });
  return result && pathOf(result.output);
}

/**
 * Only the type is filled in here; $env:TITLE and the like have no brace after the dollar and are
 * left for PowerShell. Whatever the script prints is taken as the path, so it prints only after
 * OK.
 */
const fileDialogScript = (type: string) => `
  $dialog = New-Object System.Windows.Forms.${type}
  $dialog.Title = $env:TITLE
  $dialog.FileName = $env:NAME
  $dialog.Filter = $env:FILTER
  if ($dialog.ShowDialog($owner) -eq 'OK') { $dialog.FileName }`;

const windowsScripts = {
  openFile: fileDialogScript("OpenFileDialog"),
  saveFile: fileDialogScript("SaveFileDialog"),
  openFolder: `
  $dialog = New-Object System.Windows.Forms.FolderBrowserDialog
  $dialog.Description = $env:TITLE
  if ($dialog.ShowDialog($owner) -eq 'OK') { $dialog.SelectedPath }`,
};

const windowsErrorScript =
  "[void][System.Windows.Forms.MessageBox]::Show($owner, $env:TEXT, $env:TITLE, 'OK', 'Error')";

// Without an owner in front the dialog would open behind our window.
function runPowerShell(script: string, environment: Readonly<Record<string, string>>) {
  // This has to run before the script, which uses $owner and the Forms types.
  const prelude = `[Console]::OutputEncoding = [Text.Encoding]::UTF8
  Add-Type -AssemblyName System.Windows.Forms
  $owner = New-Object System.Windows.Forms.Form -Property @{ TopMost = $true }`;
  // Windows file dialogs need the single-threaded apartment of -STA, and -NoProfile keeps a user's
  // profile from printing text that would be taken for part of the path.
  const args = ["-NoProfile", "-STA", "-Command", `${prelude}\n${script}`];
  return runProgram("powershell.exe", args, environment);
}

// The browser's file picker gives the page a file without its path, but the host may ask for it.
// For a folder and a new file there is no such way, so their path is typed.
async function askInPage(question: Question, window: BrowserWindow): Promise<Answer> {
  const { kind, title, defaultName, filters } = question;
  if (kind === "openFile") {
    const accept = JSON.stringify(extensionList(filters));
    return (await window.pathOfFile(`(${pickFile})(${accept})`)) ?? null;
  }
  const proposal = resolve(homedir(), defaultName);
  // Put into the template, the array becomes its items with a comma between them, which are the
  // two arguments of prompt. Each is quoted first, so commas, quotes and line breaks inside them
  // do no harm.
  const texts = [`${title}\nFull path:`, proposal].map((text) => JSON.stringify(text));
  const typed = await window.evaluate(`prompt(${texts})`);
  // A cancelled prompt gives null, and a relative path such as "a.txt" counts as cancelled too.
  if (typeof typed !== "string" || !isAbsolute(typed.trim())) return null;
  const path = typed.trim();
  if (kind === "openFolder" || !existsSync(path)) return path;
  const warning = JSON.stringify(`${path} exists. Do you want to replace it?`);
  return (await window.evaluate(`confirm(${warning})`)) ? path : null;
}

// Runs in the page.
function pickFile(accept: string): Promise<File | null> {
  const input = document.createElement("input");
  input.type = "file";
  input.accept = accept;
  return new Promise((resolve) => {
    input.onchange = () => resolve(input.files?.[0] ?? null);
    // Without this the promise would stay pending after a cancel, and so would ask.
    input.oncancel = () => resolve(null);
    input.click();
  });
}

/**
 * The extensions png and jpg give ".png,.jpg", the form that the accept attribute of an input
 * takes.
 */
function extensionList(filters: readonly FileFilter[]): string {
  const extensions = filters.flatMap((filter) => filter.extensions);
  return extensions.includes("*") ? "" : extensions.map((extension) => `.${extension}`).join(",");
}

function patterns(extensions: readonly string[]): string {
  return extensions.map((extension) => (extension === "*" ? "*" : `*.${extension}`)).join(" ");
}

/**
 * Just one line end is cut, not all white space, because a file's name may end in a space.
 */
function pathOf(output: string): string | null {
  return output.replace(/\r?\n$/, "") || null;
}
