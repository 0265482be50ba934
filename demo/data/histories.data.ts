import { DAY_OVERRIDE_FEATURES } from '@shared/contracts/day-overrides';
import { ClientHistory } from './client-history';
import type { DataContext } from './demo-data';
import { earlierContractId, RENEWED_ON } from './earlier-contracts';

/**
 * Clients for whom something has changed on the way, by their place in the company. All but one
 * belong to the trainer who signs in first.
 */
const HISTORIES: Readonly<Record<number, (history: ClientHistory, context: DataContext) => void>> =
  {
    3: livesAbroad,
    32: wasOnVacation,
    36: gotOtherPlans,
    40: ranARace,
    44: renewedTwice,
    48: hasLeft,
  };

export function fill(context: DataContext): void {
  for (const [place, tell] of Object.entries(HISTORIES)) {
    const client = context.people.clients[Number(place)];
    if (client) tell(new ClientHistory(context, client), context);
  }
}

/** Hours behind the company, so that the evening's meal falls on its next day. */
function livesAbroad(history: ClientHistory): void {
  history.keepDiary({ from: -30, until: -1 }, 2200);
}

/** Two weeks without anything, and a habit that rests again now. */
function wasOnVacation(history: ClientHistory): void {
  const [away, back] = [-24, -11];
  history.train('Ganzkörper', ['MO', 'TH'], { from: -70, until: away - 1 });
  history.eatBy('Halten', 2400, -70);
  history.keepDiary({ from: -70, until: away - 1 }, 2350);
  history.keepDiary({ from: back + 1, until: -1 }, 2420);
  history.takeDaily('Magnesium', { from: -70, until: away - 1 });
  for (let day = away; day <= back; day += 1)
    for (const feature of DAY_OVERRIDE_FEATURES)
      history.add('day_overrides', `${feature} ${day}`, away - 3, {
        client_contract_id: history.client.contractId,
        feature,
        override_date: history.day(day),
        mode: 'skip',
        note: 'Urlaub',
      });
  history.prescribe('habits', 'Abends lesen', -70, {
    kind: 'build',
    schedule_kind: 'daily',
    is_system: false,
    is_active: true,
    paused_from: history.day(-4),
    paused_until: history.day(9),
  });
}

/** One plan of each kind was replaced or switched off, and the next ones begin in a week. */
function gotOtherPlans(history: ClientHistory): void {
  const archived_at = history.at(-31, 18);
  history.train('Einstieg', ['TU', 'TH'], { from: -90, until: -31 }, { archived_at });
  history.train(
    'Aufbau',
    ['MO', 'WE', 'FR'],
    { from: -30, until: -1 },
    { end_date: history.day(6) },
  );
  history.train('Maximalkraft', ['MO', 'WE', 'FR'], { from: 7, until: -1 });
  history.eatBy('Defizit', 1900, -30, { is_active: false, start_date: history.day(-90) });
  history.eatBy('Halten', 2200, -30);
  history.keepDiary({ from: -60, until: -1 }, 1950);
  const closed = { status: 'completed', archived_at: history.at(-20) };
  history.takeDaily('Eisen', { from: -60, until: -21 }, closed);
}

/** A plan for meals that she never logs, a race behind her, and a goal that was given up. */
function ranARace(history: ClientHistory): void {
  history.eatBy('Wettkampfküche', 2600, -60);
  const goal = (title: string, deadline: number, columns: object) =>
    history.add('client_goals', title, -100, {
      contract_id: history.client.contractId,
      title,
      category: 'training',
      goal_kind: 'standard',
      is_primary_race: false,
      start_value: 0,
      current_value: 0,
      target_value: 0,
      entry_date: history.day(-100),
      deadline: history.day(deadline),
      linked_metric_keys: '[]',
      reducer: 'latest',
      created_by: history.client.trainerId,
      ...columns,
    });
  const race = { goal_kind: 'race', race_sport: 'running', race_distance_m: 10_000 };
  goal('Stadtlauf', -18, { ...race, race_target_seconds: 3000, status: 'completed' });
  goal('Zehn Klimmzüge', -9, { target_value: 10, current_value: 4, status: 'abandoned' });
}

/** Each contract has plans of its own, none of which has an end. The next one begins soon. */
function renewedTwice(history: ClientHistory, { seed, add }: DataContext): void {
  const { id: client_id, since, contractId, trainerId } = history.client;
  const earlier = history.under(earlierContractId(seed, client_id, 0));
  earlier.train('Grundlagen', ['TU', 'TH'], { from: since - 30, until: since - 1 });
  earlier.eatBy('Defizit', 1900, since - 30);
  history.train('Aufbau', ['MO', 'WE', 'FR'], { from: since, until: -1 });
  history.eatBy('Halten', 2300, since);
  history.keepDiary({ from: -45, until: -1 }, 2250);

  const next = seed.id('next-contract', client_id);
  const from = since + 182;
  const renewed_at = seed.instant(RENEWED_ON);
  const renewal = { client_id, title: 'Coaching 6 Monate', status: 'active', auto_renew: false };
  const term = { start_date: seed.day(from), end_date: seed.day(from + 181) };
  const origin = { renewed_from_id: contractId, renewed_at };
  add('client_contracts', { id: next, ...renewal, ...term, ...origin }, renewed_at);
  const assignment = { client_contract_id: next, trainer_id: trainerId, assigned_at: renewed_at };
  add('client_trainer_assignments', { id: seed.id('assignment', next), ...assignment }, renewed_at);
  history.under(next).train('Kraftblock', ['MO', 'FR'], { from, until: -1 });
}

/** Nobody closed the plans when the contract ended. */
function hasLeft(history: ClientHistory): void {
  const { since, until } = history.client;
  history.train('Rückenfit', ['WE'], { from: since, until });
  history.eatBy('Halten', 2100, since);
  history.takeDaily('Vitamin D3', { from: since, until });
}
