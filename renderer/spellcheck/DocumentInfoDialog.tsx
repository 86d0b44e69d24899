/*
 * Draws the figures of a document as a dialog of titled sections. What appears is laid down in a
 * constant table whose rows name a member of the data, and render walks through that table. The
 * component keeps no state: the owner decides when it is shown, passes the figures in once they
 * are counted and handles closing.
 */
import { Component, Fragment, type ReactNode } from "react";
import { Button } from "../ui/controls/Button.tsx";
import { InfoIconTooltip } from "../ui/controls/InfoIconTooltip.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import "./DocLangElementCountingInfo.css";
import type { DocumentInfoCounts } from "./types.ts";

/**
 * The worker's counts with two members that whoever opens the dialog adds: the lines are measured
 * on the page and the language comes from the settings, not from the count.
 */
export interface FullDocumentInfo extends DocumentInfoCounts {
  /** Rows on the page. */
  readonly lines: number;
  /** As the user reads it. */
  readonly language: string;
}

interface DocumentInfoDialogProps {
  /** Absent while it is still being counted. */
  readonly data: FullDocumentInfo | undefined;
  /** Opens the settings with the language; absent in a document that is only read. */
  readonly onRequestPageSettings?: (() => void) | undefined;
  readonly onClose: () => void;
}

/**
 * Typing the member as a key of the data makes a misspelt or removed member a compile error. The
 * hint is optional, and a row without one gets no info icon.
 */
type Row = readonly [label: string, member: keyof FullDocumentInfo, hint?: string];

/**
 * The order here is the order on screen. Titles and members also serve as React keys, so a title
 * must be unique in the table and a member within its section. Backslashes are doubled for the
 * string literal: "\\frac" is shown as \frac.
 */
const sections: readonly (readonly [title: string, rows: readonly Row[]])[] = [
  [
    "Text Mode",
    [
      [
        "Words",
        "words",
        "A Word is separated by whitespaces, tabs, ..., not counting words in \\diagram",
      ],
      ["Characters", "chars"],
      ["All Characters", "charsAll", "All Characters including whitespaces, tabs, ..."],
      ["Lines", "lines", "NOT counting inside \\table, \\theorem"],
      [
        "Line Breaks",
        "lineBreaks",
        "A Line Break is separated by explicit new line character (by press Enter), NOT couting inside \\table, \\theorem",
      ],
    ],
  ],
  [
    "Math Mode",
    [
      ["Math", "mathSections", "All Math Sections: inline-math, math-container, align, ..."],
      ["Inline Math", "inlineMath"],
      ["Fractions", "mathFractions", "Count on \\frac, \\dfrac, \\cfrac, \\tfrac"],
      ["Square Roots", "mathSqrts", "Count on \\sqrt"],
      ["Powers", "mathPowers", "Count on \\power, \\power-index"],
      ["Vectors", "mathVectors", "Count on \\vec, \\overrightarrow"],
      ["Matrices", "mathMatrices", "Count on \\matrix \\smallmatrix"],
    ],
  ],
  ["Others", [["Spell check language:", "language"]]],
];

/**
 * Fetched once for the module, so each render uses the same component type; React would unmount
 * the contents and build them again if the type changed between renders.
 */
const InfoLayer = modalService.getModalDialog();

/** Everything that is counted in a document. */
export class DocumentInfoDialog extends Component<DocumentInfoDialogProps> {
  override render(): ReactNode {
    // Until data arrives the frame shows progress and the rows are already laid out, with 0 for
    // the counts and "None" for the language. The ?? replaces only missing values, so a real count
    // of 0 or an empty string is shown as it is. The button for changing the language appears on
    // the language row alone, and only when a handler was passed.
    const { data, onClose, onRequestPageSettings } = this.props;
    return (
      <InfoLayer show>
        <DialogFrame
          show
          title="Document information"
          size="medium"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), minHeight: 150, maxWidth: "95vw" }}
          showOk={false}
          cancelLabel="Close"
          centerButtons
          isProgressing={!data}
          preventDisableButtonOnProgressing
          onCancel={onClose}
        >
          <div className="document-info">
            {sections.map(([title, rows]) => (
              <Fragment key={title}>
                <h3>{title}</h3>
                {rows.map(([label, member, hint]) => (
                  <div key={member} className="document-info-row">
                    <span>{label}</span>
                    <span>{data?.[member] ?? (member === "language" ? "None" : 0)}</span>
                    {hint && <InfoIconTooltip msg={hint} label={`${label} information`} />}
                    {member === "language" && onRequestPageSettings && (
                      <Button onClick={onRequestPageSettings}>Change</Button>
                    )}
                  </div>
                ))}
              </Fragment>
            ))}
          </div>
        </DialogFrame>
      </InfoLayer>
    );
  }
}
