/*
 * Generates one random history from a seed: two devices create, change and delete rows, go
 * offline, crash and sign out, while a modelled server accepts or refuses what they send. Setup
 * draws the people and the troubles, then 10 to 60 steps run, then everything is made reachable
 * and the devices sync. The edit book is told of accepted edits, and the end state is compared
 * with it, with the server's rows and with the windows. If that finds nothing, parked changes are
 * decided and a stricter comparison follows. Faults are collected as sentences, while an
 * unexpected error is thrown.
 */
import type { MirrorRow } from '../../../persistence/sdk-storage';
import { openTestStore } from '../../../persistence/testing/open-test-store';
import { Chance } from './chance';
import { Device, type World } from './device';
import { columnsWith, valueAt } from './document-items';
import { EditBook, wholeAmong } from './edits';
import { ModelServer } from './model-server';
import { drawWeather, FAIR } from './network';
import { WorldTime } from './world-time';

/**
 * The fields that get a fresh text in a create or an update, and that are compared between store
 * and window at the end. Names are looked up through `valueAt`, which also takes those with a
 * slash. An empty list means that a row consists of its links alone.
 */
const FIELDS: Readonly<Record<string, readonly string[]>> = {
  client_notes: ['content', 'category'],
  workout_templates: ['name', 'description'],
  nutrition_templates: ['name', 'data/a', 'data/b', 'data/c', 'data/0', 'data/1', 'data/2'],
  client_goals: ['title', 'category', 'unit'],
  goal_milestones: ['description'],
  trainer_substitutions: ['reason', 'notes'],
  workouts: ['name', 'notes'],
  workout_exercises: ['notes'],
  custom_field_values: ['value'],
  kb_assignments: [],
  nutrition_plans: ['name'],
};

const TABLES = Object.keys(FIELDS);

/**
 * With two courses and a single client, random assignments soon name the same pair again.
 */
const COURSES = ['c0000000-0000-4000-a000-000000000001', 'c0000000-0000-4000-a000-000000000002'];
const CLIENT = 'c1000000-0000-4000-a000-000000000001';
/** Rows that nobody deletes: a custom field is emptied, and a client always keeps a nutrition plan. */
const KEPT: ReadonlySet<string> = new Set(['custom_field_values', 'nutrition_plans']);
/** Whoever fills in one of these makes the row under the same id. */
const VALUES = ['d0000000-0000-5000-a000-000000000001', 'd0000000-0000-5000-a000-000000000002'];

/**
 * Relative weights that add up to 9, so a third of the refusals are `unknown_error`. All but
 * `silence` become the code or the reason of a refusal; `silence` goes to the server as a bare
 * string.
 */
const REFUSALS = {
  unknown_error: 3,
  validation_error: 1,
  permission_denied: 1,
  consent_missing: 1,
  tenant_mismatch: 1,
  health_consent_epoch_changed: 1,
  silence: 1,
};

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

/**
 * Relative weights, not percentages: they add up to 37.5, so an update is drawn in about 27 of 100
 * steps.
 */
const STEPS = {
  create: 4,
  update: 10,
  delete: 3,
  restore: 2,
  wait: 8,
  sync: 3,
  connection: 3,
  crash: 2,
  signOut: 0.5,
  clock: 1,
  decide: 1,
};

/**
 * Lengths in milliseconds before scaling: `act` multiplies them by a random draw, so a coffee with
 * a draw of 0.5 lasts 150,000 ms. Both objects need the same keys, because a key drawn from the
 * weights is looked up here.
 */
const PAUSES = { blink: 200, breath: 5000, coffee: 5 * MINUTE, morning: 3 * HOUR, day: 26 * HOUR };
const PAUSE_WEIGHTS = { blink: 6, breath: 6, coffee: 3, morning: 1, day: 0.3 };

/**
 * Reasons with which a change may come back after it was sent again. `decideAll` reports any other
 * reason, unless the entry is a conflict.
 */
const HOPELESS: ReadonlySet<string> = new Set([
  'fk_parent_missing',
  'parent_dropped',
  'conflict_not_found',
]);

/**
 * Matches the beginning of an error message, so rewording either message where it is thrown would
 * turn an expected refusal into an error that ends the history.
 */
