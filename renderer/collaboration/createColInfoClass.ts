import { Component, type ComponentClass, type ReactNode } from "react";
import type { ConnectionState } from "./sessionTypes.ts";

interface ColInfoProps {
  readonly children: (connection: {
    readonly status: "ok" | "lost-connection" | "connecting";
  }) => ReactNode;
}

export type ColInfoClass = ComponentClass<ColInfoProps>;

/** A session's connection, and the component that shows it just now. */
interface ConnectionSource {
  readonly getState: () => ConnectionState;
  shown?: Component | undefined;
}

/**
 * Tells its child how the connection is, for views that cover the document and with it the session's
 * own messages.
 */
abstract class ColConnectionInfo extends Component<ColInfoProps> {
  protected abstract readonly source: ConnectionSource;

  override componentDidMount() {
    this.source.shown = this;
  }

  override componentWillUnmount() {
    if (this.source.shown === this) this.source.shown = undefined;
  }

  override render() {
    return this.props.children({ status: toStatus(this.source.getState()) });
  }
}

/** The component of one session; `refresh` draws the one on show anew. */
export function createColInfoClass(getState: () => ConnectionState) {
  const source: ConnectionSource = { getState };
  const Class: ColInfoClass = class extends ColConnectionInfo {
    protected readonly source = source;
  };
  return { Class, refresh: () => source.shown?.forceUpdate() };
}

function toStatus({ type }: ConnectionState) {
  if (type === "connected-state") return "ok";
  return type === "close-state" ? "lost-connection" : "connecting";
}
