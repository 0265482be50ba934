import type { SyncDeadLetterEvent } from '@shared/bridge/dead-letter';
import { dateOnly } from '@shared/days/civil-day';
import { type DayTerm, overlap } from '@shared/days/day-term';
import { displayNameOf } from '@shared/people/display-name';
import type { TableRow } from '@shared/sdk/table-row';
import { joinFacts } from '@shared/text/join-facts';
import { isLater } from '../persistence/store/instants';
import type { MainSdkService } from '../sdk/main-sdk-service';
import { activePlans } from '../sdk/offline/edits/nutrition-plans';

/** In what two assignments of one thing agree. Any two nutrition plans do: a client follows only one. */
const SAME_IN = {
  habits: 'name',
  nutrition_plans: 'company_id',
  supplement_plans: 'source_template_id',
  surveys: 'name',
  workout_plans: 'template_id',
} as const;

/** Each table has some of these columns. */
type Assignment = Omit<
  Partial<TableRow<'supplement_plans'> & TableRow<'workout_plans'>>,
  'status'
> & {
  readonly status?: string | null;
};

const isAssigned = (table: string): table is keyof typeof SAME_IN => Object.hasOwn(SAME_IN, table);

/** The days on which it asks for something; null for what was ended by hand. */
function termOf({ status, is_active, archived_at, ...row }: Assignment): DayTerm | null {
  if ((status ?? 'active') !== 'active' || is_active === false || archived_at) return null;
  return { from: dateOnly(row.start_date), to: dateOnly(row.end_date) };
}

/**
 * Tells a user what colleagues have assigned to a client as well, and which nutrition plan has taken the
 * place of the user's own. `news` are the rows that a pull has brought, so each is told once.
 */
export function assignedTwice(
  service: Pick<MainSdkService, 'getOfflineRepo' | 'getUserId'>,
  table: string,
  news: Iterable<string>,
): SyncDeadLetterEvent[] {
  const userId = service.getUserId();
  if (!isAssigned(table) || !userId) return [];
  const moment = service.getOfflineRepo(table).moment();
  const { reader, clientOf, calendarOf } = moment;
  const nameOf = (id: string) => displayNameOf(reader.get('profiles', id) ?? undefined);
  const same = (row: Assignment) => row[SAME_IN[table]];

  return [...reader.byIds(table, news).values()].flatMap((theirs) => {
    const [clientId, author] = [clientOf(theirs), theirs.created_by];
    if (!clientId || !author || author === userId || !same(theirs)) return [];
    const term = overlap(termOf(theirs), { from: calendarOf(theirs).today, to: null });
    const plan = table === 'nutrition_plans' && reader.get(table, theirs.id);
    if (!term || (plan && activePlans(moment, plan)[0]?.id !== plan.id)) return [];

    const contracts = reader.rows('client_contracts', { where: { client_id: clientId } });
    const client_contract_id = { in: contracts.map(({ id }) => id) };
    const ours: Assignment | undefined = reader
      .rows(table, {
        where: { client_contract_id, created_by: userId },
        orderBy: { created_at: 'desc' },
      })
      .filter((row) => same(row) === same(theirs))
      // Whichever computer found both nutrition plans first has switched off the earlier one.
      .find(
        (row) => overlap(termOf(row), term) || (plan && !isLater(plan.created_at, row.updated_at)),
      );
    if (!ours) return [];
    return {
      table,
      id: theirs.id,
      operation: 'insert',
      code: plan ? 'replaced' : 'assigned_twice',
      permissionReason: null,
      message: null,
      clientId,
      about: joinFacts(nameOf(clientId), ours.name ?? ours.source_template_name),
      colleague: nameOf(author) ?? '',
    };
  });
}
