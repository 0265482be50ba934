import type { SyncDeadLetterEvent } from '@shared/bridge/dead-letter';
import { groupBy } from '@shared/core/group-by';
import { isText, isUuid } from '@shared/core/guards';
import { jsonValue } from '@shared/core/json-column';
import { wholeOf } from '@shared/sdk/schema/references';
import { askedColumnsOf, textColumnsOf } from '@shared/sdk/schema/tables';
import type { MirrorRow, SdkStorageService } from '../../persistence/sdk-storage';
import {
  type PendingChange,
  type Verdict,
  waitingBase,
  waitingFields,
} from './change/pending-change';
import { partsIn } from './removal-basis';

/** Where people write sentences, in a column or within a document, beside what the catalogue names. */
const WRITTEN = 'name title text content description notes note comment bio'.split(' ');

function textsIn(table: string, fields: MirrorRow): readonly string[] {
  // A schedule is chosen, not written.
  const asked = new Set(askedColumnsOf(table));
  const written = new Set([...WRITTEN, ...textColumnsOf(table).filter((name) => !asked.has(name))]);
  const within = (value: object): readonly string[] =>
    Object.entries(value).flatMap(([name, member]) =>
      isText(member) && written.has(name) && !isUuid(member)
        ? member
        : within(Object(jsonValue(member))),
    );
  return within(fields);
}

function typedIn(change: PendingChange): readonly string[] {
  if (change.operation === 'delete') return [];
  const before = new Set(['', ...textsIn(change.table, waitingBase(change))]);
  return textsIn(change.table, waitingFields(change)).filter((text) => !before.has(text));
}

/** What was copied from a template stands there still. Only the whole names it. */
function copiedTexts(store: SdkStorageService, table: string, row: MirrorRow): readonly string[] {
  const link = wholeOf(table);
  const whole = link && store.getRawRowById(link.table, String(row[link.column]));
  if (link && whole) return copiedTexts(store, link.table, whole);
  const { template_id, source_template_id: id = template_id } = row;
  const templates = table.replace('plans', 'templates');
  const template = isText(id) ? store.getRowById(templates, id) : null;
  if (!template) return [];
  return [template, ...partsIn(store, templates, id)].flatMap((row) => textsIn(templates, row));
}

export interface LostChange {
  readonly change: PendingChange;
  readonly verdict?: Partial<Verdict> | undefined;
  readonly clientId?: string | null;
  /** What was to be stored within a new row, and is lost with it. */
  readonly parts?: readonly PendingChange[];
}

/** The changes that are told for themselves, each with itself and those made within its new row. */
export function byWhole(
  changes: readonly PendingChange[],
): ReadonlyMap<PendingChange, readonly PendingChange[]> {
  const created = new Map(
    changes.filter(({ operation }) => operation === 'insert').map((change) => [change.id, change]),
  );
  const wholeOfAll = (change: PendingChange): PendingChange => {
    const link = wholeOf(change.table)?.column;
    const whole = link && created.get(String(waitingFields(change)[link]));
    return whole ? wholeOfAll(whole) : change;
  };
  return groupBy(changes, wholeOfAll);
}

/** Tells the windows of a change that will never reach the server, and hands back its words. */
export function deadLetterOf(
  store: SdkStorageService,
  { change, verdict, clientId, parts = [] }: LostChange,
): SyncDeadLetterEvent {
  const copied = new Set(copiedTexts(store, change.table, waitingFields(change)));
  const typed = [...new Set([change, ...parts])]
    .flatMap(typedIn)
    .filter((text) => !copied.has(text));
  const text = typed.join('\n');
  return {
    table: change.table,
    id: change.id,
    operation: change.operation,
    code: verdict?.code || 'unknown',
    permissionReason: verdict?.permission_reason ?? null,
    message: verdict?.message ?? null,
    changedAt: change.timestamp,
    ...(change.about && { about: change.about }),
    ...(clientId && { clientId }),
    ...(text && { text }),
  };
}
