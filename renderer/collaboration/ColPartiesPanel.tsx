import { type CSSProperties, memo, useState } from "react";
import { collaboratorColorPalette } from "../editor-input/selection/collaboratorColorPalette.ts";
import { classNames } from "../ui/dom/classNames.ts";
import { Icon } from "../ui/icons/icons.tsx";
import "./collaboration.css";
import type { WsConnectionStatus } from "./sessionTypes.ts";
import type { Party } from "./types.ts";

interface ColPartiesPanelProps {
  readonly parties: readonly Party[];
  readonly self?: Party | undefined;
  readonly wsConnectionStatus: WsConnectionStatus;
}

/** Who else is here, each in the colour of their caret. */
export const ColPartiesPanel = memo((props: ColPartiesPanelProps) => {
  const { parties, self, wsConnectionStatus } = props;
  const [isCollapsed, setCollapsed] = useState(false);
  const isAlone = parties.length === 0;
  return (
    <div className={classNames("col-parties-container no-print", isAlone && "selft-only")}>
      {wsConnectionStatus === "slow" && <SlowConnectionNotice />}
      {!isAlone && isCollapsed && (
        <button
          type="button"
          className="col-parties-collapsed"
          title="Show who is here"
          onClick={() => setCollapsed(false)}
        >
          {parties.map(({ displayName, siteId }) => (
            <ColorSquare key={siteId} siteId={siteId} name={displayName || "Anonymous"} />
          ))}
        </button>
      )}
      {!isAlone && !isCollapsed && (
        <>
          <button
            type="button"
            className="col-parties-collapse"
            title="Show the colours only"
            onClick={() => setCollapsed(true)}
          >
            <Icon name="double-down" size={12} />
          </button>
          <ColSelfInfo self={self} />
          <ul className="col-parties">
            {parties.map(({ displayName, siteId }) => (
              <li key={siteId}>
                <span className="col-party-name" title={displayName} style={colorOf(siteId)}>
                  {displayName || "Anonymous"}
                </span>
                <ColorSquare siteId={siteId} />
              </li>
            ))}
          </ul>
        </>
      )}
    </div>
  );
});

const colorOf = (siteId: number) =>
  ({ "--col-color": collaboratorColorPalette.generate(siteId) }) as CSSProperties;

const ColSelfInfo = ({ self }: Pick<ColPartiesPanelProps, "self">) => (
  <div className="col-self">Me: {self?.displayName}</div>
);

const ColorSquare = ({ name, siteId }: { siteId: number; name?: string }) => (
  <span className="col-square" title={name} style={colorOf(siteId)} />
);

const SlowConnectionNotice = () => (
  <div className="col-slow-notice" role="status">
    <b>Status:</b>
    <div>
      <Icon name="warning" size={13} /> Slow Connection detected!
    </div>
  </div>
);
