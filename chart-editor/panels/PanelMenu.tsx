/*
 * Draws a vertical list of tabs under group headings and keeps no state of its own. The caller
 * passes in the selected panel, and a click hands back a text of the same form, such as
 * "Style/Axes", so the highlight moves only when the caller renders again with the new value.
 */
import type { ReactNode } from "react";
import { classNames } from "../../renderer/ui/dom/classNames.ts";

export interface PanelGroup<Group extends string = string> {
  readonly group: Group;
  readonly names: readonly string[];
}

interface PanelMenuProps {
  readonly panels: readonly PanelGroup[];
  /** A group and a name, such as "Style/Axes". */
  readonly selected: string;
  readonly onSelect: (panel: string) => void;
}

export function PanelMenu({ onSelect, panels, selected }: PanelMenuProps): ReactNode {
  return (
    <div className="panel-menu" role="tablist" aria-orientation="vertical">
      {panels.map(({ group, names }) => (
        <div key={group} role="presentation">
          <h2>{group}</h2>
          {names.map((name) => {
            // The group is part of the comparison, so equal names in two groups stay apart. A
            // selected text that matches no entry highlights nothing.
            const isSelected = `${group}/${name}` === selected;
            return (
              <button
                key={name}
                type="button"
                role="tab"
                aria-selected={isSelected}
                className={classNames("panel-menu-item", isSelected && "selected")}
                onClick={() => onSelect(`${group}/${name}`)}
              >
                {name}
              </button>
            );
          })}
        </div>
      ))}
    </div>
  );
}
