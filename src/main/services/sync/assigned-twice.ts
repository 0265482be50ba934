import type { SyncDeadLetterEvent } from '@shared/bridge/dead-letter';
import { displayNameOf } from '@shared/people/display-name';
import type { TableRow } from '@shared/sdk/table-row';
import { joinFacts } from '@shared/text/join-facts';
import { isLater } from '../persistence/store/instants';
import type { MainSdkService } from '../sdk/main-sdk-service';

/** In what two assignments of one thing agree. Any two nutrition plans do: a client follows only one. */
const SAME_IN = {
  habits: 'name',
  nutrition_plans: 'company_id',
  supplement_plans: 'source_template_id',
  surveys: 'name',
  workout_plans: 'template_id',
} as const;

/** Each table has some of these columns. */
type Assignment = Partial<Omit<TableRow<'supplement_plans'> & TableRow<'workout_plans'>, 'status'>>;

const isAssigned = (table: string): table is keyof typeof SAME_IN => Object.hasOwn(SAME_IN, table);

const listed = (names: readonly (string | null | undefined)[]) =>
  [...new Set(names.filter(Boolean))].join(', ');

/**
 * Tells a user what a colleague had already assigned to clients when the user assigned the same without having
 * seen it. Nobody else is told: the colleague might take theirs back as well, and whoever has seen the first
 * means the second. `news` are the rows that a pull has brought.
 */
export function assignedTwice(
  service: Pick<MainSdkService, 'getOfflineRepo' | 'getUserId'>,
  table: string,
  news: ReadonlySet<string>,
): SyncDeadLetterEvent | null {
  const userId = service.getUserId();
  if (!isAssigned(table) || !userId || news.size === 0) return null;
  const { reader, clientOf } = service.getOfflineRepo(table).moment();
  const keyOf = (row: Assignment) => `${clientOf(row)} ${row[SAME_IN[table]]}`;
  const orderBy = { created_at: 'asc' } as const;
  const [id, created_by] = [[...news], userId];
  const theirs: Assignment[] = reader.rows(table, {
    where: { id: { in: id }, created_by: { not: userId } },
    orderBy,
  });
  const since = theirs[0]?.created_at;
  if (!since) return null;
  // What comes together with theirs was assigned at another computer, which may have shown theirs by then.
  const ours: Assignment[] = reader.rows(table, {
    where: { id: { notIn: id }, created_by, updated_at: { gt: since } },
    orderBy,
  });
  if (ours.length === 0) return null;
  const madeAt = new Map(ours.map((row) => [keyOf(row), row.created_at]));
  const twice = theirs.filter((row) => {
    const isThere = !row.archived_at && row[SAME_IN[table]] && clientOf(row);
    return isThere && isLater(madeAt.get(keyOf(row)), row.created_at);
  });
  const [first] = twice;
  if (!first?.id) return null;
  const clients = [...new Set(twice.map(clientOf))];
  const nameOf = (id: string | null | undefined) =>
    id && displayNameOf(reader.get('profiles', id) ?? undefined);
  return {
    table,
    id: first.id,
    operation: 'insert',
    code: 'assigned_twice',
    permissionReason: null,
    message: null,
    clientId: clients.length === 1 ? clients[0] : null,
    about: joinFacts(
      listed(twice.map((row) => row.name ?? row.source_template_name)),
      listed(clients.map(nameOf)),
    ),
    colleague: listed(twice.map((row) => nameOf(row.created_by))),
  };
}
