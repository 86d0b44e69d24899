/*
 * Shows how the loading of a spell check dictionary is going, and offers details and a retry when
 * it fails. Loading events arrive through a method call from the owner, not through props.
 * Failures are also kept in a map outside the component, so a view that mounts later or changes
 * its language can show an error whose event it missed.
 */
import { Component, type ReactNode } from "react";
import type { SpellCheckLoadingEvent } from "../../editor-view/types.ts";
import { spellLanguages } from "../../model/environment/spellLanguages.ts";
import type { SpellCheckLanguage } from "../../model/records/types.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { humanFileSize } from "./humanFileSize.ts";

interface SpellCheckStatusProps {
  /** The document's. */
  readonly lang: SpellCheckLanguage;
  readonly onRetry: () => void;
}

interface SpellCheckStatusState {
  readonly event?: SpellCheckLoadingEvent | "retrying" | undefined;
  readonly showErrorDetails: boolean;
}

/**
 * Languages with the same key are treated as one here, in the map as well as in comparisons.
 */
const { langToUniqkey } = spellLanguages;

/** What failed to load, by language; the documents of one language share its dictionary. */
const errors = new Map<string, string | undefined>();

/** Tells how the dictionary of the document's language comes in. Nothing once it is there. */
export class SpellCheckStatus extends Component<SpellCheckStatusProps, SpellCheckStatusState> {
  override state: SpellCheckStatusState = {
    event: findError(this.props.lang),
    showErrorDetails: false,
  };

  override componentDidUpdate(previous: SpellCheckStatusProps) {
    // Without this check, the setState below would cause an update after every update, without
    // end. A change between languages of the same key keeps the current status.
    if (langToUniqkey(previous.lang) === langToUniqkey(this.props.lang)) return;
    this.setState({ event: findError(this.props.lang), showErrorDetails: false });
  }

  handleSpellCheckLoadingEvent(language: SpellCheckLanguage, event: SpellCheckLoadingEvent) {
    const key = langToUniqkey(language);
    // The result is recorded even if it concerns another language than the one shown; the state
    // changes for the shown one alone. Progress events leave the map as it is.
    if (event.type === "spell-check-loaded-result") {
      if (event.status === "error") errors.set(key, event.errMsg);
      else errors.delete(key);
    }
    if (key === langToUniqkey(this.props.lang)) this.setState({ event, showErrorDetails: false });
  }

  private readonly retry = () => {
    // Set before the call, so that an event raised during onRetry comes later and wins. The
    // recorded error stays in the map until a successful result removes it.
    this.setState({ event: "retrying", showErrorDetails: false });
    this.props.onRetry();
  };

  override render(): ReactNode {
    const { event, showErrorDetails } = this.state;
    // Nothing is drawn without an event or after a result of "ok". Progress and retrying share one
    // box, and what is left is an error.
    if (!event) return null;
    if (event === "retrying" || event.type === "dic-loading-result") {
      return (
        <div className="spell-status" role="status">
          <Icon name="info" size={13} />
          {event === "retrying" ? "Retrying Loading Spell Check..." : describeLoading(event.data)}
        </div>
      );
    }
    if (event.status === "ok") return null;
    return (
      <div className="spell-status" role="alert">
        <Icon name="warning" size={13} />
        Error on Loading Spell Check Dictionary!.
        <button type="button" onClick={() => this.setState({ showErrorDetails: true })}>
          [Details]
        </button>
        <button type="button" onClick={this.retry}>
          [Retry]
        </button>
        {showErrorDetails && (
          <div className="spell-error">
            {event.errMsg}
            <button
              type="button"
              aria-label="Close"
              onClick={() => this.setState({ showErrorDetails: false })}
            >
              <Icon name="close" size={12} />
            </button>
          </div>
        )}
      </div>
    );
  }
}

function findError(language: SpellCheckLanguage): SpellCheckLoadingEvent | undefined {
  const key = langToUniqkey(language);
  // Asks has and not get, because an error may have been stored without a message. Such an entry
  // still counts as a failure.
  if (!errors.has(key)) return undefined;
  return { type: "spell-check-loaded-result", status: "error", errMsg: errors.get(key) };
}

type LoadingData = Extract<SpellCheckLoadingEvent, { type: "dic-loading-result" }>["data"];

function describeLoading(data: LoadingData): string {
  if (data === "started") return "Spell Check Dictionary Loading ...";
  if (data === "hunspell-loading") return "Spell Checker Loading ...";
  // With 512 of 2048 loaded this gives "25.00".
  const percent = ((data.loaded / data.total) * 100).toFixed(2);
  return `Spell Check Dictionary Loading: ${percent}% (Total: ${humanFileSize(data.total)})`;
}
