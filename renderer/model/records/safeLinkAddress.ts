/**
 * What a link of a document opens: an http, https or mailto address. Links come with documents of
 * strangers, so every other scheme gives nothing. The text itself is stored as typed.
 */
export function safeLinkAddress(text: string | undefined): string | undefined {
  const typed = text?.trim();
  if (!typed) return undefined;
  try {
    const url = new URL(withScheme(typed));
    return ["http:", "https:", "mailto:"].includes(url.protocol) ? url.href : undefined;
  } catch {
    return undefined;
  }
}

function withScheme(typed: string): string {
  // "example.org:8080" has a port and no scheme.
  if (/^[a-z][a-z0-9+.-]*:(?!\d+([/?#]|$))/i.test(typed)) return typed;
  if (/^[^\s/@:]+@[^\s/@:]+$/.test(typed)) return `mailto:${typed}`;
  return `https://${typed.replace(/^\/+/, "")}`;
}
