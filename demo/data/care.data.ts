import { HEALTH_CONSENT_CATEGORIES } from '@shared/sdk/health-consent';
import type { Client, DataContext } from './demo-data';
import { between, pick } from './seed';

const NOTES = [
  ['Session', 'Kniebeuge sauber, Tiefe passt. Nächste Woche 2,5 kg mehr.'],
  ['Health', 'Leichtes Ziehen in der linken Schulter, Überkopfdrücken vorerst pausieren.'],
  ['Goal', 'Möchte bis zum Sommer zehn Klimmzüge schaffen.'],
  ['Follow-up', 'Schlafprotokoll angefragt, am Montag nachfassen.'],
  ['General', 'Trainiert am liebsten morgens vor der Arbeit.'],
  ['Session', 'Hat zwei Einheiten verschoben, der Plan bleibt trotzdem im Rahmen.'],
  ['Health', 'Arzt hat Belastung wieder freigegeben.'],
] as const;

const GOALS = [
  {
    title: 'Zielgewicht erreichen',
    category: 'progress',
    unit: 'kg',
    values: ({ weightKg }: Client) => [weightKg + 2, weightKg, weightKg - 4],
    key: 'body_weight',
  },
  {
    title: '100 kg Kniebeuge',
    category: 'training',
    unit: 'kg',
    values: () => [70, 87.5, 100],
    key: null,
  },
  {
    title: 'Täglich 8.000 Schritte',
    category: 'personal',
    unit: '',
    values: () => [4200, 6900, 8000],
    key: 'steps',
  },
  {
    title: 'Mehr Eiweiß',
    category: 'nutrition',
    unit: 'g',
    values: () => [80, 118, 140],
    key: 'protein_g',
  },
] as const;

const PHASES = [
  ['Grundlagen', 'other', -140, -57],
  ['Kraftblock', 'strength', -56, 27],
  ['Formaufbau', 'other', 28, 83],
] as const;

/** What trainers write down about their clients and settle with them. */
export function fill(context: DataContext): void {
  for (const [index, client] of context.people.clients.entries()) {
    addNotes(context, client, index);
    if (client.active && index % 2 === 0) addGoal(context, client, index);
    // One client in eight shares nothing, and one category is withdrawn now and then.
    if (index % 8 !== 7) addConsents(context, client, index);
  }
  for (const client of context.people.clients.slice(0, 2)) {
    addPhases(context, client);
    addRace(context, client);
  }
}

function addNotes({ seed, add }: DataContext, client: Client, index: number): void {
  const dice = seed.dice('notes', index);
  // Before the first training there is nothing to report.
  const count = client.since < -7 ? between(dice, 0, 4) + (index < 2 ? 3 : 0) : 0;
  const first = Math.max(client.since, client.until - 90);
  for (let note = 0; note < count; note += 1) {
    const [category, content] = NOTES[(index * 2 + note) % NOTES.length] ?? pick(dice, NOTES);
    const day = between(dice, first, client.until);
    const at = seed.instant(day, between(dice, 7, 18), between(dice, 0, 59));
    add(
      'client_notes',
      {
        id: seed.id('note', index, note),
        user_id: client.id,
        client_contract_id: client.contractId,
        content,
        category,
        is_pinned: note === 0 && index % 4 === 0,
        created_by: client.trainerId,
      },
      at,
    );
  }
}

function addGoal({ seed, add }: DataContext, client: Client, index: number): void {
  const dice = seed.dice('goal', index);
  const { title, category, unit, values, key } = pick(dice, GOALS);
  const [start_value = 0, current_value, target_value = 0] = values(client);
  const agreed = Math.max(client.since, -60);
  const id = seed.id('goal', index);
  add(
    'client_goals',
    {
      id,
      user_id: client.id,
      contract_id: client.contractId,
      title,
      category,
      status: index % 10 === 0 ? 'completed' : 'active',
      unit,
      start_value,
      current_value: index % 10 === 0 ? target_value : current_value,
      target_value,
      entry_date: seed.day(agreed),
      deadline: seed.day(between(dice, 10, 120)),
      linked_metric_keys: JSON.stringify(key ? [key] : []),
      reducer: 'latest',
      goal_kind: 'standard',
      is_primary_race: false,
      created_by: client.trainerId,
    },
    seed.instant(between(dice, agreed, -1)),
  );
  add(
    'goal_milestones',
    {
      id: seed.id('milestone', index),
      goal_id: id,
      description: 'Halbzeit',
      target_date: seed.day(5),
      completed: index % 4 === 0,
      target_value: (start_value + target_value) / 2,
    },
    seed.instant(agreed),
  );
}

function addConsents({ seed, add }: DataContext, client: Client, index: number): void {
  for (const category of HEALTH_CONSENT_CATEGORIES) {
    if (category === 'reproductive' && client.gender === 'male') continue;
    const revoked = index % 9 === 5 && category === 'vitals' && client.since < -12;
    const granted_at = seed.instant(client.since, 10, index % 60);
    const at = revoked ? seed.instant(-12, 9, index % 60) : granted_at;
    add(
      'health_data_consent',
      {
        id: seed.id('consent', index, category),
        user_id: client.id,
        category,
        granted_at,
        revoked_at: revoked ? at : null,
      },
      at,
    );
  }
}

function addPhases({ seed, add }: DataContext, client: Client): void {
  for (const [name, intent, start, end] of PHASES) {
    add(
      'phases',
      {
        id: phaseId(seed, client, name),
        user_id: client.id,
        client_contract_id: client.contractId,
        name,
        intent,
        start_date: seed.day(start),
        end_date: seed.day(end),
        is_template: false,
        target_outcomes: {},
        created_by: client.trainerId,
      },
      seed.instant(-140),
    );
  }
}

/** The phase in which the client is now. */
export const currentPhaseId = ({ seed }: DataContext, client: Client) =>
  phaseId(seed, client, PHASES[1][0]);

const phaseId = (seed: DataContext['seed'], client: Client, name: string) =>
  seed.id('phase', client.id, name);

function addRace({ seed, add }: DataContext, client: Client): void {
  add(
    'client_goals',
    {
      id: seed.id('race', client.id),
      user_id: client.id,
      contract_id: client.contractId,
      title: 'Halbmarathon',
      category: 'training',
      status: 'active',
      goal_kind: 'race',
      race_sport: 'running',
      race_distance_m: 21_097.5,
      race_target_seconds: 6_600,
      is_primary_race: true,
      start_value: 0,
      current_value: 0,
      target_value: 0,
      entry_date: seed.day(-30),
      deadline: seed.day(70),
      linked_metric_keys: '[]',
      reducer: 'latest',
      created_by: client.trainerId,
    },
    seed.instant(-30),
  );
}
