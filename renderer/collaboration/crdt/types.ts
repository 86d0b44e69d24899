// What the shared document consists of beside its model: positions that stay valid whatever others
// do, the nodes that hold them, and the operations that travel. All of it is plain JSON and part of
// what sessions store and exchange, so a change here breaks stored sessions and other versions.

import type {
  Block,
  ControlSelectedInfo,
  CursorRoute,
  EditorModel,
  PageSettings,
  TheoremInfo,
} from "../../model/records/types.ts";

// Places

/** A point in the time of one site: when and by whom something was made. */
export type SiteOperation = readonly [lamport: number, siteId: number];

/** Pairs of a digit and the site that gave it, one pair for each level of a dense order. */
export type Identifiers = readonly number[];

/** Where an item stands in its list. Two items are the same only if the time is equal, too. */
export type ItemPosition = readonly [lamport: number, identifiers: Identifiers];

/** Which version of a field is meant. */
export type FieldPosition = readonly [lamport: number, key: string, siteId: number];

/** JSON writes null for what is absent in a list. */
export type Maybe<T> = T | null | undefined;

// Nodes. A value without a node was never changed: its content follows from its parent's place.

export interface CrdtField {
  readonly pos: FieldPosition;
  readonly vl?: Maybe<CrdtNode>;
}

export interface CrdtItem {
  readonly pos: ItemPosition;
  readonly vl?: Maybe<CrdtNode>;
  /** What the item is known by since it first moved; before that its position tells. */
  readonly si?: SiteOperation | undefined;
}

interface TempElementsContent {
  /** Which elements are on show, and who last decided it. */
  readonly layout: ElementsLayout;
  readonly elements?: Maybe<MapNode>;
  readonly others?: Maybe<MapNode>;
}

export type ElementsLayout = readonly [SiteOperation, keys: readonly string[]];

interface ToggleElementsContent {
  readonly elements?: Maybe<MapNode>;
  readonly others?: Maybe<MapNode>;
}

interface LongDivisionContent {
  readonly divident?: Maybe<MapNode>;
  readonly divisor?: Maybe<MapNode>;
  readonly quotient?: Maybe<MapNode>;
  readonly remainders?: Maybe<EntityListNode>;
}

export interface TabularContent {
  readonly cEl: {
    readonly cells: readonly (readonly CellEntry[])[];
    readonly rows: readonly ItemPosition[];
    readonly cols: readonly ItemPosition[];
    /** Who last set each row's height and each column's width. */
    readonly rHs?: Maybe<readonly SiteOperation[]>;
    readonly cWs?: Maybe<readonly SiteOperation[]>;
  };
  readonly oth?: Maybe<MapNode>;
  readonly nEl?: Maybe<MapNode>;
}

export interface CellEntry {
  /** The put that placed the cell's editor. */
  readonly si: SiteOperation;
  readonly vl?: Maybe<MapNode>;
  readonly span?: Maybe<CellSpan>;
}

/** The last row and column that a merged cell covers; absent where it covers one. */
export interface CellSpan {
  readonly ca: SiteOperation;
  readonly rSpan?: Maybe<ItemPosition>;
  readonly cSpan?: Maybe<ItemPosition>;
}

export interface BlocksContent {
  readonly chars: readonly CharInfo[];
  readonly styleMap?: StyleMap | undefined;
}

/** One character: its length in UTF-16 units unless that is 1, and the node of a block. */
export type CharInfo =
  | readonly [lamport: number, identifiers: Identifiers]
  | readonly [lamport: number, identifiers: Identifiers, length: number]
  | readonly [lamport: number, identifiers: Identifiers, length: 1, block: BlockNodeHolder];

export interface BlockNodeHolder {
  readonly crdt?: Maybe<CrdtNode>;
}

/** By style key. The values themselves stand in the blocks. */
type StyleMap = { readonly [key: string]: readonly StyleRange[] };

/** Both ends are included. */
export interface StyleRange {
  readonly from: number;
  readonly to: number;
  readonly si: SiteOperation;
}

/** What each kind of structure keeps, and the operation that changes it. */
export interface Structures {
  map: { content: readonly CrdtField[]; operation: MapOperation };
  enl: { content: readonly CrdtItem[]; operation: EntityListOperation };
  swel: { content: readonly CrdtItem[]; operation: SwapableEntityListOperation };
  tem: { content: TempElementsContent; operation: TempElementsOperation };
  togem: { content: ToggleElementsContent; operation: ToggleElementsOperation };
  lde: { content: LongDivisionContent; operation: LongDivisionOperation };
  tab: { content: TabularContent; operation: TabularOperation };
  blocks: { content: BlocksContent; operation: BlocksOperation };
}

