/*
 * Turns an error at the start into the text for the user: a known cause gets one plain sentence,
 * and anything else the full stack, with a request for mail if an address is set.
 */
import { appConfig } from "./appConfig.ts";
import { BrowserMissingError } from "./shell/browserProcess.ts";

const reasons: Readonly<Record<string, string>> = {
  EACCES: "can't be written",
  EROFS: "can't be written",
  ENOENT: "can't be made",
  ENOTDIR: "can't be made",
  ENOSPC: "is on a full disk",
  SQLITE_FULL: "is on a full disk",
  SQLITE_CANTOPEN: "can't be written",
};

/** What the user can mend comes without a stack. */
export function describeStartFailure(error: Error): string {
  if (error instanceof BrowserMissingError) return error.message;
  // Errors without a path of their own, as a database's may be, name the data folder instead.
  const { code = "", path = appConfig.getUserDataPath() } = error as NodeJS.ErrnoException;
  const reason = reasons[code];
  if (reason) return `The folder for settings and documents ${reason}:\n${path}`;
  const address = appConfig.getSetting("support-address");
  const request = address
    ? `Please send email to ${address} with this error for more support. \n\n `
    : "";
  return `${request}${error.message}\n${error.stack}`;
}
