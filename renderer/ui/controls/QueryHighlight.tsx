import { createElement, Fragment } from "react";

/** The text with every occurrence of the query marked, whatever its case. */
export function QueryHighlight({ text, query }: { text: string; query?: string }) {
  if (!query) return text;
  const literal = query.replace(/[\\^$.*+?()[\]{}|]/g, "\\$&");
  // Splitting by a group keeps the occurrences, at the odd places.
  const parts = text.split(new RegExp(`(${literal})`, "giu"));
  const marked = parts.map((part, index) =>
    // biome-ignore lint/correctness/useJsxKeyInIterable: handed on one by one below
    index % 2 ? <mark className="ui-mark">{part}</mark> : part,
  );
  return createElement(Fragment, null, ...marked);
}