export type StructureType = keyof Structures;

/** With the operations that came before what they change. */
export type NodeOf<T extends StructureType> = readonly [
  type: T,
  content: Structures[T]["content"],
  buffered?: Maybe<Structures[T]["operation"]>,
];

export type MapNode = NodeOf<"map">;
export type EntityListNode = NodeOf<"enl">;
export type CrdtNode = { [T in StructureType]: NodeOf<T> }[StructureType];

/** The document and two of its records, which are shared beside it. */
export interface CrdtRoot {
  readonly editor?: Maybe<MapNode>;
  readonly pageSettings?: Maybe<MapNode>;
  readonly theoremInfo?: Maybe<MapNode>;
}

// Operations

export type CrdtOperation = Structures[StructureType]["operation"];

/** Which fields of a record are shared, see `mapKinds`. */
export type MapKind = 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8;

export interface MapOperation {
  readonly type: "mu";
  readonly mk: MapKind;
  readonly ops: readonly FieldOperation[];
}

export type FieldOperation = FieldPut | CausalFieldUpdate | AlwaysObjectUpdate;

/** The field gets a new value, or none. */
interface FieldPut {
  readonly type: "fip";
  readonly pos: FieldPosition;
  readonly vl?: unknown;
  readonly ca: SiteOperation;
}

/** The value changes inside. Counts only for the version it was made on. */
interface CausalFieldUpdate {
  readonly type: "csfu";
  readonly pos: FieldPosition;
  readonly vl: CrdtOperation;
  readonly ca: SiteOperation;
}

/** Changes the inside of a field that counts as always there. */
interface AlwaysObjectUpdate {
  readonly type: "awf";
  readonly key: string;
  readonly dvl: object;
  readonly vl: CrdtOperation;
  readonly ca: SiteOperation;
}

export interface EntityListOperation {
  readonly type: "elu";
  readonly ops: readonly (ItemInsertion | ItemUpdate | ItemDeletion)[];
}

/** An item of a list that has an id. */
export interface Entity {
  readonly id: string;
}

export interface ItemInsertion {
  readonly type: "iti";
  readonly pos: ItemPosition;
  readonly vl: Entity;
  /** An undo or redo brings the item back; others may do the same at the same time. */
  readonly rec?: boolean | undefined;
}

export interface ItemUpdate {
  readonly type: "itu";
  readonly pos: ItemPosition;
  readonly vl: MapOperation;
  readonly ca: SiteOperation;
}

export interface ItemDeletion {
  readonly type: "itd";
  readonly pos: ItemPosition;
  readonly ca: SiteOperation;
}

export interface SwapableEntityListOperation {
  readonly type: "selu";
  readonly ops: readonly (ItemInsertion | ItemMove | MovableItemUpdate | MovableItemDeletion)[];
}

/** What a movable item is found by, wherever it stands by now. */
interface ItemIdentity {
  readonly id: string;
  readonly si: SiteOperation;
}

interface ItemMove extends ItemIdentity {
  readonly type: "itsw";
  readonly nPos: ItemPosition;
  /** A hint: where the item stood. */
  readonly oPos: ItemPosition;
  readonly ca: SiteOperation;
}

export interface MovableItemUpdate extends ItemIdentity {
  readonly type: "itu";
  readonly vl: MapOperation;
  readonly hPos: ItemPosition;
  readonly ca: SiteOperation;
}

interface MovableItemDeletion extends ItemIdentity {
  readonly type: "itd";
  readonly hPos: ItemPosition;
  readonly ca: SiteOperation;
}

export interface TempElementsOperation {
  readonly type: "temu";
  readonly layout?: Maybe<ElementsLayout>;
  readonly elementsMap?: Maybe<MapOperation>;
  readonly others?: Maybe<MapOperation>;
}

export interface ToggleElementsOperation {
  readonly type: "toemu";
  readonly elementsMap?: Maybe<MapOperation>;
  readonly others?: Maybe<MapOperation>;
}

export interface LongDivisionOperation {
  readonly type: "lde";
  readonly divident?: Maybe<MapOperation>;
  readonly divisor?: Maybe<MapOperation>;
  readonly quotient?: Maybe<MapOperation>;
  readonly remainders?: Maybe<EntityListOperation>;
}

