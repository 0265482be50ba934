/*
 * Draws the tables of the administration pages, with sorting, paging, selection and row actions.
 * `AdminDataTable` holds all rows and the chosen sort: it sorts first, cuts out one page and
 * passes that to `AdminTablePage`. The latter keeps no state, so an owner that sorts and pages by
 * other means can use it directly. A click on a head travels up through `onSort` and comes back as
 * a new `sort`; selection belongs to the caller throughout.
 */
import { type Sortable, type SortDirection, sortRows } from '@shared/core/sort-rows';
import { type ReactNode, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Checkbox } from '@/components/ui/checkbox';
import { EmptyState } from '@/components/ui/empty-state';
import { TableScroller } from '@/components/ui/table-scroller';
import { type IconName, UIcon } from '@/components/ui/uicon';
import { useListPage } from '@/hooks/use-list-page';
import type { PageNavigationState } from '@/hooks/use-paged-read';
import { cn } from '@/lib/cn';
import { type AdminAction, AdminActionGroup } from './admin-actions';
import { ListPager } from './list-pager';

/**
 * Rows on one page: 32 rows make a page of 30 and a page of 2.
 */
const PAGE_SIZE = 30;

/**
 * `cell` decides what is shown and the inherited `sortValue` what is compared, so a cell may hold
 * any markup. With neither `sortValue` nor `sortable`, the head is plain text and can't be
 * clicked.
 */
export interface AdminColumn<Row> extends Sortable<Row> {
  readonly id: string;
  readonly header: string;
  readonly cell: (row: Row) => ReactNode;
  readonly align?: 'left' | 'right';
  /** For layout only. Columns without a width share what is left. */
  readonly className?: string;
  /** Sortable without a `sortValue`: the owner of an `AdminTablePage` sorts. */
  readonly sortable?: boolean;
}

export interface AdminSortState {
  readonly columnId: string;
  readonly direction: SortDirection;
}

/**
 * The caller keeps the set and changes it in the two callbacks. It may hold keys of rows on other
 * pages, which the table neither shows nor clears.
 */
export interface AdminSelectionConfig {
  readonly selectedIds: ReadonlySet<string>;
  readonly onToggle: (id: string) => void;
  /** Gets the keys of the page that is shown. */
  readonly onToggleAll: (ids: readonly string[]) => void;
}

export interface AdminDataTableProps<Row> {
  /** Keep them stable: new columns sort all rows again. */
  columns: readonly AdminColumn<Row>[];
  rows: readonly Row[];
  /**
   * Must be unique and stay the same for a row: it is both the React key and the id used in the
   * selection.
   */
  rowKey: (row: Row) => string;
  /**
   * Read only when the table mounts; a later change has no effect, as the user's own choice has
   * taken its place.
   */
  defaultSort?: AdminSortState;
  /**
   * Turns the content of the first column into a button; the rest of the row doesn't react to
   * clicks.
   */
  onOpenRow?: (row: Row) => void;
  /**
   * Called for each visible row on every render, so it should be cheap. Without it the column of
   * actions is left out.
   */
  rowActions?: (row: Row) => readonly AdminAction[];
  selection?: AdminSelectionConfig | undefined;
  empty: { readonly title: string; readonly description?: string; readonly icon?: IconName };
  /** Identifies the page's search and filters: when it changes, the first page shows again. */
  scope?: string;
}

/**
 * The line between rows is drawn by the cells, because a table with separate borders draws none
 * for its rows.
 */
const CELL = 'h-8 border-hairline border-b pr-4 last:pr-0';
const HEAD = cn(
  CELL,
  'sticky top-0 z-sticky h-9 bg-surface-1 font-medium text-2xs text-foreground-muted',
);
/** Stays in view where the table scrolls sideways; what passes below it fades out. */
const ACTIONS =
  'sticky right-0 before:absolute before:inset-y-0 before:right-full before:w-4 before:bg-inherit before:[mask-image:linear-gradient(to_left,black,transparent)]';

export function AdminDataTable<Row>({
  rows,
  defaultSort,
  scope,
  ...table
}: AdminDataTableProps<Row>) {
  // Undefined until a head is clicked, if the caller gives no default.
  const [sort, setSort] = useState(defaultSort);
  const sortedBy = table.columns.find(({ id }) => id === sort?.columnId);
  const direction = sort?.direction ?? 'asc';
  // Sorting comes before cutting, so the order runs through all pages and not just through the one
  // in view.
  const sorted = useMemo(() => sortRows(rows, sortedBy, direction), [rows, sortedBy, direction]);
  // The last argument names the list being paged. As text it compares by content: a new scope or
  // sort leads back to the first page, while refreshed rows under the same scope and sort keep the
  // page.
  const { shown, paging } = useListPage(sorted, PAGE_SIZE, JSON.stringify([scope, sort]));
  return <AdminTablePage {...table} rows={shown} sort={sort} onSort={setSort} paging={paging} />;
}

/**
 * Here `rows` is a single page, while `paging.total` counts the whole list. `sort` only marks the
 * heads; the rows must already be in that order.
 */
interface AdminTablePageProps<Row> extends Omit<AdminDataTableProps<Row>, 'defaultSort' | 'scope'> {
  sort: AdminSortState | undefined;
  onSort: (sort: AdminSortState) => void;
  paging: PageNavigationState;
}

