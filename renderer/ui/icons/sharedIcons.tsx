/*
 * Supplies the separators, the remove button and two small pictures for settings bars. The
 * separators and pictures pass through one cache for the whole module, so later requests return
 * the same element, while the remove button is built anew for each handler.
 */
import type { KeyboardEvent, ReactElement, SyntheticEvent } from "react";
import "../dom/elements.ts";
import "../controls/ExpandableComponent.css";
import { Icon } from "./icons.tsx";

const cache = new Map<string, ReactElement>();

/** Small parts that settings bars put between their controls; most are made once. */
export const sharedIcons = {
  // Left out of the cache because the element holds the caller's handler; a cached one would go on
  // calling the first handler it was given.
  getRemoveItem(onPress: (event: SyntheticEvent) => void): ReactElement {
    // A custom element with the button role gets no key activation from the browser, so Enter and
    // Space are wired by hand.
    const handleKey = (event: KeyboardEvent) => {
      if (event.key === "Enter" || event.key === " ") onPress(event);
    };
    return (
      <item
        className="remove"
        role="button"
        tabIndex={0}
        title="Remove Selected Item"
        onMouseDown={onPress}
        onKeyDown={handleKey}
      >
        <Icon name="remove" />
      </item>
    );
  },

  separator: () => sharedIcons.cachable("separator", () => separatorWithKey()),
  // Has a React key of its own, so it can stand beside the plain separator in one list of
  // children.
  separator1: () => sharedIcons.cachable("separator1", () => separatorWithKey("1")),

  /** Digits over a ruler. */
  svgNumberIcon: () =>
    sharedIcons.cachable("number", () => (
      <svg width="20" height="16" viewBox="0 0 20 16" stroke="currentColor" aria-hidden="true">
        <g fill="currentColor" stroke="none" fontFamily="Asana-Math, Asana" fontSize="10">
          <text x="3" y="8">
            1
          </text>
          <text x="12" y="8">
            2
          </text>
        </g>
        <path d="M1 12.5h18M5.5 10.5v4M14.5 10.5v4" fill="none" />
      </svg>
    )),

  /** Two axes with their ticks. */
  svgAxisIcon: () =>
    sharedIcons.cachable("axis", () => (
      <svg
        width="16"
        height="16"
        viewBox="0 0 16 16"
        fill="none"
        stroke="currentColor"
        aria-hidden="true"
      >
        <path d="M4.5 1.5v10h10M2.5 4.5h2M2.5 8h2M8 11.5v2M11.5 11.5v2" />
      </svg>
    )),

  // The name alone decides what is returned: a second call with a known name ignores its build
  // function, so each picture needs a distinct name.
  cachable(name: string, build: () => ReactElement): ReactElement {
    const known = cache.get(name) ?? build();
    cache.set(name, known);
    return known;
  },
};

function separatorWithKey(key?: string): ReactElement {
  return (
    <relative-separator key={key}>
      <bar />
    </relative-separator>
  );
}
