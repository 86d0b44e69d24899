/*
 * Offers the templates through a search, a subject filter and a list of buttons. Query and subject
 * are local state, while the chosen key belongs to the parent and comes back as `figure`. A new
 * query or subject goes through `filter`, which may move the choice; clicks and keys go through
 * `select` and `navigate`. These two are created once and read the current values from the ref
 * `shown`.
 */
import {
  type KeyboardEvent,
  type ReactNode,
  useCallback,
  useEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import type { PageSettings } from "../../model/records/types.ts";
import { TextInput } from "../../ui/controls/formParts.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { drawingTemplateRegistry } from "../templates/drawingTemplateRegistry.ts";
import { findNearestTemplates } from "../templates/drawingTemplates.ts";
import { getFigureSubject } from "../templates/figureSubjects.ts";
import { FigureChoiceButton } from "./FigureChoiceButton.tsx";

interface FigureLibraryProps {
  /** The key of the chosen template. */
  readonly figure: string;
  readonly pageSettings: PageSettings | undefined;
  readonly onSelect: (key: string) => void;
  /** Enter in the search takes the chosen one. */
  readonly onConfirm: () => void;
  /** Whether the search has left something to choose. */
  readonly onFilter: (hasMatches: boolean) => void;
}

/** All templates to choose from. The arrow keys go through the list, also from the search, which keeps
 * the focus. */
export function FigureLibrary({
  figure,
  onConfirm,
  onFilter,
  onSelect,
  pageSettings,
}: FigureLibraryProps): ReactNode {
  const [query, setQuery] = useState("");
  const [field, setField] = useState("All");
  const list = useRef<HTMLDivElement>(null);
  // The dialog draws the library anew at every step of a slider.
  const found = useMemo(() => findNearestTemplates(query, field), [query, field]);

  const filter = (nextQuery: string, nextField: string) => {
    setQuery(nextQuery);
    setField(nextField);
    // The list in `found` still belongs to the last render, so the new results are worked out
    // here.
    const results = findNearestTemplates(nextQuery, nextField);
    const [first] = results;
    onFilter(first !== undefined);
    // A choice that is still among the results stays. Otherwise the first result is chosen;
    // without results the choice is left alone and only onFilter reports it.
    if (first && !results.some(({ key }) => key === figure)) onSelect(first.key);
  };

  // The buttons are drawn once for as long as they get the same functions.
  const shown = useRef({ figure, found, onSelect });
  // It has no dependencies, so it runs after every render. Otherwise the callbacks below would go
  // on with the figure, the list and the onSelect of the first one.
  useEffect(() => {
    shown.current = { figure, found, onSelect };
  });
  const select = useCallback((key: string) => {
    if (key !== shown.current.figure) shown.current.onSelect(key);
  }, []);
  const navigate = useCallback(
    (key: string, event: KeyboardEvent<HTMLElement>) => {
      if (event.altKey || event.ctrlKey || event.metaKey) return;
      const templates = shown.current.found;
      const last = templates.length - 1;
      const index = templates.findIndex((template) => template.key === key);
      // With five templates `last` is 4: ArrowDown at 4 stays there, and so does ArrowUp at 0. For
      // a key that isn't in the list the index is -1, and both arrows lead to the first template.
      const targets: { readonly [key: string]: number } = {
        ArrowUp: Math.max(0, index - 1),
        ArrowDown: Math.min(last, index + 1),
        Home: 0,
        End: last,
      };
      // Other keys get -1, where an array has nothing, and an empty list has no target either. The
      // event then keeps its usual effect.
      const target = templates[targets[event.key] ?? -1];
      if (!target) return;
      event.preventDefault();
      select(target.key);
      const button = list.current?.querySelector<HTMLElement>(`[data-figure="${target.key}"]`);
      // Between buttons the focus goes along with the choice. A key from the search has an input
      // as its currentTarget, so the focus stays there and typing can go on.
      if (event.currentTarget instanceof HTMLButtonElement) button?.focus({ preventScroll: true });
      button?.scrollIntoView({ block: "nearest" });
    },
    [select],
  );

  const handleSearchKey = (event: KeyboardEvent<HTMLInputElement>) => {
    // While an input method composes text, the arrows and Enter belong to it.
    if (event.nativeEvent.isComposing) return;
    // Home and End aren't passed on, since they move the cursor in the query.
    if (event.key === "ArrowUp" || event.key === "ArrowDown") navigate(figure, event);
    if (event.key !== "Enter") return;
    // The text behind the dialog would get it.
    event.preventDefault();
    onConfirm();
  };

  // Only at mount: a choice far down the list would otherwise be out of sight when the library
  // opens.
  useEffect(() => {
    list.current?.querySelector('[aria-pressed="true"]')?.scrollIntoView({ block: "nearest" });
  }, []);

  return (
    <div className="scientific-figure-library">
      <TextInput
        autoFocus
        type="search"
        aria-label="Search figures"
        placeholder="Search figures"
        value={query}
        onChange={(event) => filter(event.target.value, field)}
        onKeyDown={handleSearchKey}
      />
      <SelectBox
        ariaLabel="Subject"
        width={208}
        itemsStyle={{ maxHeight: 320 }}
        data={getSubjects().map((name) => ({ key: name, value: name }))}
        value={field}
        onChange={(name) => filter(query, name)}
      />
      <div ref={list} className="scientific-figure-choices" role="group" aria-label="Figures">
        {found.map((template) => (
          <FigureChoiceButton
            key={template.key}
            figure={template}
            selected={template.key === figure}
            pageSettings={pageSettings}
            onSelect={select}
            onNavigate={navigate}
          />
        ))}
        {found.length === 0 && <p>No figure matches.</p>}
      </div>
    </div>
  );
}

/**
 * The set keeps each subject once, in the order in which the registry first gives it.
 */
const getSubjects = (): readonly string[] => [
  "All",
  ...new Set(drawingTemplateRegistry.list().map(({ field }) => getFigureSubject(field))),
];
