/*
 * Hands web addresses, mail addresses and folders to the program that the platform has for opening
 * things. Both exported functions check their target first and then share one launcher, which
 * settles as soon as the program has started or failed to start, not when it ends.
 */
import { spawn } from "node:child_process";
import { statSync } from "node:fs";
import { log } from "../log.ts";

const openers: Partial<Record<NodeJS.Platform, readonly [string, ...string[]]>> = {
  darwin: ["open"],
  win32: ["rundll32", "url.dll,FileProtocolHandler"],
};

/** Documents of strangers hold links: no other kind of address reaches the system. */
export async function openExternal(address: string) {
  const { protocol, href } = new URL(address);
  if (!["http:", "https:", "mailto:"].includes(protocol)) {
    throw new Error(`Addresses of the kind "${protocol}" are not opened.`);
  }
  await open(href);
}

export async function openFolder(path: string) {
  // A missing path gives undefined instead of an exception, so it ends in the same error as a path
  // to a file.
  if (!statSync(path, { throwIfNoEntry: false })?.isDirectory()) {
    throw new Error(`The folder ${path} does not exist.`);
  }
  await open(path);
}

function open(target: string): Promise<void> {
  const [program, ...args] = openers[process.platform] ?? ["xdg-open"];
  log.verbose("Opening with the system: ", target);
  return new Promise((resolve, reject) => {
    // It may stay for as long as what it opened.
    const child = spawn(program, [...args, target], { stdio: "ignore", detached: true });
    child.once("spawn", resolve);
    child.once("error", () =>
      reject(new Error(`${program} is not installed, which opens addresses and folders.`)),
    );
    // Lets the host exit while the opened program is still running.
    child.unref();
  });
}
