/*
 * Draws a heading's number with a gap on the side facing the words: right padding in left-to-right
 * text, left padding in right-to-left. The gap comes from the page's settings for that heading
 * level, and double clicks on the number go to a shared handler.
 */
import type { CSSProperties, ReactNode } from "react";
import type { PageSection, TextDirection } from "../../model/records/types.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { lineClassBuilder } from "./lineClassBuilder.ts";

interface SectionPrefixProps {
  readonly text: string;
  readonly level: number;
  readonly pageSection: PageSection | undefined;
  readonly direction: TextDirection;
  /** That of its words, where they were formatted as a whole. */
  readonly style: CSSProperties | undefined;
}

/** The number of a section heading. */
export function SectionPrefix(props: SectionPrefixProps): ReactNode {
  const { direction, level, pageSection, style, text } = props;
  const settings = lineClassBuilder.getSectionLevel(level, pageSection);
  // A configured 0 is kept, since ?? passes over only null and undefined. Without a setting, level
  // 1 gets 0.25em, and a level outside 0 to 2 gets 0.5em.
  const gap = `${settings.paddingLeft ?? [0.5, 0.25, 0][level] ?? 0.5}em`;
  const isRtl = direction === "rtl";
  return (
    <prefix
      style={{
        ...style,
        textAlign: isRtl ? "right" : "left",
        [isRtl ? "paddingLeft" : "paddingRight"]: gap,
      }}
      onDoubleClick={pointerEvents.onDoubleClickStopPropagation}
    >
      {text}
    </prefix>
  );
}