const REFUSED_AT_ONCE = /^(The disk is full|Conflicting course assignments)/;

export interface HistoryOptions {
  readonly trace?: (line: string) => void;
}

/** One run of two devices and their server, generated from a seed. Returns what went wrong. */
export async function runHistory(seed: number, options: HistoryOptions = {}): Promise<string[]> {
  const history = await History.begin(new Chance(seed), options);
  try {
    // The `await` is needed: without it `finally` would close the stores while the history is
    // still running.
    return await history.run();
  } finally {
    history.end();
  }
}

class History {
  private edits = 0;
  /**
   * Faults found between steps are kept here, because the state at the end may no longer show
   * them. Repeated sentences are removed only in `faults`.
   */
  private readonly noticed: string[] = [];
  /** Where most of the work happens, so that edits meet in the same rows. */
  private readonly mainTable: string;

  private constructor(
    private readonly world: World,
    private readonly devices: readonly Device[],
    private readonly book: EditBook,
    private readonly trace: (line: string) => void,
  ) {
    // The second draw can also hit `nutrition_templates`, so with eleven tables it is the main one
    // in about 45 of 100 histories. `anyOf` works here because parameter properties are assigned
    // before the constructor's body runs.
    this.mainTable = world.chance.happens(0.4) ? 'nutrition_templates' : this.anyOf(TABLES);
  }

  static async begin(chance: Chance, { trace = () => undefined }: HistoryOptions) {
    const time = new WorldTime();
    // The server gets a function instead of a number, so that it reads the simulated time at the
    // moment it needs it.
    const server = new ModelServer(() => time.now());
    const world: World = { time, chance, server, tables: TABLES };
    const companyId = chance.uuid();
    const devices: Device[] = [];
    const anna = { userId: chance.uuid(), companyId };
    // Some people have two computers.
    const ben = chance.happens(0.3) ? anna : { userId: chance.uuid(), companyId };
    for (const [name, person] of Object.entries({ Anna: anna, Ben: ben })) {
      devices.push(new Device(name, person, await openTestStore(), world));
    }
    const history = new History(world, devices, new EditBook(server), trace);
    // The callbacks set here use the history's own trace and list of faults, so it has to exist
    // first. They are in place before `run` starts the devices.
    history.setUpTroubles();
    return history;
  }

  end(): void {
    for (const device of this.devices) {
      device.crash();
      device.store.close();
    }
  }

  async run(): Promise<string[]> {
    const { chance } = this.world;
    for (const device of this.devices) await this.world.time.finish(device.start());
    const steps = chance.between(10, 60);
    for (let step = 0; step < steps; step++) await this.step();
    await this.calmDown();
    // While parts still wait for a parked row, the queue can't be empty, and `differences` would
    // report that as a fault. The first comparison is skipped then, and the one after the
    // decisions covers everything.
    const faults = this.devices.some(hasWaitingParts) ? [] : this.faults();
    if (faults.length > 0) return faults;
    await this.decideAll();
    return this.faults(true);
  }

  // --- faults -----------------------------------------------------------------------

