// What single values of a document may be. Whoever wrote it may want the page to load something, and
// the page's own host also runs the commands of the program.
import { isRecord } from "./isRecord.ts";

/** Fields that end up in styles; everything inside their records does, too. */
const styleField = /colou?rs?$|style$|^(background|borders?|boxShadow|fill|stroke)$/i;
/** Others may also be gradients and patterns. */
const plainColor = /^(color|bgColor|backgroundColor)$/;
const loadsFile = /\b(url|src|image|image-set|cross-fade|element)\s*\(|\\[^(]*\(/i;
const pictureAddress = /^(data-resources\/[\w.-]+$|data:image\/|blob:|tv:\/\/)/i;

export const foreignValues = {
  isStyleField: (field: string): boolean => styleField.test(field),

  /** False for what no view can use, and for what makes the browser load a file. */
  isUsable(field: string, value: unknown, isStyle: boolean): boolean {
    if (field === "url") {
      return typeof value === "string" ? isPictureAddress(value) : value === undefined;
    }
    if (!value) return true;
    if (field === "fontName") return typeof (isRecord(value) ? value.name : value) === "string";
    if (typeof value === "string") {
      return !isStyle || field === "hyperLink" || !loadsFile.test(value);
    }
    if (isStyle && plainColor.test(field)) return Array.isArray(value);
    return typeof value !== "number" || Number.isFinite(value);
  },
};

/** Stored pictures, pictures written out, and those of other hosts, which only the online edition
 * shows. */
function isPictureAddress(address: string): boolean {
  if (!address || pictureAddress.test(address)) return true;
  return /^https?:\/\//i.test(address) && URL.canParse(address) && !isOwnHost(new URL(address));
}

const isOwnHost = ({ hostname }: URL): boolean => /(^|\.)localhost\.?$/.test(hostname);