/** What a table can do beside having cells, see `TabKinds`. */
export type TabKind = 1 | 2 | 3 | 4;

export interface TabularOperation {
  readonly type: "tabu";
  /** Absent in a buffer: the operation that it is joined with tells. */
  readonly tk?: TabKind | undefined;
  readonly cEl?: Maybe<CellsOperation>;
  readonly oth?: Maybe<MapOperation>;
  readonly nEl?: Maybe<MapOperation>;
}

export interface CellsOperation {
  readonly rows?: Maybe<readonly AxisOperation[]>;
  readonly cols?: Maybe<readonly AxisOperation[]>;
  readonly cells?: Maybe<readonly (CellPut | CellUpdate)[]>;
  readonly rHs?: Maybe<readonly SizePut[]>;
  readonly cWs?: Maybe<readonly SizePut[]>;
}

/** A row or column comes or goes. */
export type AxisOperation = { readonly type: "iti"; readonly pos: ItemPosition } | ItemDeletion;

export interface CellPut {
  readonly type: "cep";
  readonly ca: SiteOperation;
  readonly row: ItemPosition;
  readonly col: ItemPosition;
  readonly rec?: boolean | undefined;
  readonly vl: EditorModel;
  readonly span?: Maybe<CellSpan>;
}

export interface CellUpdate {
  readonly type: "ceu";
  readonly row: ItemPosition;
  readonly col: ItemPosition;
  readonly ca: SiteOperation;
  /** The put whose editor was changed. */
  readonly si: SiteOperation;
  readonly span?: Maybe<CellSpan>;
  readonly vl?: Maybe<MapOperation>;
}

export interface SizePut {
  readonly type: "itp";
  readonly pos: ItemPosition;
  readonly vl?: Maybe<number>;
  readonly ca: SiteOperation;
}

export interface BlocksOperation {
  readonly type: "blocks";
  readonly su?: Maybe<readonly StyleOperation[]>;
  readonly tu?: Maybe<TextUpdate>;
}

interface TextUpdate {
  readonly ins?: Maybe<readonly CharInsertion[]>;
  readonly del?: Maybe<readonly CharDeletion[]>;
  readonly up?: Maybe<readonly BlockUpdate[]>;
}

export type CharInsertion =
  | readonly [position: ItemPosition, text: string]
  | readonly [position: ItemPosition, block: Entity, rec: 0 | 1, record: Block];

export type CharDeletion = readonly [lamport: number, identifiers: Identifiers, deletedAt: number];

export interface BlockUpdate {
  readonly pos: ItemPosition;
  readonly vl: CrdtOperation;
  readonly ca: SiteOperation;
}

export interface StyleOperation {
  readonly ca: SiteOperation;
  readonly map: { readonly [key: string]: readonly StyleGroup[] };
}

/** A value, or none where the style was taken away, and the characters that get it. */
export interface StyleGroup {
  readonly vl?: unknown;
  readonly pos: readonly ItemPosition[];
}

/** One change of the document. */
export interface RootOperations {
  readonly editor?: Maybe<MapOperation>;
  readonly pageSettings?: Maybe<MapOperation>;
  readonly theoremInfo?: Maybe<MapOperation>;
}

// Carets

/** A `CursorRoute` that names characters instead of counting them, so that it stays at its text. */
export interface CrdtCursor {
  readonly lineIndex: ItemPosition;
  readonly charIndex?: Maybe<ItemPosition>;
  /** The caret stands behind the character, not before it. */
  readonly anchorRight?: boolean | undefined;
  readonly key?: Maybe<string | CellPosition>;
  readonly selected?: Maybe<CrdtCursor>;
  /** Several cells of the table at this position. */
  readonly keys?: Maybe<readonly CellPosition[]>;
  readonly controlled?: boolean | undefined;
  readonly listTypeSelect?: CursorRoute["listTypeSelect"];
  readonly controlSelectedInfo?: ControlSelectedInfo | undefined;
}

export interface CellPosition {
  readonly row: ItemPosition;
  readonly column: ItemPosition;
}

// Results

/** Stands for a part of the document that a merge didn't touch. */
export type Unchanged = "unchanged";

export interface MergedDocument {
  readonly editor: EditorModel | Unchanged;
  readonly crdtEditor: CrdtRoot;
  readonly pageSettings: PageSettings | undefined | Unchanged;
  readonly theoremInfo: TheoremInfo | undefined | Unchanged;
}
