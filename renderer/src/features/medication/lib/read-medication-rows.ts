/*
 * Reads all rows of a table through the IPC bridge, page by page, and returns them in the order of
 * their ids. The total reported with each page is checked against what has been collected so far,
 * and the loop ends when both agree. With 450 rows it asks at offsets 0, 200 and 400 and returns
 * after the third page. Anything that does not add up is thrown as a `MedicationError`, which
 * `attempt` can turn into a message.
 */
import type { PageQuery } from '@shared/mirror/page-query';
import type { EntityName } from '@shared/sdk/entity-channels';
import type { EntityRows } from '@shared/sdk/table-row';
import { ipc, unwrap } from '@/lib/ipc';
import { MedicationError } from './medication-error';

const PAGE_SIZE = 200;
/**
 * Checked against the reported total, so a table that is too large is refused after its first
 * page. With full pages, the limit amounts to 100 requests.
 */
const MAX_ROWS = 20_000;

/**
 * An aborted read ends here as well, with the same key as a read whose counts do not match.
 */
function assertComplete(isComplete: boolean): void {
  if (!isComplete) throw new MedicationError('medication.incompleteData');
}

/** Every irregularity fails the whole read: a part of the rows gives a plausible but wrong curve. */
export async function readMedicationRows<E extends EntityName>(
  table: E,
  params: Pick<PageQuery, 'filters' | 'withPast'>,
  signal?: AbortSignal,
): Promise<EntityRows[E][]> {
  // Keyed by id, so that a row delivered twice does not raise the size and is noticed below.
  const rows = new Map<unknown, EntityRows[E]>();
  for (;;) {
    assertComplete(!signal?.aborted);
    // The number of rows held can serve as the next offset because each page was proven to add
    // exactly its own length.
    const offset = rows.size;
    // Sorting by id gives all pages one common sequence; without it, an offset could skip or
    // repeat rows.
    const { items, total } = unwrap(
      await ipc
        .entity(table)
        .getPageAdvanced({ ...params, offset, limit: PAGE_SIZE, orderBy: 'id', orderDir: 'ASC' }),
    );
    // The signal is tested again because it may have fired during the request. The integer test
    // also turns away NaN, which would never equal the size.
    assertComplete(!signal?.aborted && Number.isInteger(total) && total >= 0);
    if (total > MAX_ROWS) throw new MedicationError('medication.tooManyEvents');
    for (const row of items) rows.set(row.id, row);
    // A repeated id shows here: a second page of 200 with one known id gives a size of 399 instead
    // of 400.
    assertComplete(items.length <= PAGE_SIZE && rows.size === offset + items.length);
    // An empty table returns at once, as 0 equals 0.
    if (rows.size === total) return [...rows.values()];
    // More rows than the total means that the table changed while it was read. An empty page
    // before the total is reached would otherwise repeat the same request without end.
    assertComplete(rows.size < total && items.length > 0);
  }
}