/** One page of a table whose rows are sorted and cut elsewhere. */
export function AdminTablePage<Row>(props: AdminTablePageProps<Row>) {
  const { columns, rows, rowKey, rowActions, selection, empty, sort, onSort, paging } = props;
  const { t } = useTranslation();
  // Asks for the total, not for the rows of this page, so a page without rows isn't mistaken for
  // an empty list. The table's head disappears along with the rows.
  if (paging.total === 0) return <EmptyState {...empty} className="py-12" />;
  const selectLabel = t('admin.shell.selectRow');

  return (
    <>
      <TableScroller>
        <table className="w-full border-separate border-spacing-0 text-left">
          <thead>
            <tr>
              {selection && (
                <th className={cn(HEAD, 'w-7 min-w-7 pr-0')}>
                  <SelectAll ids={rows.map(rowKey)} {...selection} />
                </th>
              )}
              {columns.map((column) => (
                <HeadCell key={column.id} column={column} sort={sort} onSort={onSort} />
              ))}
              {rowActions && (
                <th className={cn(HEAD, ACTIONS, 'w-0')} aria-label={t('admin.shell.actions')} />
              )}
            </tr>
          </thead>
          <tbody>
            {rows.map((row) => (
              <TableRow key={rowKey(row)} row={row} table={props} selectLabel={selectLabel} />
            ))}
          </tbody>
        </table>
      </TableScroller>
      <ListPager paging={paging} />
    </>
  );
}

/**
 * Reports every key in view on each change, whether the box was ticked or not; the caller decides
 * if that means adding or removing them.
 */
function SelectAll({
  ids,
  selectedIds,
  onToggleAll,
}: AdminSelectionConfig & { ids: readonly string[] }) {
  const { t } = useTranslation();
  // Counts only the keys in view. With rows 30 and 31 shown and only 30 selected, 1 of 2 gives the
  // half-ticked state; selected rows on other pages don't matter.
  const selected = ids.filter((id) => selectedIds.has(id)).length;
  return (
    <Checkbox
      className="flex"
      aria-label={t('admin.shell.selectAll')}
      checked={selected === ids.length}
      indeterminate={selected > 0 && selected < ids.length}
      onChange={() => onToggleAll(ids)}
    />
  );
}

interface HeadCellProps<Row> {
  column: AdminColumn<Row>;
  sort: AdminSortState | undefined;
  onSort: (sort: AdminSortState) => void;
}

const ARIA_SORT = { asc: 'ascending', desc: 'descending' } as const;

/**
 * A click on an unsorted column sorts it ascending, and further clicks switch between the two
 * directions; there is no way back to unsorted. An unsorted head keeps an invisible arrow, so its
 * width doesn't jump when sorting starts.
 */
function HeadCell<Row>({ column, sort, onSort }: HeadCellProps<Row>) {
  const { id, header, align, className, sortValue, sortable } = column;
  // Undefined for each column but the sorted one, which also leaves out `aria-sort`.
  const direction = sort?.columnId === id ? sort.direction : undefined;
  return (
    <th
      aria-sort={direction && ARIA_SORT[direction]}
      className={cn(
        HEAD,
        'whitespace-nowrap uppercase tracking-wide',
        align === 'right' && 'text-right',
        className,
      )}
    >
      {sortValue || sortable ? (
        <button
          type="button"
          onClick={() => onSort({ columnId: id, direction: direction === 'asc' ? 'desc' : 'asc' })}
          className={cn(
            'inline-flex items-center gap-1 rounded-inner uppercase hover:text-foreground',
            align === 'right' && 'flex-row-reverse',
            direction && 'text-foreground',
          )}
        >
          {/* The text, not the arrow, stands on the line of the other heads. */}
          <span className="self-baseline">{header}</span>
          <UIcon
            name={direction === 'desc' ? 'arrow-down' : 'arrow-up'}
            size={12}
            className={cn(!direction && 'invisible')}
          />
        </button>
      ) : (
        header
      )}
    </th>
  );
}

interface TableRowProps<Row> {
  row: Row;
  table: AdminTablePageProps<Row>;
  selectLabel: string;
}

/**
 * The row always has a background of its own, because the sticky cell of actions inherits it.
 * Without one, the cells that scroll beneath the actions would show through.
 */
function TableRow<Row>({ row, table, selectLabel }: TableRowProps<Row>) {
  const { columns, rowKey, onOpenRow, rowActions, selection } = table;
  const isSelected = selection?.selectedIds.has(rowKey(row)) ?? false;
  return (
    <tr className={isSelected ? 'bg-surface-2 shadow-row' : 'bg-surface-1'}>
      {selection && (
        <td className={cn(CELL, 'pr-0')}>
          <Checkbox
            className="flex"
            aria-label={selectLabel}
            checked={isSelected}
            onChange={() => selection.onToggle(rowKey(row))}
          />
        </td>
      )}
      {columns.map(({ id, cell, align, className }, index) => (
        <td
          key={id}
          className={cn(
            CELL,
            'whitespace-nowrap',
            index === 0 ? 'font-medium' : 'text-foreground-muted',
            align === 'right' && 'figures text-right',
            className,
          )}
        >
          {index === 0 && onOpenRow ? (
            <button
              type="button"
              onClick={() => onOpenRow(row)}
              className="block max-w-full truncate rounded-inner underline-offset-4 hover:underline"
            >
              {cell(row)}
            </button>
          ) : (
            cell(row)
          )}
        </td>
      ))}
      {rowActions && (
        <td className={cn(CELL, ACTIONS, 'bg-inherit')}>
          {/* Where the table may scroll, what hangs over its edge would make it scroll. */}
          <div className="@4xl:-mr-2">
            <AdminActionGroup actions={rowActions(row)} />
          </div>
        </td>
      )}
    </tr>
  );
}
