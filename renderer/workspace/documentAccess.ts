/*
 * Decides from a document's own marks and the environment whether it can be written. The checks
 * run in order and the first that applies settles the answer, so their order is part of the rule.
 */
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import type { DocumentInfo, LoadedDocument } from "../model/records/storeTypes.ts";

type Accessed = Pick<
  LoadedDocument | DocumentInfo,
  "colInfo" | "historyInfo" | "ltiContext" | "notOwner" | "writeable"
>;

const readonlyCourseTypes = ["ins-sdoc-original", "submit-doc-current-std", "original-submit-doc"];

/** The one rule that says whether a document may be edited and saved. */
export const documentAccess = {
  isDocumentWriteable(document: Accessed | null | undefined): boolean {
    if (!document || appEnvironment.isEmbedded()) return false;
    const { colInfo, historyInfo, ltiContext, notOwner, writeable } = document;
    // Collection info outranks history, course type and ownership, so it must be asked first.
    if (colInfo) return !!colInfo.writeable;
    if (historyInfo) return false;
    if (ltiContext && readonlyCourseTypes.includes(ltiContext.type)) return false;
    return !notOwner || !!writeable;
  },

  isDocumentReadonly: (document: Accessed | null | undefined): boolean =>
    !documentAccess.isDocumentWriteable(document),
};
