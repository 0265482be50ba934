import { requiresHealthPolicy } from '@shared/health/health-tables';
import type { MirrorRow } from '../store/rows';

interface Rules {
  /** Returns the row, a redacted copy of it, or null when it must not be read. */
  readonly admit: (table: string, row: MirrorRow, actor: string) => MirrorRow | null;
  /** One admission for the rows of one query, all checked against the same consent state. */
  readonly admitBatch?: (actor: string) => (table: string, row: MirrorRow) => MirrorRow | null;
  readonly canPage?: (actor: string, table: string) => boolean;
  readonly canFilter?: (actor: string, table: string, fields: readonly string[]) => boolean;
  /** The people whose rows in a table admission may drop. */
  readonly subjectsLosingRows?: (actor: string, table: string) => readonly string[];
}

const certified = (ask: () => boolean): boolean => {
  try {
    return ask() === true;
  } catch {
    return false;
  }
};

/**
 * The gate that every query passes last. The health rules are installed here once, when the process
 * loads; the store itself knows none of them.
 */
export class HealthAdmission {
  #rules: Rules | null = null;

  install(
    admit: Rules['admit'],
    admitBatch?: Rules['admitBatch'],
    canPage?: Rules['canPage'],
    canFilter?: Rules['canFilter'],
    subjectsLosingRows?: Rules['subjectsLosingRows'],
  ) {
    this.#rules = { admit, admitBatch, canPage, canFilter, subjectsLosingRows };
  }

  /** `owner` is called only when the rules need to know the viewer. */
  admitHealthRows(table: string, rows: MirrorRow[], owner: () => string | null): MirrorRow[] {
    const rules = this.#rules;
    if (!rules || table.startsWith('_') || rows.length === 0) return rows;
    const actor = owner();
    if (actor === null) return requiresHealthPolicy(table) ? [] : rows;
    const { admit } = rules;
    const admitOne =
      rules.admitBatch?.(actor) ?? ((name: string, row: MirrorRow) => admit(name, row, actor));
    const admitted: MirrorRow[] = [];
    for (const row of rows) {
      const kept = admitProjected(table, row, admitOne);
      if (kept) admitted.push(kept);
    }
    return admitted;
  }

  /** True when counting, ordering and paging in SQL gives what they give after admission. */
  canPage(table: string, owner: string | null): boolean {
    if (!this.#rules) return true;
    const { canPage } = this.#rules;
    return owner !== null && canPage !== undefined && certified(() => canPage(owner, table));
  }

  /** Null when anybody's rows may be dropped. */
  subjectsLosingRows(table: string, owner: string | null): readonly string[] | null {
    if (this.canPage(table, owner)) return [];
    return owner === null ? null : (this.#rules?.subjectsLosingRows?.(owner, table) ?? null);
  }

  /** True when admission can't change these fields on any row that it keeps. */
  canFilter(table: string, fields: readonly string[], owner: string | null): boolean {
    if (!this.#rules) return true;
    const { canFilter } = this.#rules;
    return (
      owner !== null && canFilter !== undefined && certified(() => canFilter(owner, table, fields))
    );
  }
}

/** A projected day was computed from several sources: all of them must be open to the reader. */
function admitProjected(
  table: string,
  row: MirrorRow,
  admit: (table: string, row: MirrorRow) => MirrorRow | null,
): MirrorRow | null {
  const sources = row.__dailyMirrorSourceTypes;
  if (table !== 'metric_entries' || row.__dailyMirror !== true || !Array.isArray(sources)) {
    return admit(table, row);
  }
  const open = sources.every((source) => admit(table, { ...row, source_type: source }) !== null);
  return open ? row : null;
}