  private setUpTroubles(): void {
    const { chance, server, time } = this.world;
    // Half of the histories have no random refusals. In the others the share is drawn once and
    // stays below 30 percent: a draw of 0.5 means that 15 of 100 mutations are refused.
    const refused = chance.happens(0.5) ? chance.next() * 0.3 : 0;
    server.judge = ({ operation, payload, table }) => {
      if (!chance.happens(refused)) return null;
      const code = chance.weighted(REFUSALS);
      if (code === 'silence') return code;
      // What it has taken from somebody isn't forbidden to them a moment later, and then allowed again.
      const { created_at } = server.rows(table).get(String(payload.id)) ?? {};
      // A create counts as repeated if the server holds a row with the same id and the same
      // creation time. It may still meet `unknown_error` or silence, but no refusal that
      // contradicts the earlier acceptance.
      const isRepeated = operation === 'create' && created_at === payload.created_at;
      if (isRepeated && code !== 'unknown_error') return null;
      // Missing consent has no code of its own on the wire: it arrives as the reason of a
      // `permission_denied`.
      return code === 'consent_missing'
        ? { code: 'permission_denied', permission_reason: code }
        : { code };
    };
    server.onRefusal = (mutation, refusal) => {
      this.trace(`  server refuses ${JSON.stringify(mutation)}: ${JSON.stringify(refusal)}`);
      // The server would drop the second of two edits, or take it for the first.
      if (refusal.code === 'idempotency_mismatch') {
        this.notice(`Two edits of ${mutation.table}/${mutation.payload.id} share one key`);
      }
    };
    if (chance.happens(0.2)) server.batchLimit = chance.between(1, 3);
    // Drawn once for the whole history: near 1 the devices hear of almost every write, near 0 they
    // depend on their own syncing.
    const hinted = chance.next();
    server.onWrite = (table) => {
      this.trace(
        `  server ${new Date(time.now()).toISOString()} ${JSON.stringify(server.applied.at(-1)?.mutation)}`,
      );
      // The device that made the write can be told as well. Delays are drawn separately, so hints
      // may arrive in another order than the writes.
      for (const device of this.devices) {
        if (!chance.happens(hinted)) continue;
        time.after(chance.between(50, 3000), () => device.pull(table));
      }
    };
    for (const device of this.devices) {
      device.network.weather = drawWeather(chance);
      if (chance.happens(0.1)) device.diskFaults = 0.1;
    }
    server.heldBackMs = 15_000;
  }

  // --- steps --------------------------------------------------------------------------

  private async step(): Promise<void> {
    // An edit that was refused at once leaves the history running; any other error ends it. The
    // checks below follow in both of the cases where it goes on.
    await this.act().catch(passRefusal);
    for (const device of this.devices) {
      this.notice(
        ...this.book.flashbacks(device),
        ...this.book.needlessConflicts(device),
        ...this.book.disappearances(device),
      );
    }
  }

  /** Violations that are visible only briefly. */
  private notice(...faults: readonly string[]): void {
    for (const fault of faults) this.trace(`  !! ${fault}`);
    this.noticed.push(...faults);
  }

  private async act(): Promise<void> {
    const { chance, time } = this.world;
    const device = chance.pick(this.devices);
    if (!device) return;
    const kind = chance.weighted(STEPS);
    if (kind === 'wait') {
      await time.pass(PAUSES[chance.weighted(PAUSE_WEIGHTS)] * chance.next());
      return;
    }
    this.trace(`${new Date(time.now()).toISOString()} ${device.name}: ${kind}`);
    // For a signed-out device every kind of step except waiting becomes an attempt to sign in, and
    // nothing happens while it is offline.
    if (!device.signedIn) {
      if (device.network.online) await this.world.time.finish(device.signIn());
      return;
    }
    switch (kind) {
      case 'create':
        return this.create(device);
      case 'update':
      case 'delete':
      case 'restore':
        return this.change(device, kind);
      case 'sync':
        // Deliberately not awaited: the next steps run while this sync is under way, so edits,
        // crashes and lost connections can fall into the middle of it.
        void device.syncEverything();
        return;
      case 'connection':
        device.network.online = !device.network.online;
        return;
      case 'crash':
        device.crash();
        return this.world.time.finish(device.start());
      case 'signOut':
        await nextMillisecond();
        device.forceSignOut();
        return;
      case 'clock':
        // The error is set, not added to the previous one, so drawing 0 puts the clock right
        // again. The largest errors move it by more than a day in either direction.
        device.clockError = chance.pick([0, -HOUR, HOUR, -500, 26 * HOUR, -26 * HOUR]) ?? 0;
        return;
      case 'decide':
        return this.decide(device);
    }
  }

  /**
   * Each text is used once per history, so finding `edit 7` somewhere points to exactly one edit.
   * `seenBefore` searches for this pattern, so the two have to change together.
   */
  private value(): string {
    this.edits += 1;
    return `edit ${this.edits}`;
  }

