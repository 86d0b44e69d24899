import { appEnvironment } from "../../model/environment/appEnvironment.ts";

interface KeyPress {
  readonly key: string;
  readonly altKey: boolean;
  readonly ctrlKey: boolean;
  readonly metaKey: boolean;
  getModifierState?(name: string): boolean;
}

/** Whether a key writes a sign, and gives no command. AltGr and the Option of a Mac only choose which
 * one: many keyboards have the backslash and the braces there. */
export function writesSign(event: KeyPress): boolean {
  if ([...event.key].length !== 1) return false;
  const isAlt = event.altKey && !appEnvironment.isMac();
  return event.getModifierState?.("AltGraph") || !(event.ctrlKey || event.metaKey || isAlt);
}
