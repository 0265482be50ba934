import type { Silo } from '../silo';
import type { Access } from './access';

/** How a column's value looks in a row as the server sends it. */
export type ColumnKind =
  | 'uuid'
  | 'text'
  /** An instant, ISO 8601 in UTC. */
  | 'instant'
  /** A civil date, `YYYY-MM-DD`. */
  | 'day'
  | 'number'
  /** A number that the server may write as decimal text; queries turn it into a number. */
  | 'decimal'
  | 'boolean'
  | 'list'
  /** Any JSON value, or its text. */
  | 'json';

/**
 * Column names by kind, separated by blanks. A column may be absent or null unless a `!` follows
 * its name; `:100` limits a text to 100 characters.
 */
export type ColumnGroups = { readonly [K in ColumnKind]?: string };

export type WriteRoute = 'create' | 'update' | 'delete';

/**
 * How a row leads to the client whom it is about. Each link is enough by itself. Staff who lose a
 * client lose these rows, and trainers see only those of their own clients.
 */
export interface ClientScope {
  /** Column with the client's user id. */
  readonly client?: string;
  /** Column with the id of one of the client's contracts. */
  readonly contract?: string;
  /** Column with the key of a row that leads to the client itself, and that row's table. */
  readonly parent?: readonly [column: string, table: string];
  /** Column with the key of a row that the whole company shares, and that row's table. */
  readonly sharedThrough?: readonly [column: string, table: string];
  /** Column that is true on rows which belong to the company, whatever they link to. */
  readonly sharedWhen?: string;
  /** Column that is null on rows which belong to the company. */
  readonly sharedWithout?: string;
}

export interface TableDefinition {
  /**
   * Every column of the table beside `id`, `created_at`, `updated_at`, `deleted_at` and
   * `sync_version`. Left out while the columns are not known in full: queries drop what is not
   * named here, so a table without columns is read as it is. The first feature to use such a table
   * lists all of its columns.
   */
  readonly columns?: ColumnGroups;
  /** The words that the server knows for a text column such as `status`, in the order of lists. */
  readonly words?: Readonly<Record<string, readonly string[]>>;
  /**
   * Columns that hold a document in which several people may edit different items at a time, such
   * as the meals of a plan. They are merged item by item.
   */
  readonly documents?: string;
  /**
   * Members of these documents that say what others mean: a 3 is a Wednesday, or the third of the
   * month. They are taken from one version together.
   */
  readonly meanings?: Readonly<Record<string, string>>;
  /** Members of these documents that are a sum of others, with what one of each counts. */
  readonly sums?: Readonly<Record<string, Readonly<Record<string, number>>>>;
  /**
   * Columns in which several people write words, say when something is due or link a clip. None replaces a
   * colleague's that its author hasn't seen: the user chooses between the two. The same holds for columns
   * that stand together. In every other column, such as a level or a colour, the later edit counts.
   */
  readonly texts?: string;
  /**
   * Columns that only mean something beside one another, such as an amount and its unit. An edit of
   * one writes all of them, so that no figure ever gets the unit of another version. Those of them that
   * are `computed`, such as a set's volume, follow from the others.
   */
  readonly together?: string;
  /**
   * Columns that nobody has typed, such as a total, a place in a list or who has assigned it. So nobody is
   * asked whose version counts.
   */
  readonly computed?: string;
  /**
   * Columns that say since or until when another one holds. They come from the same version as that
   * one, and two who finish the same thing don't disagree.
   */
  readonly since?: Readonly<Record<string, string>>;
  /**
   * Columns that tell what a client is asked for. Before an edit changes one of them, a deleted copy of
   * the row keeps what was asked for until then (`days/past-rows`). `deleted_at` stands for a deletion.
   */
  readonly asks?: string;
  readonly access: Access;
  /**
   * The mirror's indexes, one line per list: the columns that it filters by equality, then the one
   * that it is ordered or bounded by, as in `'status due_date'`. Columns that name a client or a
   * parent row are indexed without being listed. Existing mirrors follow when they next open.
   */
  readonly indexes?: readonly string[];
  /** Columns that no role may read or write. */
  readonly hidden?: string;
  readonly scope?: ClientScope;
  /**
   * Column with the key of the row that this one is a part of, as a lesson is of its module. Rows that
   * lead to their client only through a parent are parts of it anyway.
   */
  readonly partOf?: string;
  /** Filter of tables in which everybody sees only their own, whatever the role. */
  readonly personal?: string;
  /** Column with a row's author, when trainers may change only what they have written. */
  readonly author?: string;
  /** Column that keys a row, `id` unless given. */
  readonly key?: string;
  /** False for tables that no page addresses by name. */
  readonly channel?: false;
  /** False for tables that are fetched only when a screen asks for them. */
  readonly fullMirror?: false;
  /** False for tables that a repair doesn't re-read into the windows. */
  readonly hydrate?: false;
  /** False when a delete removes the row outright. */
  readonly softDelete?: false;
  /** Silos that serve the table's pull under version 2. */
  readonly silos?: readonly Silo[];
  /** Writes that version 2 offers for the table. */
  readonly writes?: readonly WriteRoute[];
  /** Columns that point to another table and whose name doesn't show which one. */
  readonly references?: Readonly<Record<string, string>>;
  /** Members that hold rows of a child table inside a row, and the child's column that points back. */
  readonly embeds?: Readonly<Record<string, readonly [table: string, column: string]>>;
}