  private async create(device: Device): Promise<void> {
    const { chance } = this.world;
    const table = chance.happens(0.4) ? this.mainTable : this.anyOf(TABLES);
    const whole = wholeAmong(TABLES, table);
    const wholeId = whole && this.anyRow(device, whole.table, false);
    const id = table === 'custom_field_values' ? chance.pick(VALUES) : undefined;
    // The step is dropped if a part has no visible whole to hang on, or if this device already
    // shows the row with the fixed id. The other device may still create that same id on its own.
    if ((whole && !wholeId) || (id && device.liveRow(table, id))) return;
    const values = Object.fromEntries((FIELDS[table] ?? []).map((name) => [name, this.value()]));
    const links = {
      ...(id && { id }),
      ...(whole && { [whole.column]: wholeId }),
      ...(table === 'kb_assignments' && {
        course_id: COURSES[chance.below(2)],
        assigned_to: CLIENT,
      }),
      ...(table === 'nutrition_plans' && { client_contract_id: CLIENT, is_active: true }),
    };
    const row = await device.repo(table).create({ ...columnsWith({}, values), ...links });
    // A new row has no earlier state, so the book receives its links in the place of `before`.
    this.note(device, table, String(row.id), 'create', values, links);
  }

  private async change(device: Device, kind: 'update' | 'delete' | 'restore'): Promise<void> {
    const { chance } = this.world;
    const table = kind === 'restore' ? 'workout_templates' : this.anyTable(device);
    // One delete in ten is aimed at a row that is already deleted, and a restore always needs such
    // a row.
    const inBin = kind === 'restore' || (kind === 'delete' && chance.happens(0.1));
    const id = table && this.anyRow(device, table, inBin);
    if (!id || (kind === 'delete' && KEPT.has(table))) return;
    const repo = device.repo(table);
    // Has to be read before the write, since afterwards the store holds the new values.
    const before = seenBefore(device, table, id);
    if (kind === 'delete') {
      if (await repo.delete(id)) this.note(device, table, id, kind, {}, before);
      return;
    }
    const known = FIELDS[table] ?? [];
    // Tables with more than two fields get a lower chance for each: seven at 0.25 change 1.75 on
    // average, two at 0.6 change 1.2. The list can be empty, and the update is still sent.
    const names = known.filter(() => chance.happens(known.length > 2 ? 0.25 : 0.6));
    const values = Object.fromEntries(names.map((name) => [name, this.value()]));
    const isSwitchedOn = table === 'nutrition_plans' && chance.happens(0.5);
    const edited = { ...columnsWith(before, values), ...(isSwitchedOn && { is_active: true }) };
    const fields = kind === 'restore' ? { deleted_at: null } : edited;
    const row = await repo.update(id, fields);
    // Without a returned row nothing was changed, so the book must not expect these values later.
    if (!row) return;
    this.note(device, table, id, kind, kind === 'restore' ? {} : values, before);
    const shown = device.liveRow(table, id);
    // Somebody else's version may have waited here for an answer that this edit has settled.
    if (device.ledger.some(({ row_id }) => row_id === id)) return;
    // A restore has no new texts, so the cleared `deleted_at` is checked instead. The error
    // doesn't match `REFUSED_AT_ONCE` and therefore ends the history.
    for (const [name, value] of Object.entries(kind === 'restore' ? fields : values)) {
      if (valueAt(shown, name) !== value) throw new Error(`An edit of ${table}/${id} is not shown`);
    }
  }

  private note(
    device: Device,
    table: string,
    rowId: string,
    kind: 'create' | 'update' | 'delete' | 'restore',
    values: Readonly<Record<string, string>>,
    before: MirrorRow = {},
  ): void {
    this.trace(`  ${kind} ${table}/${rowId.slice(0, 8)} ${JSON.stringify(values)}`);
    this.book.note(device, { table, rowId, kind, values, before });
  }

  private anyOf(tables: readonly string[]): string {
    return this.world.chance.pick(tables) ?? 'client_notes';
  }

  /** One with something in it. */
  private anyTable(device: Device): string | undefined {
    const filled = TABLES.filter((table) => device.store.getRows(table).length > 0);
    // Half of the time the main table is preferred, but only if this device has rows in it. The
    // result is undefined when all tables are empty.
    const prefersMain = this.world.chance.happens(0.5) && filled.includes(this.mainTable);
    return prefersMain ? this.mainTable : this.world.chance.pick(filled);
  }

  /** Nobody sees a part without its whole. */
  private anyRow(device: Device, table: string, deleted: boolean): string | null {
    const whole = wholeAmong(TABLES, table);
    // Deleted rows are fetched too, and then exactly one of the two groups is kept. A part is
    // dropped when its whole isn't live on this device, even if the part itself is.
    const rows = device.store
      .getRows(table, true)
      .filter((row) => Boolean(row.deleted_at) === deleted)
      .filter((row) => !whole || device.liveRow(whole.table, String(row[whole.column])));
    const row = this.world.chance.pick(rows);
    return row ? String(row.id) : null;
  }

