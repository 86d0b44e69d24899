/*
 * Edits the names of a diagram's nodes as a local draft, which reaches the parent only on a submit
 * without problems. Draft and problems are both keyed by node id, so each field finds its own text
 * and error.
 */
import { type FormEvent, type ReactNode, useState } from "react";
import { tikzNodeNames } from "../tikz/tikzNodeNames.ts";
import type { TikzNode, TikzNodeNames } from "../tikz/types.ts";
import { Button } from "../ui/controls/Button.tsx";
import { FormField, TextInput } from "../ui/controls/formParts.tsx";

interface TikzNodeNamesFormProps {
  readonly nodes: readonly TikzNode[];
  readonly names: TikzNodeNames | undefined;
  readonly onApply: (names: TikzNodeNames) => void;
}

const noProblems: ReadonlyMap<string, string> = new Map();

/** Names for the texts of a diagram, by which the picture refers to them. */
export function TikzNodeNamesForm({ names, nodes, onApply }: TikzNodeNamesFormProps): ReactNode {
  // Filled on mount only: later changes of nodes or names don't reach the draft, and a node added
  // since then shows an empty field.
  const [typed, setTyped] = useState<TikzNodeNames>(() =>
    Object.fromEntries(nodes.map(({ id }) => [id, tikzNodeNames.readNodeName(names, id)])),
  );
  const [problems, setProblems] = useState(noProblems);
  const [isApplied, setApplied] = useState(false);
  const apply = (event: FormEvent) => {
    // Otherwise the browser would submit the form itself and load a page.
    event.preventDefault();
    const found = tikzNodeNames.validateNodeNames(nodes, typed);
    setProblems(found);
    setApplied(found.size === 0);
    // Typed names win, while names of ids outside the draft stay: { a: "in", b: "out" } with a
    // typed { b: "res" } gives { a: "in", b: "res" }.
    if (found.size === 0) onApply({ ...names, ...typed });
  };
  return (
    <form aria-label="TikZ node names" className="tikz-node-names" onSubmit={apply}>
      <p>Choose names such as input or output. Leave a field blank to use its automatic name.</p>
      <div>
        {nodes.map(({ automaticName, id, label }) => (
          <FormField key={id} label={label} error={problems.get(id)}>
            <TextInput
              aria-label={`TikZ name for ${label}`}
              autoComplete="off"
              spellCheck={false}
              placeholder={automaticName}
              value={typed[id] ?? ""}
              onChange={({ target }) => {
                setTyped({ ...typed, [id]: target.value });
                // The draft may now differ from what was applied. Errors stay until the next
                // submit.
                setApplied(false);
              }}
            />
          </FormField>
        ))}
      </div>
      <footer>
        <Button type="submit">Apply names</Button>
        <span role="status">{isApplied && "Node names applied."}</span>
      </footer>
    </form>
  );
}
