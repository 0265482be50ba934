/*
 * Plays one day on which a client confirms doses while the trainer edits them, and keeps its own
 * simple record of what should be seen. Each step either confirms an open dose or changes a
 * prescription, then moves the clock. Confirmations wait in a queue until the phone is heard, and
 * only then become rows. What the record expects and what the app's own reads yield are brought
 * into the same shape, so that a test can compare them directly. They can agree only while the
 * queue is empty.
 */
import { calendarFacts } from '@main/services/activity/calendar-facts';
import { clientFrame } from '@main/services/activity/client-frame';
import { buildActivityDetail } from '@main/services/activity/detail/activity-detail';
import {
  supplementCompletionsInRange,
  supplementSchedule,
} from '@main/services/activity/schedule-reads';
import { asArray } from '@shared/core/guards';
import { localMoment } from '@shared/days/client-day';
import { heldForms } from '@shared/days/past-rows';
import { localClock } from '@shared/days/zoned-clock';
import { prescribedAs, supplementDayCounter } from '@shared/supplements/dose-slots';
import fc from 'fast-check';
import { lastPrescribed } from '@/features/medication/lib/dose-sources';
import { baselineOf, resolveWindow } from '@/features/medication/lib/substance-curve';
import { ipc, unwrap } from '@/lib/ipc';
import { CLIENT, type ClientLife, ZONE } from './client-life';
import { dosesToTake } from './client-phone';

/**
 * Two digits throughout, so that comparing or sorting them as text follows the clock.
 */
export const HOURS = ['06:00', '08:00', '10:00', '13:00', '17:00', '21:00'];

/** Each with a position and an hour of its own to choose. */
const DOSE_STEPS = {
  ...{ take: 'COMPLETED', skip: 'SKIPPED', 'take unheard': 'COMPLETED' },
  ...{ move: null, 'add an hour': null, 'drop an hour': null, 'change the amount': null },
  ...{ 'choose weekdays': null, prescribe: null, remove: null, 'end or resume the plan': null },
  exchange: null,
} as const;

/**
 * The pick may exceed what there is to choose from; it is taken modulo the length wherever it is
 * used.
 */
export type DoseStep = readonly [step: keyof typeof DOSE_STEPS, pick: number, minutes: number];

type Completions = ReturnType<typeof supplementCompletionsInRange>;

/** What a client does with the doses of a day while the trainer changes them. */
export class DoseDay {
  /**
   * Stays the same when the clock passes midnight, so the day can still be read and compared
   * afterwards.
   */
  readonly #day: string;
  /** All that the client has said, with the amount that the phone showed. */
  readonly #said: { readonly dose: string; readonly told: string; readonly mg: string }[] = [];
  /** Said while the phone was offline. */
  readonly #unheard: object[] = [];
  /** The hours that a dose has had before. */
  readonly #earlier = new Map<string, readonly string[]>();
  /**
   * Goes up with each edit, so no two edits write the same amount and a wrong version of a dose
   * shows by its number.
   */
  #amount = 1;

  constructor(private readonly life: ClientLife) {
    this.#day = life.today;
  }