  private async decide(
    device: Device,
    id = this.world.chance.pick(device.ledger)?.id,
    decision = this.world.chance.pick(['resend', 'discard']),
  ): Promise<void> {
    // An id that has left the ledger meanwhile, or an empty ledger, makes this a step without
    // effect.
    const entry = device.ledger.find((candidate) => candidate.id === id);
    if (!entry) return;
    this.trace(`  ${decision} ${entry.id} (${entry.kind ?? entry.reason_code})`);
    const repo = device.repo(entry.table);
    if (decision === 'resend') {
      // The copy is tried first; without a copy id the change is sent again under its own row id.
      const copyId = await repo.saveMissingTemplateAsCopy(entry.row_id);
      if (copyId) {
        this.book.copied(entry.row_id, copyId);
        const copy = device.liveRow(entry.table, copyId) ?? {};
        const lost = (FIELDS[entry.table] ?? []).filter((name) => !(name in copy));
        if (lost.length > 0) this.notice(`The copy of ${entry.id} has no ${lost.join(', ')}`);
      } else {
        const before = seenBefore(device, entry.table, entry.row_id);
        await repo.resendUnsent(entry.row_id);
        const row = device.liveRow(entry.table, entry.row_id);
        // Only fields whose shown value changes through resending count as an edit. If the name
        // goes from `edit 4` to `edit 9` and the notes stay, the book hears of the name alone.
        const chosen = (FIELDS[entry.table] ?? [])
          .filter((name) => row && valueAt(row, name) !== valueAt(before, name))
          .map((name) => [name, String(valueAt(row, name))] as const);
        const kind = entry.operation === 'delete' ? 'delete' : 'update';
        // Both versions were shown, so what this one has replaced isn't lost.
        if (kind === 'delete' || chosen.length > 0)
          this.note(device, entry.table, entry.row_id, kind, Object.fromEntries(chosen), before);
      }
    } else {
      await repo.discardUnsent(entry.row_id);
      // Recorded only after the store has carried it out, so a discard that fails on a full disk
      // isn't taken for a decision.
      this.book.discarded.push(entry.change);
    }
  }

  // --- the end --------------------------------------------------------------------------

  /** Everything is reachable again, and stays so until nothing moves any more. */
  private async calmDown(): Promise<void> {
    const { server, time } = this.world;
    this.trace('--- calm');
    // Ends the random refusals. Whatever the server refuses by its own rules can still come back.
    server.judge = () => null;
    for (const device of this.devices) {
      device.network.online = true;
      device.network.weather = FAIR;
      device.diskFaults = 0;
      await this.world.time.finish(device.signedIn ? device.restoreKeptWork() : device.signIn());
    }
    // Requests still in flight from the faulty phase arrive now.
    await time.pass(10 * MINUTE);
    for (let round = 0; round < 4; round++) {
      for (const device of this.devices) await this.world.time.finish(device.syncEverything());
      // Some changes give up only after a day.
      const waits = this.devices.some((device) => device.pendingCount() > 0);
      // Two rounds of 13 hours already exceed a day, so a change that gives up that late does so
      // within the four rounds. With empty queues six minutes per round are enough.
      await time.pass(waits ? 13 * HOUR : 6 * MINUTE);
    }
  }

  private async decideAll(): Promise<void> {
    this.trace('--- decisions');
    for (const device of this.devices) {
      for (const { id } of device.ledger) {
        // A decision that the disk doesn't take leaves everything as it was.
        device.diskFaults = 1;
        // The decision is drawn anew in each call, so the failed attempt and the one that counts
        // may differ.
        await this.decide(device, id).catch(passRefusal);
        device.diskFaults = 0;
        await this.decide(device, id);
      }
    }
    await this.calmDown();
    // What still has no parent is given up in the end; nothing else may be refused again.
    for (const device of this.devices) {
      for (const { id, kind, reason_code: reason } of device.ledger) {
        const inVain = kind !== 'conflict' && !HOPELESS.has(reason);
        if (inVain) this.notice(`${device.name} sent ${id} again in vain: ${reason}`);
        // Discarding the rest, conflicts included, empties the ledger, which the last comparison
        // requires.
        await this.decide(device, id, 'discard');
      }
    }
    await this.calmDown();
  }

