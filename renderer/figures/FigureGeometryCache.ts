/*
 * Interprets templates and remembers the results, within a limit for their number and one for
 * their total cost. A lookup goes by template object first and then by a string of all inputs; a
 * miss is interpreted and stored. The map and the set hold the same entries, so `keep` and `drop`
 * change both along with the cost.
 */
import { type EvaluationContext, interpretTemplate } from "./templates/interpretTemplate.ts";
import type { DrawingTemplate, RawFigureGeometry } from "./types.ts";

interface Entry {
  readonly template: DrawingTemplate;
  readonly key: string;
  readonly geometry: RawFigureGeometry;
  readonly cost: number;
}

/**
 * Geometries by everything they depend on, so they never get stale. Every view of a figure asks for
 * it several times for each change; what was used longest ago leaves first.
 */
export class FigureGeometryCache {
  private readonly maxEntries: number;
  private readonly maxCost: number;
  private readonly byTemplate = new Map<DrawingTemplate, Map<string, Entry>>();
  /** Least recently used first. */
  private readonly recent = new Set<Entry>();
  private cost = 0;

  constructor(maxEntries = 256, maxCost = 100_000) {
    this.maxEntries = maxEntries;
    this.maxCost = maxCost;
  }

  get(template: DrawingTemplate, context: EvaluationContext): RawFigureGeometry {
    // The object stands for its content in the map, so it must not change. `JSON.stringify` writes
    // NaN and Infinity as null, which would give different inputs the same key.
    if (!Object.isFrozen(template) || !hasFiniteSizes(context)) {
      return interpretTemplate(template, context);
    }
    const { fontSize, parameters, scale, showLabels, textFontSize } = context;
    const texts = new Map(template.labels.map(({ key }) => [key, context.label(key)]));
    const inputs = [parameters, scale, fontSize, textFontSize, showLabels, [...texts.values()]];
    const key = JSON.stringify(inputs);
    const known = this.byTemplate.get(template)?.get(key);
    if (known) {
      // A set keeps the order of insertion, so deleting and adding again moves the entry to the
      // end.
      this.recent.delete(known);
      this.recent.add(known);
      return known.geometry;
    }
    // Only the texts in the key may have a say.
    const label = (name: string) => texts.get(name) ?? "";
    const geometry = interpretTemplate(template, { ...context, label });
    this.keep({ template, key, geometry, cost: getCost(geometry) });
    return geometry;
  }

  private keep(entry: Entry): void {
    // Stored, such an entry would push out all others and then itself.
    if (entry.cost > this.maxCost || this.maxEntries < 1) return;
    let entries = this.byTemplate.get(entry.template);
    if (!entries) {
      entries = new Map();
      this.byTemplate.set(entry.template, entries);
    }
    entries.set(entry.key, entry);
    this.recent.add(entry);
    this.cost += entry.cost;
    // The new entry comes last and fits by itself, so the loop stops before it. With costs of
    // 60,000, 30,000 and a new 20,000, dropping the first is enough.
    for (const oldest of this.recent) {
      if (this.recent.size <= this.maxEntries && this.cost <= this.maxCost) break;
      this.drop(oldest);
    }
  }

  private drop(entry: Entry): void {
    this.recent.delete(entry);
    this.cost -= entry.cost;
    const entries = this.byTemplate.get(entry.template);
    entries?.delete(entry.key);
    // An empty map would keep its template in memory.
    if (entries?.size === 0) this.byTemplate.delete(entry.template);
  }
}

const hasFiniteSizes = ({
  fontSize,
  parameters,
  scale,
  textFontSize,
}: EvaluationContext): boolean =>
  [scale, fontSize, textFontSize, ...Object.values(parameters)].every(Number.isFinite);

/**
 * A rough size: one path of 3 lines, 2 labels and 1 point cost 1 + 13 + 12 + 1 = 27.
 */
const getCost = ({ labels, paths, points }: RawFigureGeometry): number =>
  paths.reduce((cost, { lines }) => cost + 1 + 4 * lines.length, 1) +
  6 * labels.length +
  points.length;
