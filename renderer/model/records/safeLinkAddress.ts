/**
 * What a link of a document opens: an http, https or mailto address. Links come with documents of
 * strangers, so every other scheme gives nothing. The text itself is stored as typed.
 */
export function safeLinkAddress(text: string | undefined): string | undefined {
  const typed = text?.trim();
  if (!typed) return undefined;
  try {
    const url = new URL(withScheme(typed));
    // Words with blanks between them are no host, though the browser would make one of them.
    if (url.hostname.includes("%")) return undefined;
    return ["http:", "https:", "mailto:"].includes(url.protocol) ? url.href : undefined;
  } catch {
    return undefined;
  }
}

/** Whether it can be an address, if only for another program. A word alone is the text of the link
 * rather than a host. */
export const isLinkAddress = (text: string): boolean =>
  hasScheme(text.trim()) || (/[.:/]|^\s*localhost\s*$/i.test(text) && !!safeLinkAddress(text));

/** "example.org:8080" has a port and no scheme. */
const hasScheme = (typed: string) => /^[a-z][a-z0-9+.-]*:(?!\d+([/?#]|$))/i.test(typed);

function withScheme(typed: string): string {
  if (hasScheme(typed)) return typed;
  if (/^[^\s/@:]+@[^\s/@:]+$/.test(typed)) return `mailto:${typed}`;
  return `https://${typed.replace(/^\/+/, "")}`;
}
