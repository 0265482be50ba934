/*
 * Writes a fixed set of client groups and then spreads the clients over them by their position in
 * the list.
 */
import type { DataContext } from './demo-data';

const GROUPS = [
  ['Kraftaufbau', 'KA', '#6366f1', 'Zwölf Wochen Grundlagen'],
  ['Laufgruppe Elbe', 'LE', '#22c55e', 'Halbmarathon im Herbst'],
  ['Gesunder Rücken', 'GR', '#14b8a6', 'Beweglichkeit und Rumpf'],
  ['Wettkampf', 'WK', '#f97316', 'Vorbereitung mit engem Takt'],
] as const;

/** Groups of clients; every third client trains without one. */
export function addGroups({ seed, add, people }: DataContext): void {
  for (const [index, [name, abbreviation, color, description]] of GROUPS.entries()) {
    // With fewer trainers than groups, as in the small demo with two, the later groups have no
    // default trainer.
    const trainer = people.trainers[index];
    add(
      'client_groups',
      {
        id: seed.id('group', index),
        name,
        abbreviation,
        color,
        description,
        feature_settings: {},
        default_trainer_id: trainer?.id ?? null,
      },
      seed.instant(-300 + index),
    );
  }
  for (const [index, client] of people.clients.entries()) {
    if (index % 3 === 2) continue;
    // Nobody joins before their time with the company began, nor more than 100 days ago: a client
    // since day -30 joins on day -30, one since -250 on day -100.
    const at = seed.instant(Math.max(client.since, -100), 10, index % 60);
    add(
      'client_group_memberships',
      {
        id: seed.id('membership', index),
        group_id: seed.id('group', index % GROUPS.length),
        client_id: client.id,
      },
      at,
    );
  }
}
