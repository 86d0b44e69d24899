/** What the border designer sets beside the rules. */
export interface TableProperties {
  readonly tableWidth: "grow" | "full-width";
  /** In centimetres. */
  readonly columnWidth: "auto" | number;
  /** The selected column. */
  readonly columnIndex: number;
}

export interface TablePropertiesHandler {
  notifiy(properties: TableProperties): void;
}

/**
 * Between the designer's panel and the table, which stands inside an editor of its own. Only one
 * designer is open at a time.
 */
export const tablePropertiesBus = {
  data: null as TableProperties | null,
  modelHandler: null as TablePropertiesHandler | null,
  tablePropertiesHandler: null as TablePropertiesHandler | null,

  subscribeModelHandler(handler: TablePropertiesHandler): void {
    tablePropertiesBus.modelHandler = handler;
    if (tablePropertiesBus.data) handler.notifiy(tablePropertiesBus.data);
  },
  subscribeTablePropertiesHandler(handler: TablePropertiesHandler): void {
    tablePropertiesBus.tablePropertiesHandler = handler;
    if (tablePropertiesBus.data) handler.notifiy(tablePropertiesBus.data);
  },
  unsubscribeModelHandler(): void {
    tablePropertiesBus.modelHandler = null;
    tablePropertiesBus.data = null;
  },
  unsubscribeTablePropertiesHandler(): void {
    tablePropertiesBus.tablePropertiesHandler = null;
    tablePropertiesBus.data = null;
  },

  changeData(properties: TableProperties): void {
    tablePropertiesBus.data = properties;
    tablePropertiesBus.modelHandler?.notifiy(properties);
    tablePropertiesBus.tablePropertiesHandler?.notifiy(properties);
  },
};
