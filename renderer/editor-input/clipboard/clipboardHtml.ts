const attribute = "data-tolvane";

/** Our own format inside HTML. On Linux that reaches the next window, and other programs read the
 * words in it. */
export const clipboardHtml = {
  write(json: string, text: string): string {
    const lines = text.split("\n").map((line) => `<p>${escapeHtml(line) || "<br>"}</p>`);
    return `<div ${attribute}='${escapeHtml(json)}'>${lines.join("")}</div>`;
  },

  read(html: string): string | undefined {
    if (!html.includes(attribute)) return undefined;
    const { body } = parse(html);
    return body.querySelector(`[${attribute}]`)?.getAttribute(attribute) ?? undefined;
  },

  /** Whether there are words beside what a picture shows. */
  hasText: (html: string): boolean => html !== "" && parse(html).body.textContent.trim() !== "",
};

/** A document of its own: nothing in it loads or runs. */
const parse = (html: string) => new DOMParser().parseFromString(html, "text/html");

const entities: Readonly<Record<string, string>> = { "&": "&amp;", "<": "&lt;", "'": "&#39;" };
const escapeHtml = (text: string) => text.replace(/[&<']/g, (sign) => entities[sign] as string);
