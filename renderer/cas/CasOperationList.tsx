/*
 * Filters the operations by the search text and draws the matches as cards under their categories.
 * It holds no state: the search text, the running operation and the last error come from the
 * owner. From these it works out for each card whether it runs, whether it is locked and which
 * error belongs to it, and it passes the other props on unchanged.
 */
import type { ComponentProps } from "react";
import { Button } from "../ui/controls/Button.tsx";
import { TextInput } from "../ui/controls/formParts.tsx";
import { CasOperationCard } from "./CasOperationCard.tsx";
import { type CasOperation, casOperationCategories, casOperations } from "./casOperations.ts";
import { keepFocus } from "./keepFocus.ts";
import type { CasOperationType } from "./types.ts";

/**
 * Taken from the card itself, so a new prop of the card becomes a prop of the list too, unless it
 * is omitted below.
 */
type CardProps = ComponentProps<typeof CasOperationCard>;

interface CasOperationListProps
  extends Omit<CardProps, "error" | "isDisabled" | "isRunning" | "operation"> {
  readonly searchText: string;
  /**
   * Undefined when nothing runs. Any value locks the Run buttons of all cards, not only that of
   * the operation it names.
   */
  readonly runningOperation: CasOperationType | undefined;
  /**
   * There is one error for the whole list, so a new one takes the place of the message in another
   * card.
   */
  readonly lastError: CasOperationError | undefined;
  readonly onSearch: (text: string) => void;
}

export interface CasOperationError {
  readonly operation: CasOperationType;
  readonly message: string;
}

/** The search, and the cards of what it finds, by category. */
export function CasOperationList(props: CasOperationListProps) {
  // The rest goes to each card as it is. A new prop that is meant for the list alone must be taken
  // out here, or it ends up on the cards.
  const { lastError, onSearch, runningOperation, searchText, ...cardProps } = props;
  // A suggestion that fails says so in its card.
  const shown = casOperations.filter(
    (operation) => isFound(operation, searchText) || operation.type === lastError?.operation,
  );
  return (
    <>
      <div className="cas-search" data-key-station="4">
        <TextInput
          type="search"
          placeholder="Search CAS actions"
          aria-label="Search CAS actions"
          value={searchText}
          onChange={(event) => onSearch(event.target.value)}
          onMouseDown={(event) => event.stopPropagation()}
          onClick={(event) => event.stopPropagation()}
        />
        {searchText && (
          <Button compact onMouseDown={keepFocus} onClick={() => onSearch("")}>
            Clear
          </Button>
        )}
        <span role="status">
          {shown.length}/{casOperations.length}
        </span>
      </div>
      {casOperationCategories.map((category) => {
        // Filtering keeps the order of casOperations within a category.
        const operations = shown.filter((operation) => operation.category === category);
        // A category without matches is left out with its heading.
        if (operations.length === 0) return null;
        return (
          <section key={category} className="cas-group" aria-label={category}>
            <h3>{category}</h3>
            <div className="cas-cards">
              {operations.map((operation) => (
                <CasOperationCard
                  key={operation.type}
                  {...cardProps}
                  operation={operation}
                  isRunning={operation.type === runningOperation}
                  isDisabled={runningOperation !== undefined}
                  error={lastError?.operation === operation.type ? lastError.message : undefined}
                />
              ))}
            </div>
          </section>
        );
      })}
    </>
  );
}

/** People search by the word they know: "derivative" finds "Differentiate". */
function isFound({ description, keywords = "", title }: CasOperation, search: string): boolean {
  // Title, description and keywords are searched as one text. Each word of the search must occur
  // somewhere in it, in any order and also as part of a longer word, so "var solve" needs both
  // "var" and "solve". An empty search splits into one empty word, which every text includes, so
  // all operations are shown; a space at the end does no harm for the same reason.
  const text = `${title} ${description} ${keywords}`.toLowerCase();
  return search
    .toLowerCase()
    .split(/\s+/)
    .every((word) => text.includes(word));
}
