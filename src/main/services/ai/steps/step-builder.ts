import { randomUUID } from 'node:crypto';
import type { AiAction } from '@shared/ai/action-payloads';
import { requireAi, requireInput } from '@shared/ai/ai-error';
import { domainOf } from '@shared/ai/domain-sources';
import type {
  AiChangeStep,
  AiClientContext,
  AiProposal,
  AiRecordReference,
} from '@shared/ai/records';
import { canonicalJson } from '@shared/core/canonical-json';
import { asRecord, textOrNull, type UnknownRecord } from '@shared/core/guards';
import type { ClientDay } from '@shared/days/client-day';
import { extractLocalizedNameMap } from '@shared/exercises/exercise-columns';
import { exerciseDisplayName } from '@shared/exercises/localized-texts';
import { PermissionChecker } from '@shared/sdk/permission-checker';
import type { Permission } from '@shared/sdk/schema/access';
import { wholeOf } from '@shared/sdk/schema/references';
import { tableColumnAllowSets } from '@shared/sdk/schema/tables';
import { joinFacts } from '@shared/text/join-facts';
import { resolveActivityType } from '@shared/training/activity-catalogue';
import { hash, key, rowVersion } from '../digests';
import { type AiReadSession, type AiRecord, isInScope, once, rowsOf } from '../reads/read-session';
import { resolveRef } from '../reads/resolve-ref';
import { type AiReferences, CATALOG_PREFIX } from '../references';
import { sanitizeAiData } from '../sanitize';
import { type Remark, remark } from './remarks';

export const TARGET_CHANGED = 'Ziel geändert oder falscher Typ.';

/** Undefined means "leave as it is", null means "clear". */
export const withoutUndefined = (values: UnknownRecord): UnknownRecord =>
  Object.fromEntries(Object.entries(values).filter(([, value]) => value !== undefined));

export const omit = (row: UnknownRecord, names: readonly string[]): UnknownRecord =>
  Object.fromEntries(Object.entries(row).filter(([name]) => !names.includes(name)));

export const pick = (row: UnknownRecord, columns: string): UnknownRecord =>
  withoutUndefined(Object.fromEntries(columns.split(' ').map((c) => [c, row[c] ?? undefined])));

/** Where a row stands among others. A reading comes after those of its day. */
export const PLACES = ['order_index', 'day_index', 'order_in_day', 'measured_at'];

/** What changes by itself: places, and what phones and the server write into rows. */
const MOVING = [
  ...PLACES,
  ...['updated_at', 'sync_version', 'status', 'completed_at', 'current_value'],
];

export const valuesBefore = (row: UnknownRecord, columns: readonly string[]): UnknownRecord =>
  Object.fromEntries(columns.map((column) => [column, row[column] ?? null]));

/** Collects the steps of one proposal, and what they rest on. */
export class StepBuilder {
  readonly steps: AiChangeStep[] = [];
  readonly ctx: AiClientContext;
  /** When the change was proposed. */
  readonly createdAt: string;
  /** The record that the action changes, if it changes one. */
  target: AiRecord | undefined;
  readonly #references = new Map<string, AiRecordReference>();
  readonly #restsOn = new Set<string | undefined>();
  readonly #ofClient = new Map<string, Promise<readonly UnknownRecord[]>>();
  readonly #resolved = new Map<string, Promise<AiRecord>>();
  /** By id. Several days of a plan may have the same exercise: a label says of which one it is. */
  readonly #names = new Map<unknown, string | null>();

  constructor(
    readonly reads: AiReadSession,
    private readonly refs: AiReferences,
    /** What the trainer saw, when it is built anew for the approval. */
    readonly shown?: AiProposal,
  ) {
    this.ctx = reads.context;
    this.createdAt = shown?.createdAt ?? new Date().toISOString();
  }

