/*
 * Builds a dropdown menu that mixes two plain choices, the writing directions, with two rows that
 * hold controls of their own. Only the directions pass through the menu's selection; height and
 * spacing go from their controls straight to the triggers. Current values come from the line info
 * and the page settings.
 */
import type { TextDirection } from "../model/records/types.ts";
import type { MergedPageSettings } from "../model/styles/pageSettingsDefaults.ts";
import { Icon } from "../ui/icons/icons.tsx";
import { MenuButton } from "../ui/menus/MenuButton.tsx";
import { LineHeightSelect } from "./LineHeightSelect.tsx";
import type { LineSettingTriggers } from "./LineSettings.tsx";
import type { LineContextKind, LineInfo } from "./lineContext.ts";
import { ParagraphSpacingSelect } from "./ParagraphSpacingSelect.tsx";

interface LineMenuProps {
  readonly kind: LineContextKind;
  readonly lineInfo: LineInfo;
  readonly triggers: LineSettingTriggers;
  /**
   * True when the surroundings may give the line a direction, so that left to right has to be
   * stated outright.
   */
  readonly inheritsStyle: boolean;
  readonly pageSettings: Pick<MergedPageSettings, "paragraph" | "textLineHeight">;
}

/** What of the line is set more rarely: its writing direction, height and spacing. */
export function LineMenu(props: LineMenuProps) {
  const { kind, lineInfo, triggers, inheritsStyle, pageSettings } = props;
  // For "ltr" the result is undefined in an ordinary line, which removes the setting, but "ltr"
  // where inheritsStyle is true, since removing it there would let the inherited direction
  // through. "rtl" is passed on in both cases.
  const changeDirection = (direction: TextDirection) =>
    // Left to right is what a line has by itself, unless something around it says otherwise.
    triggers.onTextDirectionSelect(direction === "rtl" || inheritsStyle ? direction : undefined);
  return (
    <MenuButton<TextDirection>
      label="..."
      ariaLabel="More line settings"
      title="More line settings"
      caret={false}
      containerStyle={{ width: 220 }}
      onItemSelect={changeDirection}
      items={[
        { value: "ltr", display: "Text Left to Right", icon: <Icon name="left-to-right" /> },
        { value: "rtl", display: "Text Right to Left", icon: <Icon name="right-to-left" /> },
        { isSeperator: true },
        {
          noSelect: true,
          // The row is marked noSelect because a click in it is meant for the control inside and
          // carries no direction for changeDirection.
          display: () => (
            <LineHeightSelect
              lineHeight={lineInfo.lineHeight}
              pageLineHeight={pageSettings.textLineHeight}
              onChange={triggers.onLineHeightChange}
            />
          ),
        },
        {
          noSelect: true,
          // Spacing gets the whole line info and page settings, besides whether the line stands
          // directly in the document's root.
          display: () => (
            <ParagraphSpacingSelect
              isRoot={kind === "root"}
              lineInfo={lineInfo}
              pageSettings={pageSettings}
              onChange={triggers.onParagraphSpacingChange}
            />
          ),
        },
      ]}
    />
  );
}
