/*
 * Writes the staff side of the demo: a notification inbox for each leading person and trainer, the
 * cover for an absent trainer, and a log of changes. The exported function hands one shared
 * context to three independent helpers, which pass finished rows to `add` and build their ids from
 * `seed.id`. Notifications lean on the training plans for their clients and workout ids; the log
 * draws from the whole roster instead.
 */
import type { Client, DataContext } from './demo-data';
import { clientsWithPlan, WEEK, workoutId } from './plans.data';
import { between, pick } from './seed';

interface Push {
  readonly push_type: string;
  readonly type: string;
  readonly title: string;
  /**
   * A function, because the client is drawn only when a notification is built; a text about nobody
   * in particular ignores the argument.
   */
  readonly message: (client: Client) => string;
}

const PUSHES: readonly Push[] = [
  {
    push_type: 'client_alert',
    type: 'warning',
    title: 'Seit einer Woche kein Training',
    message: ({ name }) => `${name} hat seit sieben Tagen keine Einheit aufgezeichnet.`,
  },
  {
    push_type: 'focus_missing_entry',
    type: 'warning',
    title: 'Fokuswert fehlt',
    message: ({ name }) => `Von ${name} fehlt seit fünf Tagen das Körpergewicht.`,
  },
  {
    push_type: 'session_reminder',
    type: 'info',
    title: 'Training in einer Stunde',
    message: ({ name }) => `${name} trainiert heute mit dir.`,
  },
  {
    push_type: 'admin_message',
    type: 'info',
    title: 'Teamrunde am Montag',
    message: () => 'Wir sprechen über die neuen Gruppen und die Urlaubsvertretung.',
  },
];

/** Staff notifications, substitutions and the audit trail. */
export function fill(context: DataContext): void {
  addNotifications(context);
  addSubstitution(context);
  addAuditLog(context);
}

/**
 * A recipient's place in the list (owner, manager, then trainers) goes into both the dice and the
 * ids, so reordering the list changes the rows.
 */
function addNotifications(context: DataContext): void {
  const { seed, add, people } = context;
  for (const [index, { id: recipient_id }] of [
    people.owner,
    people.manager,
    ...people.trainers,
  ].entries()) {
    // The first two record everything: nothing is missing from them.
    const training = clientsWithPlan(context).slice(2);
    const own = training.filter(({ trainerId }) => trainerId === recipient_id);
    // Somebody who trains none of these clients, usually the owner or manager, gets messages about
    // all of them, so the pick has a list to draw from.
    const clients = own.length > 0 ? own : training;
    const dice = seed.dice('notifications', index);
    for (let count = 0; count < 9; count += 1) {
      const client = pick(dice, clients);
      const { push_type, type, title, message } = pick(dice, PUSHES);
      // The workout id is recomputed just as the plans compute it. It matches a stored workout
      // only because the client comes from `clientsWithPlan`.
      const data = {
        user_id: client.id,
        contract_id: client.contractId,
        workout_id: workoutId(context, client, pick(dice, WEEK)),
      };
      // `count` is also the age in days: 0 to 2 are today's and the last two days' messages, still
      // unread, and 8 is the oldest.
      add(
        'notifications',
        {
          id: seed.id('notification', index, count),
          recipient_id,
          title,
          type,
          message: message(client),
          is_read: count > 2,
          metadata: { push_type, data },
        },
        seed.instant(-count, between(dice, 6, 18), between(dice, 0, 59)),
      );
    }
  }
}

function addSubstitution({ seed, add, people }: DataContext): void {
  // The second and third trainers take part, so a company with fewer than three gets no
  // substitution.
  const [, absent, substitute] = people.trainers;
  if (!absent || !substitute) return;
  const staff = { absent_trainer_id: absent.id, substitute_trainer_id: substitute.id };
  // Days from today: one absence is over, one is running and one lies ahead. The start also forms
  // the id, so no two spans may share it.
  const spans = [
    [-60, -46, 'Urlaub'],
    [-2, 9, 'Fortbildung'],
    [40, 54, 'Urlaub'],
  ] as const;
  for (const [start, end, reason] of spans) {
    add(
      'trainer_substitutions',
      {
        id: seed.id('substitution', start),
        ...staff,
        starts_at: iso(seed.time(start)),
        ends_at: iso(seed.time(end, 23, 59)),
        reason,
        status: 'active',
        created_by: people.manager.id,
      },
      seed.instant(-70),
    );
  }
}

const iso = (time: number) => new Date(time).toISOString();

/**
 * Entries 0, 4, 8 and so on rename a contract, which makes 20 updates and 60 inserts.
 */
function addAuditLog({ seed, add, people }: DataContext): void {
  const staff = [people.owner, people.manager, ...people.trainers];
  const dice = seed.dice('audit');
  for (let entry = 0; entry < 80; entry += 1) {
    const client = pick(dice, people.clients);
    // Three entries share a day: 0 to 2 fall on today, and entry 79 lies 26 days back.
    const changed_at = seed.instant(
      -Math.floor(entry / 3),
      between(dice, 7, 18),
      between(dice, 0, 59),
    );
    const changed_by = pick(dice, staff).id;
    const renamed = entry % 4 === 0;
    add(
      'audit_log',
      {
        id: seed.id('audit', entry),
        table_name: renamed ? 'client_contracts' : 'client_notes',
        primary_key: {
          id: renamed ? client.contractId : seed.id('note', entry % people.clients.length, 0),
        },
        action: renamed ? 'UPDATE' : 'INSERT',
        row_old: renamed ? { title: 'Einzelcoaching' } : null,
        row_new: renamed ? { title: 'Premium 12 Monate' } : { user_id: client.id },
        changed_by,
        changed_at,
      },
      changed_at,
    );
  }
}
