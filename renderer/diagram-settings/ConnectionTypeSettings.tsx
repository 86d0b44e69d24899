/*
 * Offers the connection forms as buttons and rewrites a connection when another form is pressed. A
 * button passes its table entry to setCurve, which edits the diagram through the host, puts the
 * new type and control points into the connection and lets the neighbouring connections be spread
 * again. Pressing the form that is already active does nothing, so control points moved by hand
 * are not reset.
 */
import type { ReactNode } from "react";
import { spreadConnections } from "../diagram/arrows/connectionSpread.ts";
import { entitySettings } from "../diagram/entities/entitySettings.ts";
import type { ConnectionEntity } from "../diagram/types.ts";
import { PanelButton, PanelRow } from "../diagram-shapes/shapePanels.tsx";
import { PanelIcon } from "../ui/icons/PanelIcon.tsx";
import type { DiagramSettingsHost } from "./settingsHost.ts";

/**
 * Type and data are the very fields copied into the connection; title and icon serve the button.
 */
interface Curve extends Pick<ConnectionEntity, "type" | "data"> {
  readonly title: string;
  readonly icon: string;
}

/**
 * The straight entry leaves out type and data. Both are then undefined in setCurve and overwrite
 * those of a former curve, and a connection without a type shows this button as selected.
 */
const curves: readonly Curve[] = [
  { title: "Straight Connection", icon: "M2 12L16 4" },
  {
    title: "Curved Connection",
    icon: "M2 13C4 3 13 1 16 8",
    type: "quadratic",
    data: { cp: { ratio: 0.5, dh: 50 } },
  },
  {
    title: "Connection with Two Bends",
    icon: "M2 12C7 -4 11 20 16 4",
    type: "cubic",
    data: { cp: { ratio: 0.3, dh: 50 }, cp2: { ratio: 0.7, dh: -50 } },
  },
];

interface ConnectionTypeSettingsProps {
  readonly connection: ConnectionEntity;
  readonly host: DiagramSettingsHost;
}

/** A curve gets handles on the canvas. */
export const ConnectionTypeSettings = ({
  connection,
  host,
}: ConnectionTypeSettingsProps): ReactNode => (
  <PanelRow>
    {curves.map((curve) => (
      <PanelButton
        key={curve.title}
        title={curve.title}
        selected={connection.type === curve.type}
        onPress={() => connection.type !== curve.type && setCurve(host, connection.id, curve)}
      >
        <PanelIcon d={curve.icon} />
      </PanelButton>
    ))}
  </PanelRow>
);

function setCurve(host: DiagramSettingsHost, id: string, { data, type }: Curve): void {
  host.edit((diagram) => {
    // The connection is looked up again by id because the diagram given to the edit may be newer
    // than the rendered one. If it is gone, the diagram is returned as it is.
    const current = diagram.connections?.find((connection) => connection.id === id);
    if (!current) return diagram;
    // Only straight ones have to make room for each other.
    const changed = entitySettings.setSetting(
      { ...current, type, data },
      "perpendicularDistance",
      0,
    );
    // Comparing by identity works because current was taken from this same array. The changed
    // object must also be the one passed on to spreadConnections, which gets it beside the list
    // that contains it.
    const connections = diagram.connections?.map((other) => (other === current ? changed : other));
    return { ...diagram, connections: spreadConnections(connections ?? [], changed) };
  });
}
