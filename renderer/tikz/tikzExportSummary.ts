/*
 * Holds the empty summary to which the counts of an export are added, and turns such counts into
 * sentences for the user. One description tells what is absent from the picture or must be
 * supplied with it, the other how far an editable picture kept to fixed paths. A missing summary
 * is read as one of zeros.
 */
import type { LineLook } from "../diagram/types.ts";
import type { TikzExportSummary } from "./types.ts";

/**
 * The plural is given where adding an "s" isn't enough: 1 gives "1 plot is", 2 gives "2 plots
 * are".
 */
const count = (amount: number, noun: string, nouns = `${noun}s`): string =>
  `${amount} ${amount === 1 ? noun : nouns}`;

/** Sentences about a picture for the export dialog. */
export const tikzExportSummary = {
  createEmptySummary: (): TikzExportSummary => ({
    nativeShapes: 0,
    pathShapes: 0,
    fixedFrames: 0,
    attachedConnections: 0,
    pathConnections: 0,
    nativeArrows: 0,
    plots: 0,
    images: 0,
    omitted: 0,
    assets: [],
    nodes: [],
  }),

  // A line that doesn't mention an end has no tip there.
  hasArrowTips: ({ head = "no", tail = "no" }: LineLook): boolean => head !== "no" || tail !== "no",

  /** What the picture lacks. */
  describeSummary(summary: TikzExportSummary | undefined): string {
    const { images = 0, omitted = 0, plots = 0 } = summary ?? {};
    // A count of zero makes its whole expression 0, which `join` drops, so no sentence speaks of
    // "0 plots".
    return join(
      plots && `${count(plots, "plot is", "plots are")} omitted from this export.`,
      images &&
        `${count(images, "image is referenced as an external file", "images are referenced as external files")}; ` +
          `include ${images === 1 ? "it" : "them"} with your LaTeX document.`,
      omitted && `${count(omitted, "object")} could not be exported.`,
    );
  },

  describeEditableOutput(summary: TikzExportSummary | undefined): string {
    const {
      attachedConnections = 0,
      fixedFrames = 0,
      nativeArrows,
      pathConnections = 0,
      pathShapes = 0,
    } = summary ?? {};
    return join(
      "Uses named points and reusable styles.",
      attachedConnections &&
        `${count(attachedConnections, "connection follows its text nodes", "connections follow their text nodes")}.`,
      pathShapes && `${count(pathShapes, "shape keeps", "shapes keep")} canvas paths.`,
      pathConnections &&
        `${count(pathConnections, "connection keeps", "connections keep")} fixed paths.`,
      fixedFrames &&
        `${count(fixedFrames, "text frame keeps its", "text frames keep their")} original outline.`,
      nativeArrows && "Native arrow tips may look different.",
    );
  },
};

const join = (...sentences: readonly (string | 0 | undefined)[]): string =>
  sentences.filter(Boolean).join(" ");