  get references(): readonly AiRecordReference[] {
    return [...this.#references.values()];
  }

  get basis(): string {
    return hash([...this.#restsOn].sort());
  }

  /** Notes down what the steps rest on without saying it: by default all but what moves by itself. */
  restOn({ table, row }: AiRecord, columns?: string): void {
    const values = columns ? pick(row, columns) : omit(row, MOVING);
    this.#restsOn.add(canonicalJson([table, key(row), values]));
  }

  /** The columns that tie a new row to the granted client. */
  get ofClient() {
    return { user_id: this.ctx.clientId, company_id: this.ctx.identity.companyId };
  }

  get ofContract() {
    return { ...this.ofClient, client_contract_id: this.ctx.contractId };
  }

  /** The client's day on which the change is proposed: what was right then is so on the next morning. */
  clientDay(): Promise<ClientDay> {
    return this.reads.clientDay(this.createdAt);
  }

  /** The nth new row gets the id of the nth that was shown. */
  #newId(): string {
    const added = (steps: readonly AiChangeStep[]) => steps.filter(({ targetId }) => !targetId);
    return added(this.shown?.steps ?? [])[added(this.steps).length]?.id ?? randomUUID();
  }

  /** Returns the key of the row that the step writes. */
  add(table: string, given: UnknownRecord, target?: AiRecord, label?: string): string {
    const values = withoutUndefined(given);
    const columns = Object.keys(values);
    const allowed = tableColumnAllowSets.get(table);
    requireInput(
      allowed && columns.every((column) => allowed.has(column)),
      'Der Vorschlag enthält unbekannte Fachfelder.',
    );
    requireAi(!target || target.table === table, 'version_conflict', TARGET_CHANGED);
    const mayWrite = this.#may(target ? 'edit' : 'create', table);
    requireAi(mayWrite, 'scope_denied', 'Keine Schreibberechtigung.');
    if (target && columns.length === 0) return key(target.row);

    const names = [label, values.name, values.title, target?.row.name, target?.row.title];
    const name = names.map(textOrNull).find(Boolean);
    const shown = joinFacts(name, this.#nameOfWhole({ table, row: { ...target?.row, ...values } }));
    const id = target ? randomUUID() : this.#newId();
    const step = { id, table, values, ...(shown && { label: shown }) };
    if (!target) {
      this.steps.push({ ...step, operation: 'create' });
      return step.id;
    }
    this.#addOn(target, {
      ...step,
      operation: 'update',
      before: valuesBefore(target.row, columns),
    });
    return key(target.row);
  }

  /** Changes more of a row that the proposal may already create or change. */
  async amend(record: AiRecord, values: UnknownRecord): Promise<void> {
    const { table, row } = record;
    const index = this.steps.findIndex(({ id, targetId = id }) => targetId === key(row));
    const step = this.steps[index];
    if (!step) return void this.add(table, values, record, await this.nameOf(record));
    const before = step.before && {
      before: { ...valuesBefore(row, Object.keys(values)), ...step.before },
    };
    this.steps[index] = { ...step, values: { ...step.values, ...values }, ...before };
  }

  /** Adds to the label of a row what its values don't say. If that changes, it isn't approved. */
  tell({ table, row }: AiRecord, name: Remark, ...about: readonly unknown[]): void {
    const index = this.steps.findIndex(({ id, targetId = id }) => targetId === key(row));
    const step = this.steps[index];
    const text = remark(this.reads.deps.language(), name, ...about);
    if (step) this.steps[index] = { ...step, label: joinFacts(step.label, text) };
    this.restOn({ table, row: { id: row.id, name, about } });
  }

  async remove(record: AiRecord): Promise<void> {
    const { table, row } = record;
    requireAi(this.#may('delete', table), 'scope_denied', 'Keine Löschberechtigung.');
    this.#addOn(record, {
      id: randomUUID(),
      table,
      operation: 'delete',
      label: joinFacts((await this.nameOf(record)) || table, this.#nameOfWhole(record)),
      values: {},
      before: sanitizeAiData(row),
    });
  }

  /** As the screens call it: not all that a trainer must recognise has a name of its own. */
  async nameOf({ table, row }: AiRecord): Promise<string> {
    const language = this.reads.deps.language();
    const linked = async (from: string, id: unknown) =>
      asRecord(id && (await this.reads.table(from)).rows.find((each) => each.id === id));
    const { name, j_name_i18n } = await linked('exercises', row.exercise_id);
    const exercise = { name: String(name ?? ''), nameI18n: extractLocalizedNameMap(j_name_i18n) };
    const activity = resolveActivityType(row.activity_type)?.[language] ?? row.activity_type;
    const variant = await linked('equipment_variants', row.equipment_variant_id);
    const course = await linked('kb_courses', row.course_id);
    const items = table === 'supplement_plans' ? await this.allRows('supplement_plan_items') : [];
    const taken = items.flatMap(({ plan_id, name }) => (plan_id === row.id ? name : []));
    const own = [row.name, row.title, row.source_template_name, course.title];
    const parts = [exerciseDisplayName(exercise, language), activity, variant.name];
    return joinFacts(...[...own, ...parts, taken.join(', ')].map(textOrNull));
  }

  /** A change that goes through a service and not through a table's repository. */
  special(action: AiAction, values: UnknownRecord, label?: string, before?: UnknownRecord): void {
    this.steps.push({
      id: this.#newId(),
      table: action,
      operation: 'special',
      values: withoutUndefined(values),
      ...(label && { label }),
      ...(before && { before }),
    });
  }

  #reference(ref: string): AiRecordReference {
    const reference = this.refs.get(ref, this.ctx.id);
    this.#references.set(ref, reference);
    return reference;
  }

