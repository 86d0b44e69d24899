/*
 * Lists the traces of a chart, each with its kind and the columns that feed it, and lets the user
 * add, retype or remove them. Nothing is stored here: every edit builds a new list from the
 * current one and passes it to onTracesChange, and the controls show the edit once the new list
 * comes back as props. What a kind is and which data attributes it has is left to chartTraces,
 * while DataField turns one attribute into a control.
 */
import type { ReactNode } from "react";
import type {
  ChartDataSources,
  ChartTrace,
  DataChartKind,
} from "../../renderer/plot/charts/types.ts";
import { Button } from "../../renderer/ui/controls/Button.tsx";
import { SelectBox } from "../../renderer/ui/controls/SelectBox.tsx";
import { Icon } from "../../renderer/ui/icons/icons.tsx";
import { chartTraces, type DataAttribute, traceKinds } from "../traceKinds.ts";
import { ColumnsPicker } from "./ColumnsPicker.tsx";

interface TracesPanelProps {
  readonly traces: readonly ChartTrace[];
  readonly options: ChartDataSources["dataSourceOptions"];
  /**
   * Takes the position in the list, the only identity a trace has here.
   */
  readonly getTraceName: (index: number) => string;
  readonly onTracesChange: (traces: readonly ChartTrace[]) => void;
}

/**
 * The select box reports the key, so the kind itself is the key and its label is the text to read.
 */
const kindItems = traceKinds.map(({ label, value }) => ({ key: value, value: label }));
const noColumn = "";

/** Which traces there are, and where their data come from. */
export function TracesPanel(props: TracesPanelProps): ReactNode {
  const { getTraceName, onTracesChange, options, traces } = props;
  // Array.with copies the list and leaves the one from the props untouched. It throws a RangeError
  // for an index outside the list, so the index must come from the list being rendered.
  const change = (index: number, trace: ChartTrace) => onTracesChange(traces.with(index, trace));
  return (
    <>
      {traces.map((trace, index) => {
        const kind = chartTraces.getKind(trace);
        return (
          // biome-ignore lint/suspicious/noArrayIndexKey: traces have no other identity
          <fieldset key={index} className="field-group">
            <legend>
              {getTraceName(index)}
              <button
                type="button"
                className="trace-remove"
                title="Remove Trace"
                aria-label="Remove Trace"
                onClick={() => onTracesChange(traces.toSpliced(index, 1))}
              >
                <Icon name="close" size={10} />
              </button>
            </legend>
            <span className="field-label">Type</span>
            <SelectBox
              ariaLabel="Type"
              width={150}
              data={kindItems}
              value={kind}
              onChange={(next) =>
                change(index, chartTraces.changeKind(trace, next as DataChartKind))
              }
            />
            {chartTraces.getDataAttributes(kind).map((attribute) => (
              <DataField
                key={attribute.name}
                attribute={attribute}
                trace={trace}
                options={options}
                onChange={(next) => change(index, next)}
              />
            ))}
          </fieldset>
        );
      })}
      <Button onClick={() => onTracesChange([...traces, chartTraces.create(traces)])}>
        Add Trace
      </Button>
    </>
  );
}

interface DataFieldProps {
  readonly attribute: DataAttribute;
  readonly trace: ChartTrace;
  readonly options: ChartDataSources["dataSourceOptions"];
  readonly onChange: (trace: ChartTrace) => void;
}

function DataField({ attribute, onChange, options, trace }: DataFieldProps): ReactNode {
  // The columns are read from the attribute's name with "src" added: for an attribute named "x"
  // that is "xsrc".
  const reference = trace[`${attribute.name}src`];
  // Brings one reference, several or none to a list of texts. "A" becomes ["A"], ["A", "B"] stays
  // as it is, and a missing reference becomes an empty list, because flat dissolves the inner
  // empty array.
  const columns = [reference ?? []].flat().map(String);
  // Both controls report a list, so the single select box wraps its column in one and sends an
  // empty list for "None".
  const change = (next: readonly string[]) =>
    onChange(chartTraces.setColumns(trace, attribute, next));
  const isDisabled = options.length === 0;
  return (
    <>
      <span className="field-label">{attribute.label}</span>
      {attribute.isTable ? (
        <ColumnsPicker
          ariaLabel={attribute.label}
          disabled={isDisabled}
          columns={columns}
          options={options}
          onChange={change}
        />
      ) : (
        <SelectBox
          ariaLabel={attribute.label}
          width={150}
          disabled={isDisabled}
          data={[
            { key: noColumn, value: "None" },
            ...options.map(({ label, value }) => ({ key: value, value: label })),
          ]}
          value={columns[0] ?? noColumn}
          onChange={(column) => change(column === noColumn ? [] : [column])}
        />
      )}
    </>
  );
}
