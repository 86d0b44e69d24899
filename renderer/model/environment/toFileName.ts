/** A title as a name that every system takes, without an extension. Nothing may be left of it. */
export const toFileName = (title: string): string =>
  title
    // biome-ignore lint/suspicious/noControlCharactersInRegex: names can't hold them
    .replace(/[\\/:*?"<>|\u0000-\u001f]/g, "-")
    .replace(/[. ]+$/, "")
    .trim();