  async resolve(ref: string): Promise<AiRecord> {
    const reference = this.#reference(ref);
    const record = await once(this.#resolved, `${reference.table} ${reference.rowId}`, () =>
      resolveRef(reference, this.reads),
    );
    if (!this.isCatalog(ref)) await this.#assertPlanContract(record);
    return record;
  }

  /** Resolves a reference that must be a row of `table` in the library. */
  async rowOf(table: string, ref: string | undefined, refusal: string, isOwn = false) {
    const isMeant = ref !== undefined && this.isCatalog(ref) !== isOwn;
    const record = isMeant && (await this.resolve(ref));
    requireInput(record && record.table === table, refusal);
    return record.row;
  }

  /** Like `rowOf`, for the client's own rows: a template of the same table is refused. */
  ownRow(table: string, ref: string | undefined, refusal: string): Promise<UnknownRecord> {
    return this.rowOf(table, ref, refusal, true);
  }

  /** A row to be changed must be the client's, and still as the assistant read it. */
  async resolveTarget(ref: string): Promise<AiRecord> {
    requireAi(!this.isCatalog(ref), 'scope_denied', 'Die Bibliothek kann nicht geändert werden.');
    const record = await this.resolve(ref);
    const isAsRead = rowVersion(record.row) === this.#reference(ref).version;
    requireAi(
      this.shown || isAsRead,
      'version_conflict',
      'Dieser Datensatz ist inzwischen anders. Lies ihn neu, und nimm seine neue record_ref.',
    );
    return record;
  }

  /** What a change ends beside its own row may not be of another contract, where the preview can't show it. */
  requireOwn(table: string, rows: readonly UnknownRecord[]): void {
    requireAi(
      rows.every((row) => isInScope({ table, row }, this.ctx)),
      'scope_denied',
      'Das beträfe auch Einträge aus einem anderen Vertrag. Ändern kann sie nur der Trainer selbst.',
    );
  }

  isCatalog(ref: string): boolean {
    return this.#reference(ref).table.startsWith(CATALOG_PREFIX);
  }

  /** The client's rows of one table, with those of other contracts: after a renewal, the client goes on by them. */
  allRows(table: string): Promise<readonly UnknownRecord[]> {
    return once(this.#ofClient, table, async () => {
      const own = new Set(rowsOf(await this.reads.dataset(domainOf(table)), table).map(key));
      const { rows } = await this.reads.table(table);
      return rows.filter((row) => own.has(key(row)) || row.user_id === this.ctx.clientId);
    });
  }

  /** As they will be after the steps so far. */
  async rowsAfter(table: string): Promise<UnknownRecord[]> {
    const rows = new Map((await this.allRows(table)).map((row) => [key(row), row]));
    for (const { table: written, operation, id, targetId = id, values } of this.steps) {
      if (written !== table) continue;
      if (operation === 'delete') rows.delete(targetId);
      else rows.set(targetId, { ...rows.get(targetId), id: targetId, ...values });
    }
    return [...rows.values()];
  }

  #addOn({ table, row }: AiRecord, step: AiChangeStep): void {
    const targetId = key(row);
    // The trainer couldn't tell which of the two counts.
    requireInput(
      !this.steps.some((each) => each.table === table && each.targetId === targetId),
      'Ein Datensatz kann je Vorschlag nur einmal geändert werden.',
    );
    this.steps.push({
      ...step,
      targetId,
      expectedVersion: rowVersion(row),
    });
  }

  /** A row must belong to the granted contract, and so must the plan that it is part of. */
  async #assertPlanContract(record: AiRecord): Promise<void> {
    requireAi(isInScope(record, this.ctx), 'scope_denied', 'Falscher Kundenvertrag.');
    this.#names.set(key(record.row), textOrNull(record.row.name));
    const { table, column = '' } = wholeOf(record.table) ?? {};
    if (!table) return;
    const rows = rowsOf(await this.reads.dataset(domainOf(table)), table);
    const row = rows.find(({ id }) => id === record.row[column]);
    requireAi(row, 'scope_denied', 'Die Elternbindung ist nicht mehr zugänglich.');
    await this.#assertPlanContract({ table, row });
  }

  #nameOfWhole = ({ table, row }: AiRecord) => this.#names.get(row[wholeOf(table)?.column ?? '']);

  #may(permission: Permission, table: string): boolean {
    const { roles } = this.ctx.identity;
    return roles.some((role) => PermissionChecker.hasPermission(table, role, permission));
  }
}
