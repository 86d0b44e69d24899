/*
 * Draws one caret, a row of name labels and the selection boxes for tags that share a place. The
 * first tag alone decides the position, height, caret colour and label side, while each label and
 * each selection keeps the colour of its own tag. No state is held here: the caller groups the
 * tags and decides whether the names are faded.
 */
import type { ZoomRect } from "../../editor-view/types.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import "../elements.ts";
import type { DrawnRemoteCursor } from "./remoteCursorBuilder.ts";
import { getBoxTransform } from "./SelectionOverlay.tsx";

export interface RemoteCursorTag {
  readonly siteId: number;
  readonly name: string;
  readonly style: DrawnRemoteCursor["style"];
  readonly rects: readonly ZoomRect[];
  readonly namePosition: "left" | "right";
}

interface RemoteCursorGroupProps {
  readonly tags: readonly [RemoteCursorTag, ...RemoteCursorTag[]];
  readonly isFaded: boolean;
}

/** The people whose carets stand at one place: one caret with all their names. */
export function RemoteCursorGroup({ isFaded, tags }: RemoteCursorGroupProps) {
  // The tuple type in the props promises at least one tag, so an empty list needs no check.
  const [{ namePosition, style }] = tags;
  const { borderColor, height, left, top } = style;
  const isLeft = namePosition === "left";
  // The empty div before the names is a spacer of top - height - 3 pixels: 177 for a caret at 200
  // that is 20 high. It stops at 0, since CSS takes no negative height.
  return (
    <div className="rmcsgr">
      <div className="rmcs" style={{ left, top, height, borderColor }} />
      <div
        className={classNames("rmcs-names", isLeft && "left")}
        style={{ left: isLeft ? left - 100 : left }}
      >
        <div style={{ height: Math.max(0, top - height - 3) }} />
        <div className="rcnt" style={{ opacity: isFaded ? 0.1 : 0.8 }}>
          {tags.map((tag) => (
            <span key={tag.siteId} style={{ background: tag.style.borderColor }}>
              {tag.name}
            </span>
          ))}
        </div>
      </div>
      {tags
        .filter(({ rects }) => rects.length > 0)
        .map(({ rects, siteId, style: { borderColor: background } }) => (
          <selection-wrapper key={siteId} className="remote-selection">
            {rects.map((rect, index) => (
              <selection
                // biome-ignore lint/suspicious/noArrayIndexKey: a box has no identity but its place.
                key={index}
                style={{ transform: getBoxTransform(rect), background }}
              />
            ))}
          </selection-wrapper>
        ))}
    </div>
  );
}
