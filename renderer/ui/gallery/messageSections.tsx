/*
 * Builds the gallery's samples of notes, progress displays, collapsible sections and search
 * highlighting. Nearly everything here is fixed markup that shows one state per element. Only the
 * two collapsible views are live: each sits in its own `Try`, so opening one doesn't close the
 * other.
 */
import { Button } from "../controls/Button.tsx";
import { CollapsibleView } from "../controls/CollapsibleView.tsx";
import { ProgressIndicator } from "../controls/ProgressIndicator.tsx";
import { QueryHighlight } from "../controls/QueryHighlight.tsx";
import { SvgSpinner } from "../controls/SvgSpinner.tsx";
import { UiNote } from "../controls/UiNote.tsx";
import { DialogStatus } from "../dialogs/DialogStatus.tsx";
import { type GallerySection, Try } from "./Try.tsx";

/**
 * Progress is a fraction from 0 to 1 and its text a separate prop, so the two must be changed
 * together: 0.4 goes with "40 of 100 pages", 0.6 with "60 %". The first status is busy without a
 * fraction, for work of unknown length. The spinner is drawn inside an svg element and repeats its
 * 80 by 56 size. The highlighted text holds the query "mat" three times: at the start with a
 * capital, as a whole word, and at the start of a later word.
 */
export const messageSections: GallerySection[] = [
  {
    title: "Notes",
    content: (
      <div className="gallery-column">
        <UiNote title="Shared settings">These apply to every new document.</UiNote>
        <UiNote tone="warning" title="Unsaved changes" action={<Button compact>Save</Button>}>
          The last edit is not on disk yet.
        </UiNote>
        <UiNote tone="error">The file could not be read.</UiNote>
      </div>
    ),
  },
  {
    title: "Progress",
    content: (
      <>
        <DialogStatus busy message="Reading fonts" />
        <DialogStatus busy progress={0.4} message="40 of 100 pages" />
        <DialogStatus tone="error" message="Maximum character is 300" />
        <DialogStatus tone="warning" message="Two images are missing" />
        <DialogStatus tone="success" message="Saved" />
        <div className="gallery-row">
          <ProgressIndicator progress={0.6} text="60 %" style={{ width: 200 }} />
          <ProgressIndicator shape="circle" progress={0.6} text="60 %" style={{ width: 56 }} />
          <svg width="80" height="56" role="img" aria-label="Preview">
            <SvgSpinner width={80} height={56} />
          </svg>
        </div>
      </>
    ),
  },
  {
    title: "Sections and search",
    content: (
      <>
        <Try initial={true}>
          {(expanded, change) => (
            <CollapsibleView
              title="Margins"
              expanded={expanded}
              onExpandedChange={change}
              content="Top, bottom, left and right."
            />
          )}
        </Try>
        <Try initial={false}>
          {(expanded, change) => (
            <CollapsibleView
              title="Header and footer"
              expanded={expanded}
              onExpandedChange={change}
              content="Nothing yet."
            />
          )}
        </Try>
        <p>
          <QueryHighlight text="Matrix, mat, diagonal matrix" query="mat" />
        </p>
      </>
    ),
  },
];
