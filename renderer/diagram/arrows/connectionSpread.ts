import { entitySettings } from "../entities/entitySettings.ts";
import type { ConnectionEntity } from "../types.ts";
import { connectionMatcher } from "./connectionMatcher.ts";

// So that the outer ones still end at a word
const widest = 16;
const spacing = 12;

/** Puts straight connections between the same two labels side by side; a single one goes straight. */
export function spreadConnections(
  connections: readonly ConnectionEntity[],
  changed: ConnectionEntity,
): readonly ConnectionEntity[] {
  const isTwin = (other: ConnectionEntity) =>
    !other.type && connectionMatcher.isConnectTheSame2Editor(other, changed);
  const twins = connections.filter(isTwin);
  const step = Math.min(spacing, widest / (twins.length - 1));
  return connections.map((connection) => {
    if (!isTwin(connection)) return connection;
    const aside = ((twins.length - 1) / 2 - twins.indexOf(connection)) * step;
    // The side is that of the connection's own direction.
    const isBack = connection.fromEditorId !== twins[0]?.fromEditorId;
    const distance = isBack ? 0 - aside : aside;
    return entitySettings.getSettings(connection, "perpendicularDistance") === distance
      ? connection
      : entitySettings.setSetting(connection, "perpendicularDistance", distance);
  });
}