  private faults(allDecided = false): string[] {
    return [
      ...new Set(this.noticed),
      ...this.book.losses(this.devices),
      ...this.book.repetitions(),
      ...this.book.tornApart(),
      ...this.withoutPlan(),
      ...this.devices.flatMap((device) => [
        ...this.differences(device, allDecided),
        ...this.book.needlessRefusals(device),
        ...this.book.unseenDeletions(device),
        ...this.book.hiddenParts(device),
      ]),
    ];
  }

  /** Whatever is refused, the client has one of the plans that the server has taken. */
  private *withoutPlan(): Generator<string> {
    // A server without any live plan is fine; the fault is having plans of which none is active.
    const plans = this.world.server.liveRows('nutrition_plans');
    if (plans.length > 0 && !plans.some((plan) => plan.is_active)) yield 'The client has no plan';
  }

  private *differences(device: Device, allDecided: boolean): Generator<string> {
    if (device.pendingCount() > 0) yield `${device.name} still has queued changes`;
    if (allDecided && device.ledger.length > 0) yield `${device.name} still has parked changes`;
    // A row with a parked change may differ from the server until somebody decides. Conflicts
    // don't excuse a difference, so those rows are still compared.
    const parked = new Set(
      device.ledger.filter(({ kind }) => kind !== 'conflict').map(({ row_id }) => row_id),
    );
    for (const table of TABLES) {
      const here = new Map(device.store.getRows(table).map((row) => [String(row.id), row]));
      const there = new Map(
        this.world.server.liveRows(table).map((row) => [String(row.id), row] as const),
      );
      const shown = device.window.rows(table);
      // Ids from both sides are joined, so a row that only the store or only the window has is
      // found too. For a table without fields this presence is all that is compared.
      for (const id of new Set([...here.keys(), ...shown.keys()])) {
        const same = (FIELDS[table] ?? []).every(
          (name) => valueAt(here.get(id), name) === valueAt(shown.get(id), name),
        );
        if (!same || here.has(id) !== shown.has(id)) {
          yield `A window of ${device.name} was not told about ${table}/${id.slice(0, 8)}`;
        }
      }
      for (const id of new Set([...here.keys(), ...there.keys()])) {
        if (parked.has(id)) continue;
        const [local, remote] = [here.get(id), there.get(id)].map(contentOf);
        if (local !== remote) {
          yield `${device.name} shows ${table}/${id.slice(0, 8)} as ${local}, the server has ${remote}`;
        }
      }
    }
  }
}

/** A row as its user sees it, and the text of all that they can see. */
const seenBefore = ({ store }: Device, table: string, id: string): MirrorRow => ({
  ...store.getRawRowById(table, id),
  seen: JSON.stringify(TABLES.flatMap((each) => store.getRows(each))).match(/edit \d+/g),
});

/**
 * Leaves out nulls and sorts the columns, so `{b: 1, a: null}` and `{b: 1}` give the same text.
 * Only the top level is sorted: nested objects have to agree in the order of their keys.
 */
const contentOf = (row: Readonly<Record<string, unknown>> | undefined): string =>
  row
    ? JSON.stringify(
        Object.entries(row)
          .filter(([, value]) => value !== null)
          .sort(([a], [b]) => (a < b ? -1 : 1)),
      )
    : 'nothing';

/** What hangs on a parked new row waits for the decision about that one. */
const hasWaitingParts = (device: Device): boolean =>
  device.pendingCount() > 0 &&
  device.ledger.some(({ kind, operation }) => operation === 'insert' && kind !== 'conflict');

/** An edit that fails immediately with an error isn't lost: it never happened. */
function passRefusal(error: Error): void {
  if (!REFUSED_AT_ONCE.test(error.message)) throw error;
}

/** Kept changes are distinguished by the millisecond in which they were kept. */
function nextMillisecond(): Promise<void> {
  // A real timer, not the simulated time.
  return new Promise((resolve) => setTimeout(resolve, 2));
}
