import type { UnknownRecord } from '@shared/core/guards';
import { isoWeekday } from '@shared/days/civil-day';
import type { TableName } from '@shared/sdk/schema/tables';
import type { Client, DataContext } from './demo-data';

const WEEKDAYS = ['MO', 'TU', 'WE', 'TH', 'FR', 'SA', 'SU'] as const;

/** Days are counted from today. */
interface Span {
  readonly from: number;
  /** The last day on which the client kept to it. */
  readonly until: number;
}

/** Writes what happened to one client. Each row is identified by its table and name. */
export class ClientHistory {
  constructor(
    private readonly context: DataContext,
    readonly client: Client,
    /** Under which the rows that follow are agreed. */
    private readonly contractId = client.contractId,
  ) {}

  under(contractId: string): ClientHistory {
    return new ClientHistory(this.context, this.client, contractId);
  }

  day = (offset: number): string => this.context.seed.day(offset);
  at = (offset: number, hour = 9) => this.context.seed.instant(offset, hour);

  add(table: TableName, name: string | number, since: number, columns: UnknownRecord): string {
    const id = this.context.seed.id('history', table, this.client.id, name);
    this.context.add(table, { id, user_id: this.client.id, ...columns }, this.at(since));
    return id;
  }

  /** What the trainer agrees with the client on a day, or prepares for a later one. */
  prescribe(table: TableName, name: string, from: number, columns: UnknownRecord): string {
    const { contractId: client_contract_id, client } = this;
    const isSupplement = table === 'supplement_plans';
    return this.add(table, name, Math.min(from, -1), {
      client_contract_id,
      start_date: this.day(from),
      ...(isSupplement
        ? { assigned_by: client.trainerId }
        : { created_by: client.trainerId, name }),
      ...columns,
    });
  }

  /** A workout on each of the weekdays, which the client does until the span's end. */
  train(
    name: string,
    weekdays: readonly (typeof WEEKDAYS)[number][],
    { from, until }: Span,
    columns: UnknownRecord = {},
  ): void {
    const workout_plan_id = this.prescribe('workout_plans', name, from, {
      published_at: this.at(Math.min(from, -1)),
      version_no: 1,
      is_template: false,
      is_active: true,
      ...columns,
    });
    for (const [day_index, weekday] of weekdays.entries()) {
      const workout_id = this.add('workouts', `${name} ${weekday}`, Math.min(from, -1), {
        workout_plan_id,
        name: `${name} ${day_index + 1}`,
        day_index,
        order_in_day: 0,
        rrule: `FREQ=WEEKLY;BYDAY=${weekday}`,
      });
      for (let day = from; day <= until; day += 1) {
        if (WEEKDAYS[isoWeekday(this.day(day)) - 1] === weekday) this.#session(workout_id, day);
      }
    }
  }

  #session(workout_id: string, day: number): void {
    this.add('workout_sessions', day, day, {
      workout_id,
      client_contract_id: this.contractId,
      status: 'completed',
      scheduled_date: this.day(day),
      started_at: this.at(day, 16),
      completed_at: this.at(day, 17),
      duration_minutes: 60,
    });
  }

  eatBy(name: string, calories: number, from: number, columns: UnknownRecord = {}): void {
    const carbs = Math.round((calories - 4 * 140 - 9 * 70) / 4);
    this.prescribe('nutrition_plans', name, from, {
      is_active: true,
      is_template: false,
      data: { type: 'single-day', calories, protein: 140, carbs, fat: 70, meals: [] },
      ...columns,
    });
  }

  keepDiary({ from, until }: Span, calories: number): void {
    for (let day = from; day <= until; day += 1) {
      this.add('nutrition_entries', day, day, {
        client_contract_id: this.contractId,
        entry_date: this.day(day),
        entry_time: '19:00',
        meal_type: 'dinner',
        food_name: 'Tagessumme',
        calories: calories + ((day * 37) % 120),
        source: 'manual',
        created_by: this.client.id,
      });
    }
  }

  takeDaily(name: string, { from, until }: Span, columns: UnknownRecord = {}): void {
    const plan_id = this.prescribe('supplement_plans', name, from, {
      source_template_name: name,
      status: 'active',
      assigned_at: this.at(Math.min(from, -1)),
      ...columns,
    });
    const dose = { name, amount: 1, unit: 'capsules', rrule_string: 'FREQ=DAILY' };
    const plan_item_id = this.add('supplement_plan_items', name, from, { plan_id, ...dose });
    for (let day = from; day <= until; day += 1) {
      this.add('supplement_completions', `${name} ${day}`, day, {
        plan_id,
        plan_item_id,
        scheduled_date: this.day(day),
        status: 'COMPLETED',
        completed_at: this.at(day, 8),
      });
    }
  }
}
