// Joins pieces of LaTeX so that each stands on lines of its own.

export function addNewLineStrAtEnd(text: string, end: string): string {
  return text === "" || text.endsWith("\n") ? text + end : `${text}\n${end}`;
}

export function surroundByLine(text: string, begin: string, end: string): string {
  const closed = addNewLineStrAtEnd(text, end);
  return text !== "" && closed.startsWith("\n") ? begin + closed : `${begin}\n${closed}`;
}
