/** The stored text of one `metric_entries` row before and after a write; a side is absent for an insert or a delete. */
export interface StoredChange {
  readonly before?: string;
  readonly after?: string;
}
