/** An update from outside arrived while the editor was still working on the last change. */
export class DocumentBusyError extends Error {
  constructor() {
    super("Document is busy on Updating");
    this.name = "DocumentBusyError";
  }
}