  /**
   * A dose is known by item and hour together. Once confirmed at 08:00, an item is open again when
   * it moves to 10:00, since that pair has not been said.
   */
  #openOnPhone() {
    return dosesToTake((table) => this.life.rows(table), this.#day).filter(
      ({ item, time }) => !this.#said.some(({ dose }) => dose === `${item.id} ${time}`),
    );
  }

  /** Nobody misses what was prescribed after its hour, or was confirmed before it has moved. */
  #openForTrainer() {
    // If 08:00 was taken and then moved to 10:00, the phone still offers 10:00, but the trainer
    // sees it as met. This holds only while 08:00 is no longer prescribed; if it comes back, 10:00
    // counts as a dose of its own.
    return this.#openOnPhone().filter(({ item, time }) => {
      const hours = asArray(item.scheduled_times);
      const isMet = this.#earlier
        .get(`${item.id} ${time}`)
        ?.some(
          (hour) =>
            !hours.includes(hour) && this.#said.some(({ dose }) => dose === `${item.id} ${hour}`),
        );
      return !isMet && `${this.#day} ${time}` >= localMoment(item.created_at, ZONE);
    });
  }

  #noteMove(id: string, before: readonly string[], after: readonly string[]) {
    // The hour that vanished passes its history on: 08:00 to 10:00 to 13:00 leaves 13:00 with
    // 10:00 and 08:00. An hour that is merely added gets an empty list, which also clears what it
    // had before.
    const [from] = before.filter((time) => !after.includes(time));
    for (const time of after.filter((each) => !before.includes(each)))
      this.#earlier.set(
        `${id} ${time}`,
        from ? [from, ...(this.#earlier.get(`${id} ${from}`) ?? [])] : [],
      );
  }

  #confirm(pick: number, status: string) {
    const open = this.#openOnPhone();
    // With nothing open, the remainder is NaN, the lookup finds nothing and the step does nothing.
    const { item, time } = open[pick % open.length] ?? {};
    if (!item) return;
    this.#unheard.push({
      ...{ user_id: CLIENT, plan_id: item.plan_id, plan_item_id: item.id, status },
      ...{ scheduled_date: this.#day, scheduled_time: time },
      completed_at: new Date().toISOString(),
    });
    // Name and amount are written down as text at this moment, so later edits cannot alter what
    // the client is expected to have said.
    this.#said.push({
      dose: `${item.id} ${time}`,
      told: `${item.name} ${time} ${status} ${item.amount}`,
      mg: `${time} ${item.amount}`,
    });
  }

  /**
   * Emptying the queue while reading it means that a second call adds no row twice.
   */
  hear() {
    for (const row of this.#unheard.splice(0)) this.life.add('supplement_completions', row);
  }

  async #edit(step: DoseStep[0], pick: number) {
    const [items, plans] = [ipc.entity('supplementPlanItems'), ipc.entity('supplementPlans')];
    const stored = this.life.rows('supplement_plan_items');
    // One pick chooses both the item and the hour. If all items are gone, item is undefined, and
    // just the steps on the plan and for a new dose still work.
    const [item, [plan]] = [stored[pick % stored.length], this.life.rows('supplement_plans')];
    const hour = HOURS[pick % HOURS.length] ?? '';
    const times = asArray(item?.scheduled_times).map(String);
    this.#amount += 1;
    if (step === 'end or resume the plan') {
      const status = plan?.status === 'active' ? 'completed' : 'active';
      return unwrap(await plans.update(plan?.id ?? '', { status }));
    }
    if (step === 'prescribe') {
      const name = this.life.newName('Pill');
      const dose = { name, amount: this.#amount, unit: 'mg', scheduled_times: [hour] };
      return unwrap(await items.create({ ...dose, plan_id: plan?.id }));
    }
    if (!item) return;
    if (step === 'remove') return unwrap(await items.delete(item.id));
    if (step === 'choose weekdays') {
      const rrule_string = `FREQ=WEEKLY;BYDAY=${pick % 2 > 0 ? 'MO' : 'MO,TH'}`;
      return unwrap(await items.update(item.id, { rrule_string }));
    }
    if (step === 'exchange')
      return unwrap(await items.update(item.id, { name: ['Zinc', 'Iron'][pick % 2] ?? '' }));
    // Pick 7 with two hours drops the one at place 1; a move then adds HOURS[1], 08:00, in its
    // stead.
    const others = times.filter((_, place) => place !== pick % times.length);
    const hours: Partial<Record<DoseStep[0], string[]>> = {
      move: [...others, hour],
      'add an hour': [...times, hour],
      'drop an hour': others.length > 0 ? others : times,
    };
    const next = hours[step];
    // Moving onto an hour that is already there leaves one dose, not two. A step without hours of
    // its own changes the amount.
    const change = next ? { scheduled_times: [...new Set(next)].sort() } : { amount: this.#amount };
    unwrap(await items.update(item.id, change));
    // Noted only after the edit is stored, with the hours as they were read before it.
    if (next) this.#noteMove(item.id, times, next);
  }

  async live([step, pick, minutes]: DoseStep) {
    const status = DOSE_STEPS[step];
    // A step with a status is the client's; one with null is the trainer's.
    if (status) this.#confirm(pick, status);
    else await this.#edit(step, pick);
    // The phone is back after the trainer's next edit.
    if (step !== 'take unheard') this.hear();
    this.life.letMinutesPass(minutes);
  }

  get isHeard() {
    return this.#unheard.length === 0;
  }

  onPhone() {
    // Built on the trainer's view of what is open, not the phone's own list, because a moved dose
    // that was already met must not be expected twice.
    const asked = this.#openForTrainer();
    const open = asked.map(({ item, time }) => `${item.name} ${time}`);
    const taken = this.#said.filter(({ told }) => told.includes('COMPLETED')).length;
    return {
      open: open.sort(),
      said: this.#said.map(({ told }) => told).sort(),
      curve: [
        ...asked.map(({ item, time }) => `${time} ${item.amount}`),
        ...this.#said.map(({ mg }) => mg),
      ].sort(),
      counts: {
        scheduled: open.length + this.#said.length,
        taken,
        skipped: this.#said.length - taken,
      },
    };
  }

  /** The doses under the curve of what is planned. */
  #curve({ plans, items }: ReturnType<typeof supplementSchedule>, completions: Completions) {
    // Only the doses are read from the result, so the substance carries bare values for the rest.
    // The curve may reach beyond the day, hence the filter on the window.
    const prescriptions = heldForms(items);
    const substance = {
      ...{ id: '', key: '', name: '', halfLife: 1, reference: null },
      items: lastPrescribed(prescriptions).map((item) => ({ item, strength: undefined })),
    };
    const data = { plans: heldForms(plans), prescriptions, items: [], completions };
    const window = resolveWindow(this.#day, this.#day, ZONE);
    if (!window) throw new Error('No window');
    return baselineOf(substance, { ...data, exceptionOn: () => null }, window, null)
      .doses.filter(({ time }) => time >= window.from && time <= window.to)
      .map(({ time, amountMg }) => `${localClock(time, ZONE)} ${amountMg}`)
      .sort();
  }

  forTrainer() {
    // A new frame for each call, so that the rows are read as they stand after the latest step.
    const frame = clientFrame(this.life.reader, CLIENT);
    const detail = buildActivityDetail(frame, { type: 'supplement_day', key: this.#day });
    const doses = detail.kind === 'supplement_day' ? detail.doses : [];
    const schedule = supplementSchedule(frame);
    const completions = supplementCompletionsInRange(frame, this.#day, this.#day);
    return {
      open: doses
        .filter(({ status }) => status === 'pending' || status === 'missed')
        .map(({ name, scheduled_time }) => `${name} ${scheduled_time}`)
        .sort(),
      said: calendarFacts(this.life.reader, {
        clientUserId: CLIENT,
        from: this.#day,
        to: this.#day,
      })
        .doses.map((row) => {
          // Finds the form of the item that the completion belongs to. If none is found, the text
          // contains 'undefined' and the comparison fails instead of throwing.
          const item = prescribedAs(schedule.items, row);
          return `${item?.name} ${row.scheduled_time} ${row.status} ${item?.amount}`;
        })
        .sort(),
      curve: this.#curve(schedule, completions),
      counts: supplementDayCounter({ ...schedule, completions, today: frame.today })(this.#day),
    };
  }
}

/**
 * Six steps of at most 160 minutes make 960, or 16 hours, so a life that starts in the early
 * morning stays within its day. Picks from 0 to 11 reach each of the six hours twice.
 */
export const someDoseSteps = fc.array(
  fc.tuple(
    fc.constantFrom(...(Object.keys(DOSE_STEPS) as DoseStep[0][])),
    fc.nat(11),
    fc.integer({ min: 1, max: 160 }),
  ),
  { maxLength: 6 },
);
